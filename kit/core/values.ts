/*
 * Tests and small operations on plain values. Outside text may be passed to all of them.
 */

export function noop(): void {}

/** Neither absent nor null. */
export function isDefined<T>(value: T): value is NonNullable<T> {
  return value !== undefined && value !== null
}

export function isString(value: unknown): value is string {
  return typeof value === 'string'
}

export function isEmptyString(value: unknown): value is '' {
  return value === ''
}

export function isBoolean(value: unknown): value is boolean {
  return typeof value === 'boolean'
}

export function isNumber(value: unknown): value is number {
  return typeof value === 'number'
}

export function isFunction(value: unknown): value is (...args: unknown[]) => unknown {
  return typeof value === 'function'
}

export function isArray(value: unknown): value is unknown[] {
  return Array.isArray(value)
}

/** A record of members; lists and functions are none. */
export function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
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

/** The whole number that a text of decimal digits writes; NaN for any other text. */
export function tryParseInt(text: string): number {
  return /^-?\d+$/.test(text) ? Number(text) : Number.NaN
}

/** `min` where the limits cross. */
export function clampValue(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value))
}

/**
 * Equal in kind and content. Dates are equal by time, records and lists by their own members,
 * everything else by identity.
 */
export function isEqual(first: unknown, second: unknown): boolean {
  return isEqualWithin(first, second, [])
}

/** `path` holds the pairs around this one, so that records that contain themselves come to an end. */
function isEqualWithin(first: unknown, second: unknown, path: [object, object][]): boolean {
  if (Object.is(first, second) || first === second) return true
  if (typeof first !== 'object' || typeof second !== 'object' || !first || !second) return false
  if (first instanceof Date || second instanceof Date) {
    return first instanceof Date && second instanceof Date && first.getTime() === second.getTime()
  }
  if (isArray(first) !== isArray(second)) return false
  if (path.some(([a, b]) => a === first && b === second)) return true

  const keys = Object.keys(first)
  if (keys.length !== Object.keys(second).length) return false
  const inner: [object, object][] = [...path, [first, second]]
  return keys.every(
    key =>
      Object.hasOwn(second, key) &&
      isEqualWithin(Reflect.get(first, key), Reflect.get(second, key), inner),
  )
}

/** Takes the first occurrence of `item` out of the list itself and gives the same list. */
export function removeItems<T>(list: T[], item: T): T[] {
  const index = list.indexOf(item)
  if (index >= 0) list.splice(index, 1)
  return list
}

/** The value at a path of own members, such as "size" or "owner.name" or "rows.0.id". */
export function getPropByString(value: unknown, path: string): unknown {
  if (isObject(value) && Object.hasOwn(value, path)) return value[path]
  let found = value
  for (const key of path.split('.')) {
    if (typeof found !== 'object' || found === null || !Object.hasOwn(found, key)) return undefined
    found = Reflect.get(found, key)
  }
  return found
}
