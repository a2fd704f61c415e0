import { isNumber, isString } from 'es-toolkit'
import { isRecord } from '#common/is-record.ts'

/*
 * Tests and small operations on plain values. Outside text may be passed to all of them.
 */

export { isBoolean, isEqual, isFunction, noop } from 'es-toolkit'
export { isDefined } from '#common/is-defined.ts'
export { isNumber, isRecord as isObject, isString }

export function isEmptyString(value: unknown): value is '' {
  return value === ''
}

export function isArray(value: unknown): value is unknown[] {
  return Array.isArray(value)
}

export function hasOwn<Key extends PropertyKey>(
  value: object,
  key: Key,
): value is Record<Key, unknown> {
  return Object.hasOwn(value, key)
}

const decimalNumber = /^-?(\d+(\.\d*)?|\.\d+)$/
const numberWithUnit =
  /^-?(\d+(\.\d*)?|\.\d+)(px|%|r?em|ex|ch|lh|vw|vh|vmin|vmax|[dsl]v[wh]|cm|mm|q|in|pt|pc)$/i

/** A finite number, or a text that writes one in decimal digits. */
export function isNumberLike(value: unknown): value is number | string {
  if (isNumber(value)) return Number.isFinite(value)
  return isString(value) && decimalNumber.test(value)
}

/** A number followed by a length unit, such as "12px" or "50%". */
export function isNumberUnit(value: unknown): value is string {
  return isString(value) && numberWithUnit.test(value)
}

/** A length as CSS takes it, also within `calc()`: a bare number gets the unit px. */
export function toLength<Length extends string | undefined>(length: number | Length): Length {
  return (isNumberLike(length) ? `${length}px` : length) as Length
}

/** The whole number that a text of decimal digits writes; NaN for any other text. */
export function tryParseInt(text: string): number {
  return /^-?\d+$/.test(text) ? Number(text) : Number.NaN
}

/** `min` where the limits cross. */
export function clampValue(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value))
}

/**
 * Removes the rounding error of a sum, as 0.1 + 0.2 gives 0.30000000000000004: it gets as many decimals
 * as the one of its `parts` that has most. Null, for a number that is still to come, has none.
 */
export function tidySum(sum: number, ...parts: readonly (number | null)[]): number {
  const decimals = Math.max(...parts.map(countDecimals))
  return Number.isFinite(sum) ? Number(sum.toFixed(decimals)) : sum
}

function countDecimals(value: number | null): number {
  // Floating-point numbers are exact to 15 digits; the others are rounding error.
  const [digits = '', exponent = '0'] = String(Number((value ?? 0).toPrecision(15))).split('e')
  const written = digits.split('.')[1]?.length ?? 0
  return clampValue(written - Number(exponent), 0, 100)
}

/** Takes the first occurrence of `item` out of the list itself and gives the same list. */
export function removeItems<T>(list: T[], item: T): T[] {
  const index = list.indexOf(item)
  if (index >= 0) list.splice(index, 1)
  return list
}

/** The value at a path of own members, such as "size" or "owner.name" or "rows.0.id". */
export function getPropByString(value: unknown, path: string): unknown {
  if (isRecord(value) && Object.hasOwn(value, path)) return value[path]
  let found = value
  for (const key of path.split('.')) {
    if (typeof found !== 'object' || found === null || !Object.hasOwn(found, key)) return undefined
    found = Reflect.get(found, key)
  }
  return found
}
