import type { NodeJson } from '../../document-json.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { ListMap } from '../numbering/list-map.ts'
import { StoryReader } from '../story-reader.ts'
import { FieldStack } from '../text/field-stack.ts'
import { keepCommonText } from './common-text.ts'
import { hasCoverPage } from './page-setup.ts'
import { PaintedPages } from './painted-pages.ts'
import { decorationShares, decorationsOf, type PageKind, type Sections } from './sections.ts'
import { readWatermark, type WatermarkJson } from './watermark.ts'

export type DecorationType = 'header' | 'footer'

/** Of so many headers none has much of the document. */
const mostVariants = 50

/** On a phone, with those around it. They show copies of headers and footers, which are laid out at once. */
const pagesInView = 8

/** Reads headers and footers, each from a part of its own. */
export class DecorationReader {
  /** Whether the first page has others than those that follow. */
  readonly hasOwnCover: boolean
  readonly hasAny: boolean
  /** the first one that was met */
  watermark: WatermarkJson | undefined
  readonly #source: DocxSource
  readonly #sections: Sections
  readonly #countHeadings: (level: number) => number
  readonly #relationships: Story['relationships']
  readonly #ids: Readonly<Record<DecorationType, ReturnType<typeof decorationsOf>>>

  constructor(
    source: DocxSource,
    documentPart: string,
    sections: Sections,
    countHeadings: (level: number) => number,
  ) {
    this.#source = source
    this.#sections = sections
    this.#countHeadings = countHeadings
    this.#relationships = source.package.relationshipsOf(documentPart)
    const header = decorationsOf(sections, 'w:headerReference')
    const footer = decorationsOf(sections, 'w:footerReference')
    this.#ids = { header, footer }
    source.paint.startAnew(pagesInView)
    this.hasAny = header.size + footer.size > 0
    const startsApart = sections.all[0] !== sections.main
    this.hasOwnCover = startsApart
      ? [header, footer].some(ids => ids.get('cover') !== ids.get('normal'))
      : hasCoverPage(sections.main)
  }

  /** Where no half of the document has the same, only what all have in common. */
  read(type: DecorationType, kind: PageKind): NodeJson {
    const id = this.#ids[type].get(kind === 'cover' && !this.hasOwnCover ? 'normal' : kind)
    const node = this.#readPart(type, kind, id)
    const shares = decorationShares(this.#sections, `w:${type}Reference`, kind)
    if (kind === 'cover' || id === undefined || (shares.get(id) ?? 0) >= 0.5) return node
    const others = [...shares].filter(([other]) => other !== id).slice(0, mostVariants)
    keepCommonText(node.content!, [
      { content: node.content!, share: shares.get(id) ?? 0 },
      ...others.map(([other, share]) => ({
        content: this.#readUnseen(type, kind, other).content!,
        share,
      })),
    ])
    return node
  }

  #readUnseen(type: DecorationType, kind: PageKind, id: string): NodeJson {
    const paint = new PaintedPages(this.#source.page)
    return this.#readPart(type, kind, id, { ...this.#source, paint })
  }

  #readPart(
    type: DecorationType,
    kind: PageKind,
    id: string | undefined,
    source = this.#source,
  ): NodeJson {
    const part = id === undefined ? undefined : this.#relationships.get(id)?.target
    const xml = part === undefined ? undefined : source.package.readXml(part)
    if (part === undefined || !xml) return emptyDecoration(type, kind)
    const relationships = source.package.relationshipsOf(part)
    this.watermark ??= readWatermark(xml, relationships, source.package, source.images)
    const lists = new ListMap(`${type}-${kind}-`)
    const fields = new FieldStack()
    const story = { kind: type, relationships, lists, fields, countHeadings: this.#countHeadings }
    const frame: Frame = { width: source.page.contentWidth, depth: 0, isBody: false }
    source.paint.paintAnew()
    const content = new StoryReader(source, story).read(xml, frame)
    const attrs: Record<string, unknown> = { type: kind, text_distance: 0 }
    if (lists.json.size > 0) attrs.listMap = Object.fromEntries(lists.json)
    return { type, attrs, content }
  }
}

export function emptyDecoration(type: DecorationType, kind: PageKind): NodeJson {
  return { type, attrs: { type: kind }, content: [{ type: 'paragraph' }] }
}
