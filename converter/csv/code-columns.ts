import type { FieldReader } from './field-values.ts'
import { readRows } from './split-fields.ts'

/** Codes that look like numbers, days or times in some fields, and in others don't. */
interface CodeKind {
  readonly certain: RegExp
  readonly possible: RegExp
}

const kinds: readonly CodeKind[] = [
  // Postcodes, months, telephones, and what is longer than any number
  { certain: /^(?:0\d+|\d{16,}|(?=.*\D)[+(]?\d[\d ()./-]{6,}\d)$/, possible: /^\d+$/ },
  // Versions
  { certain: /^\d+(?:\.\d+){2,}$/, possible: /^\d+(?:\.\d+)*$/ },
  // Results of matches
  { certain: /^\d+:\d$/, possible: /^\d+:\d+$/ },
  // Numbers of banks
  { certain: /^\d\d-\d\d-\d\d$/, possible: /^\d\d-\d\d-\d\d$/ },
]

/** Characters that tell which columns have codes */
const sampleLength = 20_000

/**
 * The columns of a table that hold codes, each with what is one there: beside "01067", "10115" is no number either.
 */
export function findCodeColumns(
  text: string,
  delimiter: string,
  reader: FieldReader,
): ReadonlyMap<number, RegExp> {
  const found = kinds.map(() => new Set<number>())
  const others = kinds.map(() => new Set<number>())
  const rows = [...readRows(text.slice(0, sampleLength), delimiter)]
  // The last line may be cut: "12:3" is no time.
  if (text.length > sampleLength) rows.pop()
  for (const fields of rows) {
    for (const [col, text] of fields.entries()) {
      const field = text.trim()
      const { value, isForeign } = reader.read(field)
      const isCounted = isForeign || typeof value === 'number'
      for (const [kind, { certain, possible }] of kinds.entries()) {
        if (!isCounted && certain.test(field)) found[kind]!.add(col)
        if (isCounted && !possible.test(field)) others[kind]!.add(col)
      }
    }
  }
  const codes = new Map<number, RegExp>()
  for (const [kind, { possible }] of kinds.entries()) {
    for (const col of found[kind]!) if (!others[kind]!.has(col)) codes.set(col, possible)
  }
  return codes
}
