/** Below it, every whole number has at most 15 digits. */
const largestExact = 1e15

/**
 * The number rounded to 15 significant digits, halves away from zero: what a formula gives and what
 * comparisons see, so that 0.1 + 0.2 is 0.3.
 */
export function toEffective(value: number): number {
  // Rounding goes through a text, which is far slower than this test.
  if (Number.isInteger(value) && Math.abs(value) < largestExact) return value
  return Number(value.toPrecision(15))
}

/**
 * The number without what binary fractions leave behind its digits: 0.1 + 0.2 is 0.3. One that goes on and on keeps all
 * that it has, so that three thirds are 1.
 */
export function dropNoise(value: number): number {
  if (Number.isInteger(value) && Math.abs(value) < largestExact) return value
  const rounded = value.toPrecision(15)
  // A number with so many digits of its own hardly ever ends in two zeros.
  return /00(?:e|$)/.test(rounded) ? Number(rounded) : value
}
