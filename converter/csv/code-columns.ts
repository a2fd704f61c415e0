import type { FieldReader } from './field-values.ts'
import { readRows } from './split-fields.ts'

/** Characters that tell which columns these are */
const sampleLength = 20_000
/** "01067", "+1 555 010 9999", or longer than any number */
const code = /^(?:0\d+|\d{16,}|(?=.*\D)[+(]?\d[\d ()./-]{6,}\d)$/
const digits = /^\d+$/

/**
 * The columns of a table that hold postcodes, telephones, months or the like: beside "01067", "10115" is no number
 * either.
 */
export function findCodeColumns(
  text: string,
  delimiter: string,
  reader: FieldReader,
): ReadonlySet<number> {
  const codes = new Set<number>()
  const amounts = new Set<number>()
  for (const fields of readRows(text.slice(0, sampleLength), delimiter)) {
    for (const [col, field] of fields.entries()) {
      if (code.test(field)) codes.add(col)
      if (digits.test(field) || amounts.has(col)) continue
      const { value, isForeign } = reader.read(field)
      if (isForeign || typeof value === 'number') amounts.add(col)
    }
  }
  for (const col of amounts) codes.delete(col)
  return codes
}

export const isCode = (field: string) => digits.test(field)
