import { headerPadding } from '#common/text/engine-measures.ts'
import type { AttrsJson, NodeJson, PageSectionJson, WatermarkJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import { lowerDrawings } from '../drawings/moved-drawings.ts'
import { flatHeight, flatParagraph, isFlat } from '../flat-paragraph.ts'
import type { HeadingLevel } from '../styles/paragraph-formats.ts'
import type { Chapters } from './chapters.ts'
import { DecorationReader, emptyDecoration } from './decoration-reader.ts'
import { referencesIn } from './decoration-references.ts'
import { addPageBorders } from './page-borders.ts'
import { type BodyBlocks, readPageSections } from './page-sections.ts'
import { hasCoverPage, type PageSetup } from './page-setup.ts'
import type { Sections } from './sections.ts'
import { type ShownDecoration, ShownDecorations, type ShownTypes } from './shown-decorations.ts'

export interface Decorations {
  readonly node: NodeJson
  readonly watermark?: WatermarkJson
  /** a header that is too high for one, and begins the text instead */
  readonly letterhead?: NodeJson
}

/** Reads what the pages show beside the text. */
export function readDecorations(
  source: DocxSource,
  documentPart: string,
  sections: Sections,
  body: BodyBlocks,
  chapters: Chapters,
): Decorations {
  const reader = new DecorationReader(source, documentPart)
  const shown = new ShownDecorations(source, reader, chapters, sections.main)
  const pages = readPageSections(sections, body, chapters, shown, source)
  const letterhead = takeLetterhead(shown.all, pages[0]?.header, source)
  for (const decoration of shown.all) {
    keepDistance(decoration, source)
    if (decoration.borders) addPageBorders(decoration.node, decoration.borders, source)
  }
  const attrs: AttrsJson<'page_decorate'> = {
    sections: letterhead ? belowLetterhead(letterhead, pages, source.page) : pages,
  }
  const content = withUsual(shown.all.map(({ node }) => node))
  const watermark = findWatermark(sections, reader)
  const node: NodeJson = { type: 'page_decorate', attrs, content }
  return { node, watermark, letterhead: letterhead?.node }
}

/** Its blocks stand before the text, and the first page begins with them, where its header would. */
function belowLetterhead(
  { node, distance }: ShownDecoration,
  [first, ...others]: readonly PageSectionJson[],
  page: PageSetup,
): PageSectionJson[] {
  const { header, footer, margins, paper, numberFormat } = first!
  const count = node.content!.length
  const bottom = margins?.bottom ?? page.height - page.top - page.contentHeight
  const rest = {
    block: count,
    margins,
    paper,
    numberFormat,
    isWithin: true,
    header: { ...header, cover: undefined },
    footer: { ...footer, cover: undefined },
  }
  return [
    // The first page has no header any more, which the empty name says.
    { ...first!, margins: { top: round(distance), bottom: round(bottom) }, header: { normal: '' } },
    rest,
    ...others.map(each => ({ ...each, block: each.block + count })),
  ]
}

/** That of the section which most pages are like, or else the first one. A cover may be without. */
function findWatermark(sections: Sections, reader: DecorationReader): WatermarkJson | undefined {
  const headers = referencesIn(sections, 'header')
  const main = headers[sections.all.indexOf(sections.main!)]
  const ids = [main, ...headers].flatMap(references => [...(references?.values() ?? [])])
  const watermark = reader.findWatermark(ids)
  if (!watermark) return undefined
  const first = headers[0]?.get(hasCoverPage(sections.all[0]) ? 'cover' : 'normal')
  if (first !== undefined && reader.findWatermark([first])) return watermark
  return { ...watermark, config: { ...watermark.config, skipsFirst: true } }
}

/** Every document has these. */
const usualDecorations = (['header', 'footer'] as const).flatMap(type =>
  ['cover', 'even', 'normal'].map(name => emptyDecoration(type, name)),
)

const pageNumber: NodeJson = {
  type: 'page_num',
  content: [{ type: 'page_num_block', content: [{ type: 'page_num_text' }] }],
}

function withUsual(nodes: readonly NodeJson[]): NodeJson[] {
  const usual = usualDecorations.map(empty => {
    const isSame = ({ type, attrs }: NodeJson) =>
      type === empty.type && attrs?.type === empty.attrs?.type
    return nodes.find(isSame) ?? empty
  })
  return [...usual, pageNumber, ...nodes.filter(node => !usual.includes(node))]
}

/** How much of the text's room a header may take from it, at the most. */
const highestHeader = 0.45

/** Takes out the header on the first page if it is so high that it can only be part of the text. */
function takeLetterhead(
  shown: readonly ShownDecoration[],
  types: ShownTypes | undefined,
  { page, paragraphs }: DocxSource,
): ShownDecoration | undefined {
  const name = types?.cover ?? types?.normal
  const found = shown.find(({ node }) => node.type === 'header' && node.attrs?.type === name)
  if (!found) return undefined
  const { node } = found
  if (node.attrs?.staysInMargin) return undefined
  const height = blocksHeight(node.content!, page.contentWidth, paragraphs.usual)
  if (height <= page.contentHeight * highestHeader) return undefined
  found.node = emptyDecoration('header', name!)
  return { ...found, node }
}

/** Headers begin, and footers end, as far from the paper's edge as the file says. */
function keepDistance(decoration: ShownDecoration, { paragraphs }: DocxSource): void {
  const { node: own } = decoration
  const { type, content = [] } = own
  const isHeader = type === 'header'
  // Only paragraphs have spaces around them.
  if (!isHeader && content.at(-1)?.type === 'table') content.push(flatParagraph())
  const node = isHeader ? content[0] : content.at(-1)
  // Banners may begin above the header that holds them.
  const above = isHeader ? Math.max(0, -Number(node?.attrs?.paddingTop ?? 0)) : 0
  const distance = Math.max(0, decoration.distance - above)
  if (distance < headerPadding) own.attrs = { ...own.attrs, edge_distance: round(distance) }
  // The paragraph of an empty decoration has no attributes, and keeps no distance.
  if (node?.type !== 'paragraph' || !node.attrs) return
  const extra = Math.max(0, Math.round(distance - headerPadding))
  const key = isHeader ? 'paddingTop' : 'paddingBottom'
  const base = paragraphs.baseFor(node.attrs.headingLevel as HeadingLevel)
  const inherited = isHeader ? base.before : base.after
  // Drawings and what nobody sees may reach into the distance.
  const unseen = isFlat(node) ? flatHeight : 0
  const space = Math.max(0, extra + above - unseen + Number(node.attrs[key] ?? inherited))
  node.attrs = { ...node.attrs, [key]: space }
  // What lies over a paragraph counts from its upper edge, which is now higher than in the file.
  if (isHeader && extra > 0) content[0] = lowerDrawings(node, extra)
}
