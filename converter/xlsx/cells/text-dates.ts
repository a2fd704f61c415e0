/*
 * Tests quoted texts and single-cell references beside a plus or minus for a date or time. Cell
 * contents come from the caller's callback, asked with the formula's own sheet where a reference
 * names none. Whatever doesn't match stays as written.
 */
import { labelToCoord } from '#sheet/syntax/coord-labels.ts'
import { extractSheetName } from '#sheet/syntax/labels.ts'

/** What a cell holds. */
export type ValueAt = (sheetName: string, row: number, col: number) => unknown

/** A text, or a single cell */
const operand =
  /"(?:[^"]|"")*"|(?<![\p{L}\p{N}_.$:!'])((?:'(?:[^']|'')*'|[\p{L}\p{N}_.]+)!)?(\$?[A-Z]{1,3}\$?\d+)(?![\p{L}\p{N}_.(:!])/gu
const besideSum = { before: /[-+]\s*$/, after: /^\s*[-+]/ }
const day = /\d{4}-\d{1,2}-\d{1,2}|\d{1,2}[/.]\d{1,2}[/.]\d{4}/.source
const time = /\d{1,2}:\d{2}(?::\d{2})?(?:\s?[AP]M)?/.source
const dateText = new RegExp(`^(?:${day})(?:[ T]${time})?$|^${time}$`, 'i')

/** The engine adds no texts, but it reads dates and times of them: `B2-B1` becomes `VALUE(B2)-VALUE(B1)`. */
export function readTextDates(formula: string, sheetName: string, valueAt: ValueAt): string {
  if (!/[-+]/.test(formula)) return formula
  return formula.replace(
    operand,
    (found, sheet: string | undefined, label: string | undefined, at) => {
      // A sign on either side will do, at most two spaces away: behind B2 in `B2 - B1`, the three
      // characters are ` - `.
      const isAdded =
        besideSum.before.test(formula.slice(Math.max(0, at - 3), at)) ||
        besideSum.after.test(formula.slice(at + found.length, at + found.length + 3))
      if (!isAdded) return found
      const { row = -1, col = -1 } = label ? labelToCoord(label) : {}
      const value = label
        ? valueAt(sheet ? extractSheetName(sheet) : sheetName, row, col)
        : found.slice(1, -1)
      // A number from a cell is no string, so its reference stays bare.
      return typeof value === 'string' && dateText.test(value) ? `VALUE(${found})` : found
    },
  )
}
