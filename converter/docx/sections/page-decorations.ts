import type { NodeJson } from '../../document-json.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { flatHeight, flatParagraph, isFlat } from '../flat-paragraph.ts'
import { ListMap } from '../numbering/list-map.ts'
import { StoryReader } from '../story-reader.ts'
import type { HeadingLevel } from '../styles/paragraph-formats.ts'
import { FieldStack } from '../text/field-stack.ts'
import { blocksHeight } from './blocks-height.ts'
import { keepCommonText } from './common-text.ts'
import { addPageBorders, readPageBorders } from './page-borders.ts'
import { hasCoverPage } from './page-setup.ts'
import {
  decorationShares,
  decorationsOf,
  firstPageNumber,
  type PageKind,
  type Sections,
} from './sections.ts'
import { readWatermark, type WatermarkJson } from './watermark.ts'

/** px that the engine keeps above and below the text of headers and footers */
const ownPadding = 11

/** Of so many headers none has much of the document. */
const mostVariants = 50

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
  const headers = decorationsOf(sections, 'w:headerReference')
  const footers = decorationsOf(sections, 'w:footerReference')
  const relationships = source.package.relationshipsOf(documentPart)
  let watermark: WatermarkJson | undefined
  const startsApart = sections.all[0] !== sections.main
  const hasOwnCover = startsApart
    ? [headers, footers].some(ids => ids.get('cover') !== ids.get('normal'))
    : hasCoverPage(sections.main)
  const borders = {
    cover: readPageBorders(sections.all[0], 'cover', source),
    others: readPageBorders(sections.main, 'normal', source),
  }
  const isMostlyAlike = (['w:headerReference', 'w:footerReference'] as const).every(element => {
    const shares = [...decorationShares(sections, element, 'normal').values()]
    return shares.length < 2 || Math.max(...shares) >= 0.5
  })
  // The first page also keeps to itself what the others leave out.
  const hasCover = hasOwnCover || !borders.cover !== !borders.others || !isMostlyAlike
  const read = (type: 'header' | 'footer', kind: PageKind): NodeJson => {
    const ids = type === 'header' ? headers : footers
    const id = ids.get(kind === 'cover' && !hasOwnCover ? 'normal' : kind)
    const node = readPart(type, kind, id)
    const shares = decorationShares(sections, `w:${type}Reference`, kind)
    if (kind === 'cover' || id === undefined || (shares.get(id) ?? 0) >= 0.5) return node
    const others = [...shares].filter(([other]) => other !== id).slice(0, mostVariants)
    keepCommonText(node.content!, [
      { content: node.content!, share: shares.get(id) ?? 0 },
      ...others.map(([other, share]) => ({
        content: readPart(type, kind, other).content!,
        share,
      })),
    ])
    return node
  }
  const readPart = (type: 'header' | 'footer', kind: PageKind, id: string | undefined) => {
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
      countHeadings,
    }
    const frame: Frame = { width: source.page.contentWidth, depth: 0, isBody: false }
    source.paint.startAnew()
    const content = new StoryReader(source, story).read(xml, frame)
    const attrs: Record<string, unknown> = { type: kind, text_distance: 0 }
    if (lists.json.size > 0) attrs.listMap = Object.fromEntries(lists.json)
    return { type, attrs, content }
  }

  const normal = [read('header', 'normal'), read('footer', 'normal')]
  const others = (type: 'header' | 'footer') =>
    (['cover', 'even'] as const).map(kind => {
      const isUsed = kind === 'cover' ? hasCover : source.settings.hasEvenHeaders
      return isUsed ? read(type, kind) : emptyDecoration(type, kind)
    })
  const content = [...others('header'), normal[0]!, ...others('footer'), normal[1]!, pageNumber]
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
    'place-show': headers.size + footers.size > 0 || !!borders.cover || !!borders.others,
    'place-cover': hasCover,
    'place-even': source.settings.hasEvenHeaders,
    'num-first': firstPageNumber(sections),
  }
  return { node: { type: 'page_decorate', attrs, content }, watermark, letterhead }
}

const pageNumber: NodeJson = {
  type: 'page_num',
  content: [{ type: 'page_num_block', content: [{ type: 'page_num_text' }] }],
}

function emptyDecoration(type: 'header' | 'footer', kind: PageKind): NodeJson {
  return { type, attrs: { type: kind }, content: [{ type: 'paragraph' }] }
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
