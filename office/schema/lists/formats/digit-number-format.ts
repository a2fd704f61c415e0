/*
 * Swaps the digits of a decimal number for others and back, place by place.
 */
import { NumberFormat } from './number-format.ts'

/** Decimal numbers with digits of their own. */
export class DigitNumberFormat extends NumberFormat {
  /** for 0 to 9 */
  readonly digits: readonly string[]
  #digitMap: ReadonlyMap<string, number> | undefined

  constructor(digits: Iterable<string>) {
    super()
    this.digits = [...digits]
  }

  get digitMap(): ReadonlyMap<string, number> {
    // Built at the first reading, as formats that only write don't need it.
    this.#digitMap ??= new Map(this.digits.map((digit, value) => [digit, value]))
    return this.#digitMap
  }

  override write(n: number): string {
    return Array.from(String(n), digit => this.digits[Number(digit)] ?? '').join('')
  }

  override read(text: string): number {
    if (text === '') return Number.NaN
    let n = 0
    // One unknown character makes the result not-a-number for good, since further sums can't undo
    // that.
    for (const digit of text) n = n * 10 + (this.digitMap.get(digit) ?? Number.NaN)
    return n
  }
}
