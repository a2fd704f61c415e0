import { isNumber, isString } from 'es-toolkit'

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
