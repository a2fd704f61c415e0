import { isForeignAmount } from './number-or-code.ts'

const wholeNumber = /^-?\d+$/
/** With a unit, or alone */
const decimalNumber = /^-?\d+(?:,\d+)?(?: ?[^\s\d,]{1,5})?$/
const groupedNumber = /^-?\d{1,3}(?:,\d{3})+$/

/** Whether the commas of a text stand in its numbers and names, and part no columns. */
export function isSingleColumn(text: string, decimal: string): boolean {
  const allLines = text.trim().split(/\r\n?|\n/)
  const lines = allLines.filter(Boolean)
  const below = lines.slice(1)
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

/** "Roe, Ann" and "May 4, 2026": there is a space behind each comma, and then more than a number, or a year. */
function isListOfNames(lines: readonly string[]): boolean {
  return lines.every(line => !/,(?! )|(?<!\p{L} \d\d?), *[-\d.]*(?:,|$)/u.test(line))
}

/** Not "1,2" and "3,4", which may be pairs, unless the reader writes numbers like this. */
function isListOfNumbers(lines: readonly string[], decimal: string): boolean {
  if (lines.every(line => groupedNumber.test(line) || wholeNumber.test(line))) return true
  if (!lines.every(line => decimalNumber.test(line))) return false
  const places = new Set(lines.map(line => line.length - line.indexOf(',')))
  const isEven = places.size === 1 && lines[0]!.at(-2) !== ','
  return decimal === ',' || isEven || !lines.every(line => /^[1-9],\d+$/.test(line))
}
