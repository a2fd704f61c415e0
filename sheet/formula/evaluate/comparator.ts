import { toEffective } from '#common/number-format/effective-number.ts'
import { getFirstValue } from '../../shared/first-value.ts'

/** How formulas compare two values. Numbers come before texts, texts before TRUE and FALSE. */
export const Comparator = {
  equal: (a: unknown, b: unknown): boolean => compare(a, b) === 0,
  not: (a: unknown, b: unknown): boolean => compare(a, b) !== 0,
  lessThan: (a: unknown, b: unknown): boolean => compare(a, b) < 0,
  greaterThan: (a: unknown, b: unknown): boolean => compare(a, b) > 0,
  lessThanOrEqual: (a: unknown, b: unknown): boolean => compare(a, b) <= 0,
  greaterThanOrEqual: (a: unknown, b: unknown): boolean => compare(a, b) >= 0,
}

const ranks: Readonly<Record<string, number>> = { number: 1, string: 2, boolean: 3 }

/** The place of the value's kind among all kinds. 0 for what has no order, such as an error or an empty cell. */
export function getRank(value: unknown): number {
  return ranks[typeof value] ?? 0
}

/** Below 0, 0 or above. NaN for two values that have no order, such as different errors. */
function compare(one: unknown, other: unknown): number {
  let a: unknown = getFirstValue(one) ?? null
  let b: unknown = getFirstValue(other) ?? null
  // An empty cell is whatever is empty of the other's kind.
  if (a === null) a = getNeutral(b)
  if (b === null) b = getNeutral(a)

  const rank = getRank(a)
  const difference = rank - getRank(b)
  if (difference !== 0) return difference
  if (rank === 1) return compareNumbers(a as number, b as number)
  if (rank === 2) return compareAlike((a as string).toLowerCase(), (b as string).toLowerCase())
  if (rank === 3) return Number(a) - Number(b)
  return a === b ? 0 : Number.NaN
}

/** What an empty cell counts as beside a value of each kind. Beside an error it counts as nothing. */
const neutralValues: Readonly<Record<string, unknown>> = { number: 0, string: '', boolean: false }

function getNeutral(value: unknown): unknown {
  return neutralValues[typeof value] ?? null
}

/** Of one kind, and none of them NaN */
export function compareAlike<Value extends number | string | boolean>(a: Value, b: Value): number {
  if (a === b) return 0
  return a < b ? -1 : 1
}

/** Equal when the first 15 significant digits are, so that 0.1 + 0.2 is 0.3. */
function compareNumbers(a: number, b: number): number {
  if (a === b) return 0
  const sign = Math.sign(a)
  if (sign !== Math.sign(b)) return sign - Math.sign(b)
  const magnitude = Math.max(Math.abs(a), Math.abs(b))
  // Most numbers are too far apart for their digits to matter.
  if (Math.abs(a - b) > magnitude * 1e-14) return a - b
  return toEffective(a) - toEffective(b)
}
