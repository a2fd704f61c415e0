import { lineBreaks } from '#common/text/code-points.ts'
import { isForeignAmount } from './foreign-values.ts'

const wholeNumber = /^-?\d+$/
/** With a unit, or alone */
const decimalNumber = /^-?\d+(?:,\d+)?(?: ?[^\s\d,]{1,5})?$/
const groupedNumber = /^-?\d{1,3}(?:,\d{3})+$/
const commaWithoutSpace = /,(?! )/
/** A comma with only a number behind it, unless that is a year as in "May 4, 2026" */
const commaBeforeNumber = /(?<!\p{L} \d\d?), *[-\d.]*(?:,|$)/u

/** Whether the commas of a text stand in its numbers and names, and part no columns. */
export function isSingleColumn(text: string, decimal: string): boolean {
  const allLines = text.trim().split(lineBreaks)
  const lines = allLines.filter(Boolean)
  const below = lines.slice(1)
  // Commas in the first line part the names of columns, unless all lines are amounts.
  if (below.length === 0 || lines[0]!.includes(',')) return isListOfAmounts(lines)
  // Above an empty line stands the title of a table, not the heading of a column.
  const isTitled = allLines[1]!.trim() === ''
  return (
    (!isTitled && isListOfNames(below)) || isListOfAmounts(below) || isListOfNumbers(below, decimal)
  )
}

/** "1.234,50" and "12,50 €" are no pairs of numbers. */
function isListOfAmounts(lines: readonly string[]): boolean {
  return (
    lines.every(line => isForeignAmount(line) || wholeNumber.test(line)) &&
    lines.some(line => /[^\d,-]/.test(line))
  )
}

/** Such as "Roe, Ann" and "May 4, 2026" */
function isListOfNames(lines: readonly string[]): boolean {
  return lines.every(line => !commaWithoutSpace.test(line) && !commaBeforeNumber.test(line))
}

/** Not "1,2" and "3,14", which may be pairs, unless the reader writes numbers like this. "1,20" and "3,50" are prices. */
function isListOfNumbers(lines: readonly string[], decimal: string): boolean {
  if (lines.every(line => groupedNumber.test(line) || wholeNumber.test(line))) return true
  if (!lines.every(line => decimalNumber.test(line))) return false
  const mayBePairs = decimal !== ',' && lines.every(line => /^[1-9],\d+$/.test(line))
  const { length } = lines[0]!
  return !mayBePairs || (length >= '1,20'.length && lines.every(line => line.length === length))
}
