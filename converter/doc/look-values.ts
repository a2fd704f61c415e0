import { hexDigits } from '#common/hex-digits.ts'
import type { BinaryView } from '../container/binary-view.ts'
import { highlightColors } from '../docx/styles/highlight-colors.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'

/** The colours that have a number, with their names as highlights. The first one is black, or white on a dark ground. */
const numberedColors: readonly (readonly [highlight: string, color: string])[] = [
  ['none', 'auto'],
  ...Array.from(highlightColors, ([name, color]) => [name, color.slice(1)] as const),
]

export function numberedColor(index: number): string {
  return numberedColors[index]?.[1] ?? 'auto'
}

export function highlightName(index: number): string {
  return numberedColors[index]?.[0] ?? 'none'
}

/** Red, green and blue, and a byte that is set where the colour is left to the program. */
export function readColor(view: BinaryView, at = 0): string {
  if (view.u8(at + 3) !== 0) return 'auto'
  return hexDigits([view.u8(at), view.u8(at + 1), view.u8(at + 2)])
}

/** Percent of the ground that patterns of dots cover: those numbered from 2 on, and from `firstHighPattern` on */
const lowPatterns = [5, 10, 20, 25, 30, 40, 50, 60, 70, 75, 80, 90]
const firstHighPattern = 35
const highPatterns = [
  2, 7, 12, 15, 17, 22, 27, 32, 35, 37, 42, 45, 47, 52, 55, 57, 62, 65, 67, 72, 77, 82, 85, 87, 92,
  95, 97, 97,
]

/** Patterns of lines are numbered from 14 on, the thick ones before the thin ones. */
const firstThinLines = 20

/** Every pattern is shown as one mixed colour, for which it only matters how thick its lines are, not how they run. */
function patternName(pattern: number): string {
  if (pattern === 0) return 'clear'
  if (pattern === 1) return 'solid'
  const share = lowPatterns[pattern - 2] ?? highPatterns[pattern - firstHighPattern]
  if (share !== undefined) return `pct${share}`
  // The numbers behind all patterns that there are.
  if (pattern > firstHighPattern) return 'nil'
  return pattern < firstThinLines ? 'diagStripe' : 'thinDiagStripe'
}

function shading(pattern: number, color: string, fill: string): Record<string, string> {
  return { 'w:val': patternName(pattern), 'w:color': color, 'w:fill': fill }
}

/** bytes */
export const shortShadingSize = 2

/** The attributes of `w:shd`, from the form with numbered colours. */
export function readShortShading(view: BinaryView, at = 0): Record<string, string> {
  const bits = view.u16(at)
  if (bits === 0xffff) return shading(0, 'auto', 'auto')
  return shading(bits >> 10, numberedColor(bits & 31), numberedColor((bits >> 5) & 31))
}

/** bytes */
export const longShadingSize = 10

/** The attributes of `w:shd`, from the form with exact colours. */
export function readShading(view: BinaryView, at = 0): Record<string, string> {
  return shading(view.u16(at + 8), readColor(view, at), readColor(view, at + 4))
}

const borderKinds = new Map([
  [2, 'thick'],
  [3, 'double'],
  [6, 'dotted'],
  [7, 'dashed'],
  [8, 'dotDash'],
  [9, 'dotDotDash'],
  [10, 'triple'],
  [11, 'thinThickSmallGap'],
  [12, 'thickThinSmallGap'],
  [14, 'thinThickMediumGap'],
  [15, 'thickThinMediumGap'],
  [17, 'thinThickLargeGap'],
  [18, 'thickThinLargeGap'],
  [20, 'wave'],
  [21, 'doubleWave'],
  [22, 'dashSmallGap'],
  [23, 'dashDotStroked'],
])

/** Whether a border was taken away. One that is left to what lies around has zeros instead. */
export const isNoBorder = (view: BinaryView, at: number): boolean => view.u32(at) === 0xffff_ffff

/** bytes: width, kind, number of the colour, and distance from the text */
export const shortBorderSize = 4

/** Undefined for a border that isn't there, or that is left to what lies around. */
export function readShortBorder(
  view: BinaryView,
  at: number,
  name: string,
): XmlElement | undefined {
  if (isNoBorder(view, at)) return undefined
  return border(name, view.u8(at + 1), view.u8(at), numberedColor(view.u8(at + 2)), view.u8(at + 3))
}

/** bytes: the exact colour, then width, kind and distance from the text */
export const longBorderSize = 8

/** Like `readShortBorder`, for the longer form. */
export function readBorder(view: BinaryView, at: number, name: string): XmlElement | undefined {
  if (isNoBorder(view, at)) return undefined
  return border(name, view.u8(at + 5), view.u8(at + 4), readColor(view, at), view.u8(at + 6))
}

function border(
  name: string,
  kind: number,
  width: number,
  color: string,
  space: number,
): XmlElement | undefined {
  // Both stand for no line.
  if (kind === 0 || kind === 255) return undefined
  return makeElement(name, {
    'w:val': borderKinds.get(kind) ?? 'single',
    'w:sz': String(width),
    // The upper three bits are flags.
    'w:space': String(space & 31),
    'w:color': color,
  })
}

export function noBorder(name: string): XmlElement {
  return makeElement(name, { 'w:val': 'nil' })
}

/** Of cells and pages, by their numbers. Text that lies as usual needs no word. */
export const textDirections = [undefined, 'tbRl', undefined, 'btLr', undefined, 'tbRlV']
