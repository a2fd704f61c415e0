import { NumberFormat } from './number-format.ts'

const letters = { I: 1, V: 5, X: 10, L: 50, C: 100, D: 500, M: 1000 }
const pairs = { IV: 4, IX: 9, XL: 40, XC: 90, CD: 400, CM: 900 }

export const romanNumeralTables = {
  /** of letters and of pairs whose first letter is subtracted, in either case but not mixed */
  values: new Map(
    Object.entries({ ...letters, ...pairs }).flatMap(([numeral, value]) => [
      [numeral, value],
      [numeral.toLowerCase(), value],
    ]),
  ) as ReadonlyMap<string, number>,
  /** letters that stand alone */
  single: 'VLDvld',
  /** what each digit is written as: units, tens, hundreds */
  digits: [
    digitPatterns('I', 'V', 'X'),
    digitPatterns('X', 'L', 'C'),
    digitPatterns('C', 'D', 'M'),
  ],
} as const

function digitPatterns(one: string, five: string, ten: string): readonly string[] {
  const upToThree = ['', one, one + one, one + one + one]
  return [...upToThree, one + five, ...upToThree.map(ones => five + ones), one + ten]
}

/** The largest numeral that is read has nine thousands; writing has no limit. */
const readLimit = 10_000

export class RomanNumberFormat extends NumberFormat {
  override write(n: number): string {
    let text = ''
    let rest = n
    for (const patterns of romanNumeralTables.digits) {
      text = patterns[rest % 10] + text
      rest = Math.floor(rest / 10)
    }
    return 'M'.repeat(rest) + text
  }

  /** Reads groups, each a letter, a run of one letter or a pair, that become smaller and smaller. */
  override read(text: string): number {
    let total = 0
    let bound = readLimit
    for (let i = 0; i < text.length; ) {
      const group = groupAt(text, i)
      if (!group || group.value >= bound) return Number.NaN
      total += group.value
      bound = group.value
      i += group.length
    }
    return total
  }
}

export class LowerRomanNumberFormat extends RomanNumberFormat {
  override write(n: number): string {
    return super.write(n).toLowerCase()
  }
}

interface NumeralGroup {
  readonly value: number
  /** in characters */
  readonly length: number
}

function groupAt(text: string, start: number): NumeralGroup | undefined {
  const { values, single } = romanNumeralTables
  const letter = text.charAt(start)
  const value = values.get(letter)
  if (value === undefined) return undefined

  let length = 1
  while (text.charAt(start + length) === letter) length++
  if (length > 1) {
    const isRefused = single.includes(letter) || (length > 3 && letter.toUpperCase() !== 'M')
    return isRefused ? undefined : { value: value * length, length }
  }

  const next = values.get(text.charAt(start + 1)) ?? 0
  if (next <= value) return { value, length: 1 }
  const pair = values.get(text.slice(start, start + 2))
  return pair === undefined ? undefined : { value: pair, length: 2 }
}
