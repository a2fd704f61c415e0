import { plainGround } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type CssSide, cssSides, readCssLength } from '../css-length.ts'
import { readHtmlBorder } from './html-border.ts'
import type { HtmlLook } from './html-look.ts'
import { emOf } from './html-run-look.ts'
import type { Attributes, Css } from './html-types.ts'

/** No real page has more tab stops in a line. */
const mostStops = 50

/** Keep a line's distance from what stands above and below. */
const spacedBlocks = new Set('p h1 h2 h3 h4 h5 h6 blockquote pre figure'.split(' '))
/** Move their lines in by `listStep`. */
const indented = new Set(['ul', 'ol', 'blockquote', 'dd'])
/** 1/20 pt (half an inch) */
export const listStep = 720

/** What paragraphs in a block have */
export function blockLook(
  name: string,
  css: Css,
  ground: string | undefined,
  { size }: HtmlLook,
  outer: HtmlLook,
): Partial<HtmlLook> {
  const lineHeight = css.get('line-height')
  const line = readLine(lineHeight, size)
  const stops = css.get('tab-stops')
  const lines: Partial<HtmlLook> = {
    firstLine: readCssLength(css.get('text-indent'), emOf(size)) ?? outer.firstLine,
    // "normal" takes back what the block around it says.
    ...((line || lineHeight === 'normal') && { line }),
    ...(stops && { tabs: readTabs(stops) }),
  }
  // Margins, borders and the ground of the page itself count nothing: the paper has its own.
  if (name === 'body' || name === 'html') {
    return { ...lines, indent: 0, indentRight: 0, before: 0, after: 0 }
  }
  const usual = spacedBlocks.has(name) ? undefined : 0
  const lengthOf = (kind: 'margin' | 'padding', side: CssSide) =>
    readCssLength(css.get(`${kind}-${side}`), emOf(size))
  const roomAt = (side: 'left' | 'right') =>
    (lengthOf('margin', side) ?? 0) + (lengthOf('padding', side) ?? 0)
  const inner = roomAt('left')
  const saysIndent = css.get('margin-left') ?? css.get('padding-left')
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
