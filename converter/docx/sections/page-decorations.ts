import type { NodeJson } from '../../document-json.ts'
import { flatParagraph } from '../block-row.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { ListMap } from '../numbering/list-map.ts'
import { StoryReader } from '../story-reader.ts'
import { FieldStack } from '../text/field-stack.ts'
import { hasCoverPage, type PageSetup } from './page-setup.ts'
import { decorationsOf, firstPageNumber, type PageKind, type Sections } from './sections.ts'
import { readWatermark, type WatermarkJson } from './watermark.ts'

/** px that the engine keeps above and below the text of headers and footers */
const ownPadding = 11

export interface Decorations {
  readonly node: NodeJson
  readonly watermark?: WatermarkJson
}

interface PageNumbers {
  /** such as "br": at the bottom, right */
  place?: string
  readonly shownOn: Set<PageKind>
}

/** Reads the headers and footers of the document's main section. */
export function readDecorations(
  source: DocxSource,
  documentPart: string,
  sections: Sections,
): Decorations {
  const numbers: PageNumbers = { shownOn: new Set() }
  const headers = decorationsOf(sections, 'w:headerReference')
  const footers = decorationsOf(sections, 'w:footerReference')
  const relationships = source.package.relationshipsOf(documentPart)
  let watermark: WatermarkJson | undefined
  const read = (type: 'header' | 'footer', kind: PageKind): NodeJson => {
    const id = (type === 'header' ? headers : footers).get(kind)
    const part = id === undefined ? undefined : relationships.get(id)?.target
    const xml = part === undefined ? undefined : source.package.readXml(part)
    if (part === undefined || !xml) return emptyDecoration(type, kind)
    const own = source.package.relationshipsOf(part)
    watermark ??= readWatermark(xml, own, source.package, source.images)
    const lists = new ListMap(`${type}-${kind}-`)
    const story: Story = {
      kind: type,
      relationships: own,
      lists,
      fields: new FieldStack(),
      onPageNumber: side => {
        numbers.place ??= `${type === 'header' ? 't' : 'b'}${side}`
        numbers.shownOn.add(kind)
      },
    }
    const frame: Frame = { width: source.page.contentWidth, depth: 0, isBody: false }
    const content = new StoryReader(source, story).read(xml, frame)
    keepDistance(content, type, source.page)
    const attrs: Record<string, unknown> = { type: kind }
    if (lists.json.size > 0) attrs.listMap = Object.fromEntries(lists.json)
    return { type, attrs, content }
  }

  // The normal ones come first: their page number decides where all pages show it.
  const normal = [read('header', 'normal'), read('footer', 'normal')]
  const startsApart = sections.all[0] !== sections.main
  const hasCover = startsApart
    ? [headers, footers].some(ids => ids.get('cover') !== ids.get('normal'))
    : hasCoverPage(sections.main)
  const others = (type: 'header' | 'footer') =>
    (['cover', 'even'] as const).map(kind => {
      const isUsed = kind === 'cover' ? hasCover : source.settings.hasEvenHeaders
      return isUsed ? read(type, kind) : emptyDecoration(type, kind)
    })
  const content = [...others('header'), normal[0]!, ...others('footer'), normal[1]!, pageNumber]
  const hidesFirst = hasCover && !numbers.shownOn.has('cover')
  const attrs = {
    'place-show': headers.size + footers.size > 0,
    'place-cover': hasCover,
    'place-even': source.settings.hasEvenHeaders,
    'num-show': numbers.place !== undefined,
    // The engine counts from the second page when it hides the first number.
    'num-cover': hidesFirst && firstPageNumber(sections.main) === (startsApart ? '1' : '0'),
    'num-pos': numbers.place ?? 'br',
  }
  return { node: { type: 'page_decorate', attrs, content }, watermark }
}

const pageNumber: NodeJson = {
  type: 'page_num',
  content: [{ type: 'page_num_block', content: [{ type: 'page_num_text' }] }],
}

function emptyDecoration(type: 'header' | 'footer', kind: PageKind): NodeJson {
  return { type, attrs: { type: kind }, content: [{ type: 'paragraph' }] }
}

const drawings = new Set(['picture', 'shape', 'connector', 'chart'])

/**
 * Headers begin, and footers end, as far from the paper's edge as the file says. Drawings usually reach
 * into that distance, and the body must not move for them.
 */
function keepDistance(content: NodeJson[], type: 'header' | 'footer', page: PageSetup): void {
  const isHeader = type === 'header'
  // Only paragraphs have spaces around them.
  if (!isHeader && content.at(-1)?.type === 'table') content.push(flatParagraph())
  const node = isHeader ? content[0] : content.at(-1)
  if (node?.type !== 'paragraph') return
  const drawn = highestDrawing(node)
  const margin = isHeader ? page.top : page.height - page.top - page.contentHeight
  const room = drawn > 0 ? margin - drawn - 2 * ownPadding : Number.POSITIVE_INFINITY
  const extra = Math.round(Math.min((isHeader ? page.header : page.footer) - ownPadding, room))
  if (extra <= 0) return
  const key = isHeader ? 'paddingTop' : 'paddingBottom'
  node.attrs = { ...node.attrs, [key]: extra + Number(node.attrs?.[key] ?? 0) }
}

function highestDrawing({ content = [] }: NodeJson): number {
  const heights = content.map(({ type, attrs }) => {
    const config = attrs?.config as { height?: unknown } | undefined
    return drawings.has(type) ? Number(config?.height ?? attrs?.height) || 0 : 0
  })
  return Math.max(0, ...heights)
}
