import type { NodeJson } from '../../document-json.ts'
import type { DocxSource } from '../docx-source.ts'
import { flatHeight, flatParagraph, isFlat } from '../flat-paragraph.ts'
import type { HeadingLevel } from '../styles/paragraph-formats.ts'
import { blocksHeight } from './blocks-height.ts'
import { DecorationReader, type DecorationType, emptyDecoration } from './decoration-reader.ts'
import { addPageBorders, readPageBorders } from './page-borders.ts'
import { decorationShares, firstPageNumber, type PageKind, type Sections } from './sections.ts'
import type { WatermarkJson } from './watermark.ts'

/** px that the engine keeps above and below the text of headers and footers */
const ownPadding = 11

export interface Decorations {
  readonly node: NodeJson
  readonly watermark?: WatermarkJson
  /** a header that is too high for one, and begins the text instead */
  readonly letterhead?: NodeJson
}

/** Reads the headers and footers of the document's main section. */
export function readDecorations(
  source: DocxSource,
  documentPart: string,
  sections: Sections,
  countHeadings: (level: number) => number,
): Decorations {
  const borders = {
    cover: readPageBorders(sections.all[0], 'cover', source),
    others: readPageBorders(sections.main, 'normal', source),
  }
  const reader = new DecorationReader(source, documentPart, sections, countHeadings)
  // The first page also keeps to itself what the others leave out.
  const hasCover =
    reader.hasOwnCover || !borders.cover !== !borders.others || !isMostlyAlike(sections)
  const hasEven = source.settings.hasEvenHeaders
  const content = readContent(reader, { normal: true, cover: hasCover, even: hasEven })
  const letterhead = findLetterhead(content, hasCover, source)
  if (letterhead) {
    content[content.indexOf(letterhead)] = emptyDecoration('header', hasCover ? 'cover' : 'normal')
  }
  for (const decoration of content) keepDistance(decoration, source)
  for (const header of content) {
    const around = header.attrs?.type === 'cover' ? borders.cover : borders.others
    if (header.type === 'header' && around) addPageBorders(header, around, source)
  }
  const attrs = {
    'place-show': reader.hasAny || !!borders.cover || !!borders.others,
    'place-cover': hasCover,
    'place-even': hasEven,
    'num-first': firstPageNumber(sections),
  }
  const node = { type: 'page_decorate', attrs, content }
  return { node, watermark: reader.watermark, letterhead }
}

/** Whether at least half of the document has the same headers and footers. */
function isMostlyAlike(sections: Sections): boolean {
  return (['w:headerReference', 'w:footerReference'] as const).every(element => {
    const shares = [...decorationShares(sections, element, 'normal').values()]
    return shares.length < 2 || Math.max(...shares) >= 0.5
  })
}

/** The ones that every other page has are read first: their watermark counts. */
function readContent(
  reader: DecorationReader,
  isUsed: Readonly<Record<PageKind, boolean>>,
): NodeJson[] {
  const read = (type: DecorationType, kind: PageKind) =>
    isUsed[kind] ? reader.read(type, kind) : emptyDecoration(type, kind)
  const [header, footer] = [read('header', 'normal'), read('footer', 'normal')]
  const others = (type: DecorationType) => [read(type, 'cover'), read(type, 'even')]
  return [...others('header'), header, ...others('footer'), footer, pageNumber]
}

const pageNumber: NodeJson = {
  type: 'page_num',
  content: [{ type: 'page_num_block', content: [{ type: 'page_num_text' }] }],
}

/** How much of the text's room a header may take from it, at the most. */
const highestHeader = 0.45

/** The header on the first page, if it is so high that it can only be part of the text. */
function findLetterhead(
  decorations: readonly NodeJson[],
  hasCover: boolean,
  { page, paragraphs }: DocxSource,
): NodeJson | undefined {
  const kind = hasCover ? 'cover' : 'normal'
  const header = decorations.find(({ type, attrs }) => type === 'header' && attrs?.type === kind)
  const height = blocksHeight(
    header?.content ?? [],
    page.contentWidth,
    paragraphs.baseFor(undefined),
  )
  return height > page.contentHeight * highestHeader ? header : undefined
}

/** Headers begin, and footers end, as far from the paper's edge as the file says. */
function keepDistance({ type, content = [] }: NodeJson, { page, paragraphs }: DocxSource): void {
  const isHeader = type === 'header'
  // Only paragraphs have spaces around them.
  if (!isHeader && content.at(-1)?.type === 'table') content.push(flatParagraph())
  const node = isHeader ? content[0] : content.at(-1)
  // One that stands for none has no attributes.
  if (node?.type !== 'paragraph' || !node.attrs) return
  const extra = Math.max(0, Math.round((isHeader ? page.header : page.footer) - ownPadding))
  const key = isHeader ? 'paddingTop' : 'paddingBottom'
  const base = paragraphs.baseFor(node.attrs.headingLevel as HeadingLevel)
  const inherited = isHeader ? base.before : base.after
  // Drawings and what nobody sees may reach into the distance.
  const unseen = isFlat(node) ? flatHeight : 0
  const space = Math.max(0, extra - unseen + Number(node.attrs[key] ?? inherited))
  node.attrs = { ...node.attrs, [key]: space }
  if (isHeader) moveDown(node, extra)
}

/** What lies over a paragraph counts from its upper edge, which is now higher than in the file. */
function moveDown({ content = [] }: NodeJson, distance: number): void {
  for (const { attrs } of content) {
    const config = attrs?.config as { alignment?: string; top?: number } | undefined
    if (config?.alignment === 'over') config.top = Number(config.top) + distance
  }
}
