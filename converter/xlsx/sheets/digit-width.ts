import { pxFromPt } from '#common/css-units.ts'
import { namedCssFont } from '#common/fonts/css-font.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { halfWidth } from '#common/fonts/font-figures.ts'
import { findFont } from '#common/fonts/font-table.ts'
import { measuringContext } from '#common/measuring-context.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { type FontJson, usualFont, usualSize } from '../styles/cell-format.ts'

/** px of a digit. Widths are stored in digits of the workbook's first font. */
export function measureDigit(font: FontJson): number {
  return measureDigitIn(font, pxFromPt(font.sz ?? usualSize))
}

/**
 * Digits as Excel for Mac has them. It draws a font of 11 pt 11 px high and rounds the width of its digits there, so in our
 * px, of which a pt has 4/3, they are often wider than those that are measured here.
 */
export function measureMacDigits(font: FontJson): readonly ScreenDigit[] {
  const dots = measureDigitIn(font, font.sz ?? usualSize)
  return [{ width: pxFromPt(dots), dots }]
}

/** A digit on a screen that may have several dots a px. Columns are whole dots wide, and stored in such digits. */
export interface ScreenDigit {
  /** px */
  readonly width: number
  readonly dots: number
}

/** dots of a px on the screens that there are, the usual one first */
const screens = [1, 1.25, 1.5, 1.75, 2]

export function measureScreenDigits(font: FontJson): readonly ScreenDigit[] {
  return screens.map(scale => {
    const dots = measureDigitIn(font, scale * pxFromPt(font.sz ?? usualSize))
    return { width: dots / scale, dots }
  })
}

/** The share of the widths that must fit. Some columns may be older. */
const leastFitting = 0.85
/** Fewer different widths may have whole dots by chance. */
const leastWidths = 3

/**
 * px of the digit in which the columns of a sheet were measured. Programs make columns of whole dots, so it is the digit
 * in which the stored widths are whole dots. `digits` are those that the author's screen may have had, the usual one
 * first.
 */
export function findDigitWidth(root: XmlElement, digits: readonly ScreenDigit[]): number {
  const columns = childrenNamed(childElement(root, 's:cols'), 's:col')
  const { defaultColWidth } = childElement(root, 's:sheetFormatPr')?.attributes ?? {}
  const widths = [...columns.map(({ attributes }) => attributes.width), defaultColWidth]
    .map(Number)
    .filter(width => width > 0 && !Number.isInteger(width))
  const usual = digits[0]!
  if (widths.length === 0) return usual.width
  const fits = ({ dots }: ScreenDigit) => {
    // Files cut widths to 1/256 of a digit.
    const isWhole = (width: number) =>
      Math.trunc((256 * Math.round(width * dots)) / dots) === 256 * width
    return widths.filter(isWhole).length >= leastFitting * widths.length
  }
  const known = digits.find(fits)
  if (known || new Set(widths).size < leastWidths) return (known ?? usual).width
  // The author may have had another font of that name, with digits that are a dot narrower or wider.
  const others = [-1, 1].map(more => ({ width: usual.width + more, dots: usual.dots + more }))
  return (others.find(fits) ?? usual).width
}

/** px of a digit in the usual font of that size, for devices that can't measure */
const usualDigit = 7

/**
 * Older Chinese and Japanese fonts have letters made of dots for each whole size, in which a digit takes half the dots, or
 * half a dot more.
 */
function hasDigitsOfDots(name: string): boolean {
  const font = findFont(name)
  // Such a font is made for another script, and its digits are half as wide as the letters of that.
  if (!font?.other || font.digits?.[0] !== halfWidth) return false
  // In thousandths of the font's size: its letters are exactly as high as it says.
  return font.ascent + font.descent === 1000
}

function measureDigitIn({ n = usualFont }: FontJson, size: number): number {
  if (hasDigitsOfDots(n)) return Math.max(1, Math.round(Math.round(size) / 2))
  // Another font may stand in for the author's, with digits that aren't quite as wide.
  const known = findFont(n)?.digits?.[0]
  if (known) return Math.max(1, Math.round((size * known) / 1000))
  const context = measuringContext()
  if (!context) return usualDigit
  context.font = `${namedCssFont(size, drawnFont(n))}, sans-serif`
  const widths = [...'0123456789'].map(digit => context.measureText(digit).width)
  return Math.max(1, Math.round(Math.max(...widths)))
}
