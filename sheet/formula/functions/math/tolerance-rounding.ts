import { toEffective } from '#common/number-format/effective-number.ts'

/*
 * Floats miss most decimal fractions by a little: 0.3 / 0.1 is below 3. A quotient that lies within five
 * units of its 16th digit of a whole number therefore counts as that number.
 */

/** Quotients from here on have no digits after the point: numbers have 15. */
const finestQuotient = 1e14

/** A number can't hold a greater power of ten. */
const largestExponent = 308

/** The multiple of a positive step that is next to the value on the side of zero. */
export function roundTowardZero(value: number, step: number): number {
  const quotient = Math.abs(value) / step
  if (quotient >= finestQuotient) return toEffective(value)
  return toMultiple(value, step, Math.floor(quotient + getTolerance(quotient)))
}

export function roundAwayFromZero(value: number, step: number): number {
  const quotient = Math.abs(value) / step
  if (quotient >= finestQuotient) return toEffective(value)
  const whole = Math.floor(quotient)
  const isBeyond = quotient - whole > getTolerance(quotient)
  return toMultiple(value, step, isBeyond ? whole + 1 : whole)
}

/** Halves go away from zero. */
export function roundToDigits(value: number, digits: number): number {
  const step = getStep(digits)
  if (Math.abs(value) / step >= finestQuotient) return toEffective(value)
  return roundTowardZero(value + (Math.sign(value) * step) / 2, step)
}

/** The distance between numbers with so many decimals: 0.01 for 2, and 100 for -2. */
export function getStep(digits: number): number {
  // Never 0, by which nothing can be divided
  return Math.max(10 ** Math.min(-digits, largestExponent), Number.MIN_VALUE)
}

export function getTolerance(quotient: number): number {
  return quotient === 0 ? 0 : 5 * 10 ** (Math.floor(Math.log10(Math.abs(quotient))) - 15)
}

function toMultiple(value: number, step: number, count: number): number {
  return count === 0 ? 0 : toEffective(Math.sign(value) * count * step)
}
