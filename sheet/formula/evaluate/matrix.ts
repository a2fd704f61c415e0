import type { Size } from '#common/size.ts'

/** One cell and one value measure 0 x 0, unlike a range or an array of one. */
export const noSize: Size = { height: 0, width: 0 }

/** A value as rows, with its shape. */
export interface Shaped {
  readonly value: readonly (readonly unknown[])[]
  /** How deep lists nest; the first elements tell. */
  readonly dimension: number
  readonly height: number
  readonly width: number
}

/** The value as it is, wrapped into rows where it has none */
export function toMatrix(value: unknown): Shaped {
  if (!Array.isArray(value)) return { value: [[value]], dimension: 0, height: 1, width: 1 }
  const first: unknown = value[0]
  if (!Array.isArray(first)) {
    return { value: [value], dimension: 1, height: 1, width: value.length }
  }
  let dimension = 2
  for (let one: unknown = first[0]; Array.isArray(one); one = one[0]) dimension++
  if (dimension > 2) return { value, dimension, height: 1, width: 1 }
  return { value, dimension, height: value.length, width: first.length }
}

/** Of a list of rows, as formulas give them. Mere values without rows would count as a column here. */
export function measureList(value: unknown): Size {
  if (!Array.isArray(value)) return noSize
  const first: unknown = value[0]
  return { height: value.length, width: Array.isArray(first) ? first.length : 1 }
}

/**
 * From which index on all rows are the same object as the last one. Whole columns end in up to a million empty rows,
 * which are read as one shared list and need be looked at only once.
 */
export function findRepeated(rows: readonly unknown[]): number {
  let at = rows.length - 1
  const last = rows[at]
  while (at > 0 && rows[at - 1] === last) at--
  return at
}
