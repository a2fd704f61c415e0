/*
 * Tests of plain values, and small operations on them.
 */

export { isBoolean, isEqual, isFunction, isNumber, isString, noop } from 'es-toolkit'
export { isDefined } from '#common/is-defined.ts'
export { isRecord as isObject } from '#common/is-record.ts'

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

/** The whole number that a text of decimal digits writes; NaN for any other text. */
export function tryParseInt(text: string): number {
  return /^-?\d+$/.test(text) ? Number(text) : Number.NaN
}

/** `min` where the limits cross. */
export function clampValue(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value))
}

/** Takes the first occurrence of `item` out of the list itself and gives the same list. */
export function removeItems<T>(list: T[], item: T): T[] {
  const index = list.indexOf(item)
  if (index >= 0) list.splice(index, 1)
  return list
}
