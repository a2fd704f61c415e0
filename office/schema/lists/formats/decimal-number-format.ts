/*
 * Writes and reads decimal numbers, optionally padded to two digits.
 */
import { NumberFormat } from './number-format.ts'

export class DecimalNumberFormat extends NumberFormat {
  override write(n: number): string {
    return String(n)
  }

  /** What follows the number in the text doesn't count. */
  override read(text: string): number {
    const n = Number.parseInt(text, 10)
    // Not-a-number fails this comparison too, so "x" and "-1" end alike, while "12." gives 12.
    return n >= 0 ? n : Number.NaN
  }
}

export class PaddedDecimalNumberFormat extends DecimalNumberFormat {
  override write(n: number): string {
    return super.write(n).padStart(2, '0')
  }
}
