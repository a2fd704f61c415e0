import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { toNumber } from '../../../syntax/plain-values.ts'
import { toText } from '../../evaluate/to-text.ts'

/** A text such as "3+4i", read. */
export interface ComplexNumber {
  readonly real: number
  readonly imaginary: number
  /** Undefined for a text without an imaginary part. */
  readonly suffix?: 'i' | 'j' | undefined
}

export function parseComplex(text: string): ComplexNumber | ErrorValue {
  const last = text.at(-1)
  const suffix = last === 'i' || last === 'j' ? last : undefined
  const sign = findInnerSign(text)
  if (!suffix) return sign === -1 ? toParts(toNumber(text), 0) : errors.num
  if (sign === -1) return toParts(0, readCoefficient(text.slice(0, -1)), suffix)
  const size = readCoefficient(text.slice(sign + 1, -1))
  return toParts(toNumber(text.slice(0, sign)), text[sign] === '-' ? -size : size, suffix)
}

/** The number 0 when both parts are. Before the suffix a 1 is left out, but a -1 is not: "-1i". */
export function writeComplex(real: number, imaginary: number, suffix = 'i'): string | number {
  if (imaginary === 0) return real === 0 ? 0 : toText(real)
  const coefficient = imaginary === 1 ? '' : toText(imaginary)
  if (real === 0) return coefficient + suffix
  return `${toText(real)}${imaginary > 0 ? '+' : ''}${coefficient}${suffix}`
}

/** The "+" or "-" between the parts. That of an exponent, as in "1e-5", doesn't part the number. */
function findInnerSign(text: string): number {
  for (let at = text.length - 1; at > 0; at--) {
    if ((text[at] === '+' || text[at] === '-') && !/[eE]/.test(text[at - 1]!)) return at
  }
  return -1
}

/** What stands before "i", where nothing means 1. */
function readCoefficient(text: string): number {
  return toNumber(/^[+-]?$/.test(text) ? `${text}1` : text)
}

function toParts(real: number, imaginary: number, suffix?: 'i' | 'j'): ComplexNumber | ErrorValue {
  return Number.isFinite(real) && Number.isFinite(imaginary)
    ? { real, imaginary, suffix }
    : errors.num
}
