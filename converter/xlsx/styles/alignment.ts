import { readFlag } from '../../drawing/read-values.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { AlignmentJson } from './cell-format.ts'

const horizontal: ReadonlyMap<string, AlignmentJson['h']> = new Map([
  ['left', 'left'],
  ['fill', 'left'],
  ['justify', 'left'],
  ['center', 'center'],
  ['centerContinuous', 'center'],
  ['distributed', 'center'],
  ['right', 'right'],
])

const vertical: ReadonlyMap<string, AlignmentJson['v']> = new Map([
  ['top', 'top'],
  ['center', 'middle'],
  ['justify', 'top'],
  ['distributed', 'middle'],
])

/** Spreadsheet programs allow no more levels. */
const mostIndent = 250

/** What files have in place of degrees for letters that stand one below the other */
export const stackedText = 255

/** Degrees up to 90 turn texts counterclockwise, those from 91 to 180 clockwise, by 1 to 90. */
function readRotation(value: string | undefined): AlignmentJson['t'] {
  const degrees = Number(value) || 0
  if (degrees === stackedText) return 'stacked'
  if (degrees < 0 || degrees > 180) return undefined
  return degrees > 90 ? 90 - degrees : degrees
}

/** Texts that fill their cell from side to side, or from top to bottom, are wrapped. */
const isSpread = /^(?:justify|distributed)$/

export function readAlignment(alignment: XmlElement | undefined): AlignmentJson {
  const { horizontal: across, vertical: up, wrapText, readingOrder } = alignment?.attributes ?? {}
  const indent = Math.min(Number(alignment?.attributes.indent) || 0, mostIndent)
  const rotation = readRotation(alignment?.attributes.textRotation)
  const h = horizontal.get(across ?? '')
  const wraps = readFlag(wrapText) || [across, up].some(one => one && isSpread.test(one))
  return {
    ...(h && { h }),
    ...(across === 'centerContinuous' && { across: true as const }),
    ...(across === 'fill' && { f: true as const }),
    v: vertical.get(up ?? '') ?? 'bottom',
    ...(wraps && { w: 'wrap' }),
    ...(indent > 0 && { i: indent }),
    ...(rotation && { t: rotation }),
    ...(readFlag(alignment?.attributes.shrinkToFit) && !wraps && { s: true as const }),
    ...((readingOrder === '1' || readingOrder === '2') && { r: Number(readingOrder) as 1 | 2 }),
  }
}
