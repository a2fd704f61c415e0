import { labelToCoord } from '#sheet/syntax/coord-labels.ts'
import { extractSheetName } from '#sheet/syntax/labels.ts'

/** What a cell holds. */
export type ValueAt = (sheetName: string, row: number, col: number) => unknown

/** A text, or a single cell */
const operand =
  /"(?:[^"]|"")*"|(?<![\p{L}\p{N}_.$:!'])((?:'(?:[^']|'')*'|[\p{L}\p{N}_.]+)!)?(\$?[A-Z]{1,3}\$?\d+)(?![\p{L}\p{N}_.(:!])/gu
const beside = { before: /[-+*/^]\s*$/, after: /^\s*[-+*/^]/ }

const day = /\d{4}-\d{1,2}-\d{1,2}|\d{1,2}[/.]\d{1,2}[/.]\d{4}/.source
const time = /\d{1,2}:\d{2}(?::\d{2})?(?:\s?[AP]M)?/.source
/** Dates, times and shares, which VALUE reads */
const readable = new RegExp(`^(?:${day})(?:[ T]${time})?$|^${time}$|^-?\\d+(?:\\.\\d+)?%$`, 'i')
/** Such as "$1,200.50" */
const amount = /^-?(?:\$\d+|\$?\d{1,3}(?:,\d{3})+)(?:\.\d+)?$/

/**
 * The engine reckons with no texts but plain numbers, though its VALUE knows dates: `B2-B1` becomes
 * `VALUE(B2)-VALUE(B1)` where these cells hold such texts.
 */
export function readTextNumbers(formula: string, sheetName: string, valueAt: ValueAt): string {
  if (!/[-+*/^]/.test(formula)) return formula
  return formula.replace(
    operand,
    (found, sheet: string | undefined, label: string | undefined, at) => {
      const isReckoned =
        beside.before.test(formula.slice(Math.max(0, at - 3), at)) ||
        beside.after.test(formula.slice(at + found.length, at + found.length + 3))
      if (!isReckoned) return found
      const { row = -1, col = -1 } = label ? labelToCoord(label) : {}
      const value = label
        ? valueAt(sheet ? extractSheetName(sheet) : sheetName, row, col)
        : found.slice(1, -1)
      if (typeof value !== 'string') return found
      if (readable.test(value)) return `VALUE(${found})`
      if (!amount.test(value)) return found
      return `VALUE(SUBSTITUTE(SUBSTITUTE(${found},",",""),"$",""))`
    },
  )
}
