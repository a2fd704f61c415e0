import type { LineBox } from '#common/text/lines/line-box.ts'
import type { DocumentPayload, NodeJson } from '../../document-json.ts'
import { makePackage, type Parts, relationshipsXml } from '../../testing/make-package.ts'
import { convertDocx } from '../convert-docx.ts'

/** What stands beside the text of a test's document. Each is the inside of its part's root element. */
export interface OtherParts {
  readonly styles?: string
  readonly numbering?: string
  readonly settings?: string
  readonly comments?: string
  readonly commentsExtended?: string
  readonly footnotes?: string
  readonly endnotes?: string
  /** by relationship id */
  readonly headers?: Readonly<Record<string, string>>
  readonly footers?: Readonly<Record<string, string>>
  readonly links?: Readonly<Record<string, string>>
}

const roots = {
  styles: 'w:styles',
  numbering: 'w:numbering',
  settings: 'w:settings',
  comments: 'w:comments',
  commentsExtended: 'w15:commentsEx',
  footnotes: 'w:footnotes',
  endnotes: 'w:endnotes',
} as const

/** Converts a document with this body. */
export function convertBody(body: string, others: OtherParts = {}): DocumentPayload {
  const parts: Record<string, string> = {
    '[Content_Types].xml': '<Types/>',
    'word/document.xml': `<w:document><w:body>${body}</w:body></w:document>`,
  }
  const relationships: Record<string, readonly [string, string]> = {}
  for (const name of Object.keys(roots) as (keyof typeof roots)[]) {
    const content = others[name]
    if (content === undefined) continue
    parts[`word/${name}.xml`] = `<${roots[name]}>${content}</${roots[name]}>`
    relationships[name] = [name, `${name}.xml`]
  }
  for (const [id, text] of Object.entries(others.headers ?? {})) {
    parts[`word/${id}.xml`] = `<w:hdr>${text}</w:hdr>`
    relationships[id] = ['header', `${id}.xml`]
  }
  for (const [id, text] of Object.entries(others.footers ?? {})) {
    parts[`word/${id}.xml`] = `<w:ftr>${text}</w:ftr>`
    relationships[id] = ['footer', `${id}.xml`]
  }
  for (const [id, address] of Object.entries(others.links ?? {})) {
    relationships[id] = ['hyperlink', address]
  }
  parts['word/_rels/document.xml.rels'] = relationshipsXml(relationships)
  return convertDocx(makePackage(parts satisfies Parts), {
    nameOf: part => part,
    nameOfDrawing: svg => svg,
  })
}

export function rootPart(payload: DocumentPayload, type: string): NodeJson {
  return payload.content.data.content!.find(node => node.type === type)!
}

/** The blocks of the document's body. */
export function bodyOf(body: string, others?: OtherParts): NodeJson[] {
  return rootPart(convertBody(body, others), 'edit_area').content!
}

/** The text in `nodes`: "→" for a tab, "↵" for a line's end, "|" after each paragraph, "§" for a page break. */
export function textOf(nodes: readonly NodeJson[]): string {
  const signs: Record<string, string> = { tab: '→', hard_break: '↵', page_break: '§' }
  return nodes
    .map(node => {
      const drawn = node.type === 'equation' ? String(node.attrs?.text) : undefined
      const text = node.text ?? drawn ?? signs[node.type] ?? textOf(node.content ?? [])
      return node.type === 'paragraph' ? `${text}|` : text
    })
    .join('')
}

/** A paragraph of one run. */
export function p(text: string, properties = '', run = ''): string {
  return `<w:p><w:pPr>${properties}</w:pPr><w:r><w:rPr>${run}</w:rPr><w:t xml:space="preserve">${text}</w:t></w:r></w:p>`
}

/** The names of the marks on each text, with their value where they have one. */
export function marksOf(nodes: readonly NodeJson[]): string[] {
  return nodes.flatMap(node => {
    if (node.type !== 'text') return marksOf(node.content ?? [])
    return (node.marks ?? [])
      .map(({ _, value }) => (value === undefined ? _ : `${_} ${value}`))
      .join()
  })
}

/** px that the lines of a paragraph are high; undefined for one that leaves it to its style */
export const lineHeightOf = (paragraph: NodeJson | undefined): number | undefined =>
  (paragraph?.attrs?.lineBox as LineBox | undefined)?.height
