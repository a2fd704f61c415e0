import { ptFromPx } from '#common/css-units.ts'
import { SheetConstants } from '../../shared/constants.ts'
import type {
  AlignmentValues,
  BorderList,
  FillValues,
  FontValues,
  NumberFormatValues,
} from '../style/part-records.ts'
import { cssColorToHex } from './css-color.ts'

/** The look of a piece of HTML as cells have it. Null for what it says nothing of. */
export interface HtmlCellFormat {
  font: Partial<FontValues> | null
  fill: FillValues | null
  alignment: Partial<AlignmentValues> | null
  border: { b: BorderList } | null
  numberFormat: NumberFormatValues | null
  quotePrefix: boolean
}

export const emptyCellFormat: HtmlCellFormat = Object.freeze({
  font: null,
  fill: null,
  alignment: null,
  border: null,
  numberFormat: null,
  quotePrefix: false,
})

/** Gives the font to use for a family in lower case, or nothing for one that doesn't exist. */
export type FontCheck = (family: string) => string | null | undefined

const horizontalByWord = new Map<string, AlignmentValues['halign']>([
  ['center', 'center'],
  ['left', 'left'],
  ['start', 'left'],
  ['right', 'right'],
  ['end', 'right'],
])
const wrapByWord = new Map<string, AlignmentValues['wrap']>([
  ['clip', 'clip'],
  ['normal', 'wrap'],
  ['pre-wrap', 'wrap'],
])
const boldWeights = new Set(['bold', 'bolder', '700', '800', '900'])

export function toVerticalAlign(word: string | null): AlignmentValues['valign'] {
  return word === 'top' || word === 'middle' || word === 'bottom' ? word : null
}

/** Reads what stands at the element itself; what it inherits is the caller's concern. */
export function parseHtmlCellFormat(element: HTMLElement, checkFont: FontCheck): HtmlCellFormat {
  const code = element.getAttribute('data-orli-numberformat')
  const format: HtmlCellFormat = {
    ...emptyCellFormat,
    numberFormat: code ? { fc: code } : null,
    quotePrefix: element.getAttribute('data-orli-quote') === 'true',
  }
  const { style } = element
  if (style.length === 0 && !readWhiteSpace(element)) return format

  const bg = cssColorToHex(style.backgroundColor)
  const borders = bordersFromStyle(element)
  return {
    ...format,
    font: nullIfEmpty(parseHtmlFont(element, checkFont)),
    fill: bg ? { bg } : null,
    alignment: nullIfEmpty(parseAlignment(element)),
    border: borders && { b: borders },
  }
}

/** Null without a style attribute. So a header cell is bold only where it has one. */
export function parseHtmlFont(
  element: HTMLElement,
  checkFont: FontCheck,
): Partial<FontValues> | null {
  if (!element.hasAttribute('style')) return null
  const { fontWeight, fontStyle, fontSize, fontFamily, color } = element.style
  const decoration = element.style.textDecoration || element.style.textDecorationLine
  const font: Partial<FontValues> = {}
  if (element.tagName === 'TH' || fontWeight) {
    font.bold = element.tagName === 'TH' || boldWeights.has(fontWeight)
  }
  if (fontStyle) font.italic = fontStyle.includes('italic')
  if (decoration) {
    font.strike = decoration.includes('line-through')
    font.underline = decoration.includes('underline')
  }
  const size = toPoints(fontSize)
  const name = findFont(fontFamily, checkFont)
  const hex = cssColorToHex(color)
  if (size !== null) font.size = size
  if (name) font.name = name
  if (hex) font.color = hex
  return font
}

/** Top, right, bottom, left, each with "#" or null; null where no side has a colour. */
export function bordersFromStyle({ style }: HTMLElement): BorderList | null {
  const toColor = (text: string) => {
    const hex = cssColorToHex(text)
    return hex && `#${hex}`
  }
  const { borderTopColor, borderRightColor, borderBottomColor, borderLeftColor } = style
  const borders = [
    toColor(borderTopColor),
    toColor(borderRightColor),
    toColor(borderBottomColor),
    toColor(borderLeftColor),
  ] as const
  return borders.some(color => color !== null) ? borders : null
}

/** The second format, with what only the first says of font, fill and alignment. */
export function mergeCellFormats(first: HtmlCellFormat, second: HtmlCellFormat): HtmlCellFormat {
  return {
    ...second,
    font: overlay(first.font, second.font),
    fill: overlay(first.fill, second.fill),
    alignment: overlay(first.alignment, second.alignment),
  }
}

function overlay<Values extends object>(first: Values | null, second: Values | null) {
  return first && second ? { ...first, ...second } : (second ?? first)
}

function parseAlignment(element: HTMLElement): Partial<AlignmentValues> {
  const { textAlign, verticalAlign } = element.style
  const halign = horizontalByWord.get(textAlign)
  const valign = toVerticalAlign(verticalAlign)
  const wrap = wrapByWord.get(readWhiteSpace(element))
  return { ...(halign && { halign }), ...(valign && { valign }), ...(wrap && { wrap }) }
}

/** Browsers drop "clip", which they don't know, so it is only in the text of the attribute. */
function readWhiteSpace(element: HTMLElement): string {
  const written = /white-space: *([^; ]+)/.exec(element.getAttribute('style') ?? '')
  return element.style.whiteSpace || written?.[1] || ''
}

function toPoints(text: string): number | null {
  const [, number, unit] = /^(\d+(?:\.\d+)?)(pt|px|%)$/.exec(text) ?? []
  if (!number) return null
  const factors = { pt: 1, px: ptFromPx(1), '%': SheetConstants.DEFAULT_FONT_SIZE / 100 }
  return Math.round(Number(number) * factors[unit as keyof typeof factors])
}

function findFont(families: string, checkFont: FontCheck): string | null {
  for (const family of families.split(/, */)) {
    const name = checkFont(family.replace(/^(["'])(.*)\1$/, '$2').toLowerCase())
    if (name) return name
  }
  return null
}

function nullIfEmpty<Values extends object>(values: Values | null): Values | null {
  return values && Object.keys(values).length > 0 ? values : null
}
