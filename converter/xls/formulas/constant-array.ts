import { quoteFormulaString } from '#sheet/syntax/string-literal.ts'
import type { RecordReader } from '../record-reader.ts'
import { errorText } from './error-texts.ts'
import { longestText } from './token-stack.ts'

/** The kinds of values in a constant array; all others are empty. */
const itemType = { number: 1, text: 2, boolean: 4, error: 16 } as const

/** Writes the values that stand behind the tokens of a formula, as in `{1,2;3,4}`. */
export function readArray(record: RecordReader): string {
  const cols = record.u8() + 1
  const rows = record.u16() + 1
  if (cols * rows > longestText) throw new Error('An array is too large.')
  const readItem = (): string => {
    const type = record.u8()
    if (type === itemType.number) return String(record.f64())
    if (type === itemType.text) return quoteFormulaString(record.text(record.u16()))
    const value = record.u8()
    // unused
    record.skip(7)
    if (type === itemType.boolean) return value ? 'TRUE' : 'FALSE'
    return type === itemType.error ? errorText(value) : '""'
  }
  const lines = Array.from({ length: rows }, () => Array.from({ length: cols }, readItem).join(','))
  return `{${lines.join(';')}}`
}
