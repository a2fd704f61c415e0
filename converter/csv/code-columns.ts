import type { FieldReader } from './field-values.ts'
import { splitFields } from './split-fields.ts'

/** Characters that tell which columns these are */
const sampleLength = 20_000
/** "01067", or longer than any number */
const code = /^(?:0\d+|\d{16,})$/
const digits = /^\d+$/

/** The columns of a table that hold postcodes, months or the like: beside "01067", "10115" is no number either. */
export function findCodeColumns(
  text: string,
  delimiter: string,
  reader: FieldReader,
): ReadonlySet<number> {
  const codes = new Set<number>()
  const amounts = new Set<number>()
  for (const fields of splitFields(text.slice(0, sampleLength), delimiter)) {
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
