import { lineElements } from '#common/markup/line-elements.ts'
import { readPlainColor } from '../../drawing/color/read-color.ts'
import { plainGround, property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { cssGround } from '../css-ground.ts'
import { type CssSide, cssSide, cssSides, readCssLength } from '../css-length.ts'
import { hiddenElements } from '../page-style.ts'
import { readHtmlBorder } from './html-border.ts'
import { emOf, fontSize, linkLook, looks, runOf, sizeOfFont } from './html-run-look.ts'
import { type Attributes, type Css, wordIn } from './html-types.ts'

/** What an HTML element hands on to the text in it. Lengths are in 1/20 pt. */
export interface HtmlLook {
  /** by name, as a run has them */
  readonly run: ReadonlyMap<string, XmlElement>
  /** in half points */
  readonly size: number
  readonly link?: string
  readonly align?: string
  /** Its lines begin at the right. */
  readonly runsLeft: boolean
  /** Spaces and line ends count. */
  readonly isPreformatted: boolean
  readonly isHidden: boolean
  /** It is the number or bullet of an item, which word processors write out with the room behind it. */
  readonly isMarker: boolean
  /** Its rows stand at the top of each page. */
  readonly isTableHead: boolean
  /** between the side of the page or cell and the lines */
  readonly indent: number
  /** the same at the other side */
  readonly indentRight: number
  readonly firstLine: number
  /** Undefined where browsers decide. */
  readonly before: number | undefined
  readonly after: number | undefined
  /** `w:spacing` attributes */
  readonly line?: Attributes
  /** around and behind paragraphs */
  readonly borders?: readonly XmlElement[]
  readonly ground?: XmlElement
  readonly tabs?: XmlElement
  /** behind cells */
  readonly cellGround?: string
}

/** No real page has more tab stops in a line. */
const mostStops = 50

export const plainLook: HtmlLook = {
  run: new Map(),
  size: 24,
  runsLeft: false,
  isPreformatted: false,
  isHidden: false,
  isMarker: false,
  isTableHead: false,
  indent: 0,
  indentRight: 0,
  firstLine: 0,
  before: 0,
  after: 0,
}

/** Keep a line's distance from what stands above and below. */
const spacedBlocks = new Set('p h1 h2 h3 h4 h5 h6 blockquote pre figure'.split(' '))
/** Move their lines in by `listStep`. */
const indented = new Set(['ul', 'ol', 'blockquote', 'dd'])
/** 1/20 pt (half an inch) */
export const listStep = 720

const tableParts = new Set(['table', 'thead', 'tbody', 'tfoot', 'tr', 'td', 'th'])

/** Begin and end on lines of their own. */
export const htmlBlocks: ReadonlySet<string> = new Set([
  'html',
  'body',
  ...lineElements,
  ...tableParts,
])

/** `css` is what the page says of the element. */
export function lookInside(
  name: string,
  attributes: Attributes,
  css: Css,
  outer: HtmlLook,
): HtmlLook {
  const isBlock = htmlBlocks.has(name)
  const ground = cssGround(css)
  const size = fontSize(css.get('font-size') ?? sizeOfFont(name, attributes), outer.size)
  const own = [...(looks.get(name) ?? []), ...runOf(css, name === 'font' ? attributes : {})]
  if (size) own.push(property('w:sz', size))
  if (ground && !isBlock) own.push(plainGround(ground))
  const link = name === 'a' ? attributes.href : undefined
  // In front, so that what the page says of the link comes later, and counts.
  if (link) own.unshift(...linkLook)
  const ownByName = own.map(element => [element.name, element] as const)
  const run = own.length > 0 ? new Map([...outer.run, ...ownByName]) : outer.run
  const space = css.get('white-space')
  const direction = css.get('direction') ?? wordIn(attributes, 'dir')
  const look: HtmlLook = {
    ...outer,
    run,
    size: Number(run.get('w:sz')?.attributes['w:val'] ?? outer.size),
    link: link || outer.link,
    // The attribute comes first: word processors write it for each paragraph, and the style sheet for all of them.
    align:
      wordIn(attributes, 'align') ?? css.get('text-align') ?? usualAligns.get(name) ?? outer.align,
    runsLeft: direction ? direction === 'rtl' : outer.runsLeft,
    isPreformatted: space ? space.startsWith('pre') : name === 'pre' || outer.isPreformatted,
    isHidden:
      outer.isHidden ||
      hiddenElements.has(name) ||
      css.get('display') === 'none' ||
      css.get('mso-hide') === 'all',
    isMarker: outer.isMarker || css.get('mso-list') === 'ignore',
    isTableHead: name === 'thead' || (name !== 'table' && outer.isTableHead),
  }
  if (!isBlock) return look
  if (!tableParts.has(name)) return { ...look, ...blockLook(name, css, ground, look, outer) }
  const cellGround = ground ?? readPlainColor(attributes.bgcolor)?.slice(1) ?? outer.cellGround
  return { ...look, ...tablePartLook(name, look), cellGround }
}

/** Cells don't take over the margins and borders of the block that their table stands in. */
function tablePartLook(name: string, { align }: HtmlLook): Partial<HtmlLook> {
  const { before, after, indent, indentRight } = plainLook
  // Where a table stands says nothing of its texts.
  const ownAlign = name === 'table' ? undefined : align
  return {
    align: ownAlign,
    before,
    after,
    indent,
    indentRight,
    borders: undefined,
    ground: undefined,
  }
}

const usualAligns: ReadonlyMap<string, string> = new Map([
  ['center', 'center'],
  ['th', 'center'],
  ['caption', 'center'],
])

/** What paragraphs in a block have */
function blockLook(
  name: string,
  css: Css,
  ground: string | undefined,
  { size }: HtmlLook,
  outer: HtmlLook,
): Partial<HtmlLook> {
  const line = readLine(css.get('line-height'), size)
  const stops = css.get('tab-stops')
  const lines: Partial<HtmlLook> = {
    firstLine: readCssLength(css.get('text-indent'), emOf(size)) ?? outer.firstLine,
    ...(line && { line }),
    ...(stops && { tabs: readTabs(stops) }),
  }
  // Margins, borders and the ground of the page itself count nothing: the paper has its own.
  if (name === 'body' || name === 'html') {
    return { ...lines, indent: 0, indentRight: 0, before: 0, after: 0 }
  }
  const usual = spacedBlocks.has(name) ? undefined : 0
  const lengthOf = (kind: 'margin' | 'padding', side: CssSide) =>
    readCssLength(cssSide(css, kind, side), emOf(size))
  const roomAt = (side: 'left' | 'right') =>
    (lengthOf('margin', side) ?? 0) + (lengthOf('padding', side) ?? 0)
  const inner = roomAt('left')
  const saysIndent = cssSide(css, 'margin', 'left') ?? cssSide(css, 'padding', 'left')
  const step = indented.has(name) && !saysIndent ? listStep : inner
  const borders = cssSides.flatMap(
    side => readHtmlBorder(css, side, distanceIn(lengthOf('padding', side))) ?? [],
  )
  return {
    ...lines,
    indent: Math.max(0, outer.indent + step + leftWidth(borders)),
    indentRight: Math.max(0, outer.indentRight + roomAt('right')),
    before: lengthOf('margin', 'top') ?? usual,
    after: lengthOf('margin', 'bottom') ?? usual,
    // A paragraph without borders still stands within those of the block around it.
    ...(borders.some(({ attributes }) => attributes['w:val'] !== 'nil') && { borders }),
    ...(ground && { ground: plainGround(ground) }),
  }
}

/** 1/20 pt of the line at the left, which word processors draw outside of the indent */
function leftWidth(borders: readonly XmlElement[]): number {
  const eighths = borders.find(({ name }) => name === 'w:left')?.attributes['w:sz']
  return Math.round((Number(eighths ?? 0) * 20) / 8)
}

/** pt between a line and its text, of which word processors know no more than 31 */
const distanceIn = (padding = 0): number => Math.max(0, Math.min(Math.round(padding / 20), 31))

/** Reads `tab-stops`, which word processors write and no browser knows. */
function readTabs(text: string): XmlElement {
  const stops = text.split(/(?<=\d(?:pt|in|cm|mm))\s+/).slice(0, mostStops)
  const tabs = stops.flatMap(stop => {
    const words = stop.split(/\s+/)
    const position = readCssLength(words.at(-1))
    const kind = words.find(word => /^(?:center|right|decimal)$/.test(word)) ?? 'left'
    return position ? makeElement('w:tab', { 'w:val': kind, 'w:pos': position }) : []
  })
  return makeElement('w:tabs', {}, tabs)
}

/** The `w:spacing` attributes of a line height, whose `w:line` is in 240ths of a line or in 1/20 pt. */
function readLine(text: string | undefined, size: number): Attributes | undefined {
  const [, share, unit] = /^([\d.]+)(%?)$/.exec(text ?? '') ?? []
  if (share) {
    const lines = Number(share) / (unit ? 100 : 1)
    const isUsable = lines > 0 && lines < 10
    return isUsable
      ? { 'w:line': String(Math.round(240 * lines)), 'w:lineRule': 'auto' }
      : undefined
  }
  const length = readCssLength(text, emOf(size))
  return length && length > 0 ? { 'w:line': String(length), 'w:lineRule': 'atLeast' } : undefined
}
