import { decimalText } from '#common/number-format/decimal-digits.ts'
import { toEffective } from '#common/number-format/effective-number.ts'

/** Longer ones have an exponent. */
const longestNumber = 21

/** Numbers have 15 significant digits and no separators; what is no value gives the empty text. */
export function toText(value: unknown): string {
  if (typeof value === 'string') return value
  if (typeof value === 'boolean') return value ? 'TRUE' : 'FALSE'
  return typeof value === 'number' && Number.isFinite(value) ? writeNumber(toEffective(value)) : ''
}

/** As cells have them: 1e-7 is "0.0000001", and 1e-50 "1E-50". */
function writeNumber(value: number): string {
  const text = String(value)
  if (!text.includes('e')) return text
  const plain = decimalText(value)
  return plain.length > longestNumber ? text.replace(/e([+-])(\d)$/, 'e$10$2').toUpperCase() : plain
}
