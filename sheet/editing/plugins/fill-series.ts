import { positiveModulo } from '#common/positive-modulo.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import { isFormulaText } from '../../shared/input-text.ts'

/**
 * What stands at each place of a list that goes on beyond its ends: 0 is its first value, -1 what comes before that.
 */
export type Series = (place: number) => CellValue

/**
 * Numbers with equal steps go on in these steps. A single date goes on by days, and a single text with a number at its
 * end by one: "Item 1", "Item 2". All other lists are repeated.
 */
export function continueSeries(values: readonly CellValue[], isDate: boolean): Series {
  const count = values.length
  const repeat: Series = place => values[positiveModulo(place, count)] ?? null
  const [first] = values
  if (values.every(value => typeof value === 'number')) {
    const numbers = values as readonly number[]
    const single = isDate ? 1 : 0
    const step = count > 1 ? getStep(numbers) : single
    return step ? place => numbers[0]! + place * step : repeat
  }
  const numbered = count === 1 && typeof first === 'string' && !isFormulaText(first)
  const parts = numbered ? readNumbered(first) : undefined
  if (!parts) return repeat
  const { before, digits } = parts
  return place => before + String(Math.max(0, Number(digits) + place)).padStart(digits.length, '0')
}

/** The part of a number by which it may miss its step: sums of fractions are not exact. */
const tolerance = 1e-9

function getStep(numbers: readonly number[]): number | undefined {
  const step = (numbers[1] ?? 0) - (numbers[0] ?? 0)
  const isEven = numbers.every((value, at) => {
    const expected = numbers[0]! + at * step
    return Math.abs(value - expected) <= tolerance * Math.max(1, Math.abs(expected))
  })
  return isEven ? step : undefined
}

/** "Item 9" is followed by "Item 10", "007" by "008". More than 15 digits can't be counted on exactly. */
function readNumbered(text: string) {
  const [, before = '', digits = ''] = /^(.*?)(\d{1,15})$/s.exec(text) ?? []
  return digits && before ? { before, digits } : undefined
}
