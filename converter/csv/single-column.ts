import { isForeignAmount } from './foreign-values.ts'

const wholeNumber = /^-?\d+$/
/** With a unit, or alone */
const decimalNumber = /^-?\d+(?:,(?<places>\d+)| ?(?=\D))?(?<unit> ?[^\s\d,]{1,5})?$/
const groupedNumber = /^-?\d{1,3}(?:,\d{3})+$/

/** Whether the commas of a text stand in its numbers and names, and part no columns. */
export function isSingleColumn(text: string, decimal: string): boolean {
  const lines = text.trimEnd().split(/\r?\n/)
  const below = lines.slice(1)
  if (below.length === 0 || lines[0]!.includes(',')) return isListOfAmounts(lines)
  return isListOfAmounts(below) || isListOfNames(below) || isListOfNumbers(below, decimal)
}

/** "1.234,50" and "12,50 €" are no pairs of numbers. */
function isListOfAmounts(lines: readonly string[]): boolean {
  return (
    lines.every(line => isForeignAmount(line) || wholeNumber.test(line)) &&
    lines.some(line => /[^\d,-]/.test(line))
  )
}

/** "Roe, Ann": there is a space behind each comma, and then more than a number. */
function isListOfNames(lines: readonly string[]): boolean {
  return lines.every(line => !/,(?! )|, *[-\d.]*(?:,|$)/.test(line))
}

/** Of which only some could be pairs, all have as many places, or which the reader writes like this, too. */
function isListOfNumbers(lines: readonly string[], decimal: string): boolean {
  if (lines.every(line => groupedNumber.test(line) || wholeNumber.test(line))) return true
  const numbers = lines.map(line => decimalNumber.exec(line)?.groups)
  if (!numbers.every(number => number !== undefined)) return false
  const places = new Set(numbers.map(({ places = '' }) => places.length))
  const isEven = places.size === 1 && !places.has(1)
  return decimal === ',' || isEven || places.has(0) || numbers.every(({ unit }) => unit)
}
