/** A rest smaller than this counts as nothing: floats can't hold most fractions exactly. */
const tolerance = 5e-10

/** Larger denominators mean nothing for a float, and no spreadsheet program shows them. */
const mostDenominatorDigits = 7

// Whole part and what follows it, numerator, slash, denominator or all of its placeholders, literals.
const fractionForm = /^(?:([#0?,]*)([^#0?,./]+))?([#0?]+)( *\/ *)([#0?]+(?![#0?])|[1-9]\d*)(\D*)$/

type Approximation = readonly [numerator: number, denominator: number]

interface FractionPattern {
  /** Writes the whole part; without it, the numerator holds all. */
  readonly writeWhole: ((value: number) => string) | null
  readonly gap: string
  readonly numerator: string
  readonly slash: string
  readonly denominator: string
  readonly rest: string
}

/** Gives nothing where the pattern is no fraction. Its writer takes numbers that aren't negative. */
export function compileFraction(
  pattern: string,
  compileWhole: (pattern: string) => (value: number) => string,
): ((value: number) => string) | null {
  const match = fractionForm.exec(pattern)
  if (!match) return null
  const [, whole, gap = '', numerator = '', slash = '', denominator = '', rest = ''] = match
  const writeWhole = whole ? compileWhole(whole) : null
  const parts = { writeWhole, gap, numerator, slash, denominator, rest }
  return value => writeFraction(parts, value)
}

function writeFraction(pattern: FractionPattern, value: number): string {
  const { writeWhole, gap, slash, rest } = pattern
  const [whole, numerator, denominator] = splitValue(pattern, value)
  const fraction =
    padStart(String(numerator), pattern.numerator) +
    slash +
    padEnd(String(denominator), pattern.denominator)
  if (!writeWhole) return gap + fraction + rest
  if (numerator !== 0) return writeWhole(whole) + gap + fraction + rest
  // A whole number stands where it would stand with a fraction.
  return (writeWhole(whole) || '0') + ' '.repeat(gap.length + fraction.length) + rest
}

function splitValue(pattern: FractionPattern, value: number): readonly [number, number, number] {
  const mixed = pattern.writeWhole !== null
  if (/^[#0?]/.test(pattern.denominator)) {
    const digits = Math.min(pattern.denominator.length, mostDenominatorDigits)
    return approximateFraction(value, 10 ** digits - 1, mixed)
  }
  const denominator = Number(pattern.denominator)
  const parts = Math.round(value * denominator)
  if (!mixed) return [0, parts, denominator]
  return [Math.floor(parts / denominator), parts % denominator, denominator]
}

/**
 * The whole part, numerator and denominator closest to the value by continued fractions. When not
 * mixed, the whole part is 0 and stands in the numerator.
 */
function approximateFraction(
  value: number,
  largestDenominator: number,
  mixed: boolean,
): [whole: number, numerator: number, denominator: number] {
  // The approximations so far as [numerator, denominator], the latest last.
  let beforeLast: Approximation = [0, 1]
  let last: Approximation = [1, 0]
  let current: Approximation = [0, 0]
  let rest = value
  while (last[1] < largestDenominator) {
    const whole = Math.floor(rest)
    current = [whole * last[0] + beforeLast[0], whole * last[1] + beforeLast[1]]
    if (rest - whole < tolerance) break
    rest = 1 / (rest - whole)
    beforeLast = last
    last = current
  }
  const [numerator, denominator] =
    [current, last, beforeLast].find(([, denominator]) => denominator <= largestDenominator) ??
    beforeLast
  if (!mixed) return [0, numerator, denominator]
  if (denominator === 0) {
    const state = [current[0], last[0], beforeLast[0], current[1], last[1], beforeLast[1]]
    throw new Error(`Unexpected state: ${state.join(' ')}`)
  }
  const whole = Math.floor(numerator / denominator)
  return [whole, numerator - whole * denominator, denominator]
}

function padStart(digits: string, placeholders: string): string {
  if (placeholders.startsWith('#')) return digits
  return digits.padStart(placeholders.length, placeholders.startsWith('0') ? '0' : ' ')
}

/** Blanks stand behind a denominator, so that the slashes of a column are in line; zeros stand before any number. */
function padEnd(digits: string, placeholders: string): string {
  if (placeholders.startsWith('0')) return digits.padStart(placeholders.length, '0')
  return placeholders.startsWith('?') ? digits.padEnd(placeholders.length) : digits
}
