import { headerPadding } from '#common/text/engine-measures.ts'
import type { AttrsJson, NodeJson, WatermarkJson } from '../../document-json.ts'
import { headingLevelOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import { lowerDrawings } from '../drawings/moved-drawings.ts'
import { flatHeight, flatParagraph, isFlat } from '../flat-paragraph.ts'
import type { Chapters } from './chapters.ts'
import { DecorationParts } from './decoration-parts.ts'
import { emptyDecoration } from './decoration-reader.ts'
import { addPageBorders } from './draw-page-borders.ts'
import { findWatermark } from './find-watermark.ts'
import { belowLetterhead, takeLetterhead } from './letterhead.ts'
import { type BodyBlocks, readPageSections } from './page-sections.ts'
import type { Sections } from './sections.ts'
import { type ShownDecoration, ShownDecorations } from './shown-decorations.ts'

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
  const parts = new DecorationParts(source.package, documentPart)
  const shown = new ShownDecorations(source, parts, chapters, sections.main)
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
  const watermark = findWatermark(sections, parts, source)
  const node: NodeJson = { type: 'page_decorate', attrs, content }
  return { node, watermark, letterhead: letterhead?.node }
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
  const base = paragraphs.baseFor(headingLevelOf(node))
  const inherited = isHeader ? base.before : base.after
  // Drawings and what nobody sees may reach into the distance.
  const unseen = isFlat(node) ? flatHeight : 0
  const space = Math.max(0, extra + above - unseen + Number(node.attrs[key] ?? inherited))
  node.attrs = { ...node.attrs, [key]: space }
  // What lies over a paragraph counts from its upper edge, which is now higher than in the file.
  if (isHeader && extra > 0) content[0] = lowerDrawings(node, extra)
}
