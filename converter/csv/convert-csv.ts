import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { StyleBook } from '../xlsx/styles/style-book.ts'
import { FieldReader, type FieldValue } from './field-values.ts'
import { findDelimiter, splitFields } from './split-fields.ts'

type Cells = Record<number, Record<number, { s?: number; v: number | string }>>

const mostRows = 1_048_576
const mostCols = 16_384
/** px */
const leastWidth = 64
const mostWidth = 400
/** px of a letter of the usual font, and the air at both sides */
const letterWidth = 7
const padding = 12
/** Rows whose texts tell how wide the columns are: the file itself says nothing of it. */
const measuredRows = 200

/** Characters that take a fifth of a second */
const longText = 1_000_000
/** Characters whose rows no screen shows at once */
const topLength = 50_000

/** The first lines of a text that takes long, to be shown before the rest. */
export function topLines(text: string): string | undefined {
  const end = text.lastIndexOf('\n', topLength)
  return text.length > longText && end > 0 ? text.slice(0, end) : undefined
}

/** Turns a text whose lines are rows into a workbook of one sheet. */
export function convertCsv(text: string, locale?: string): object {
  const content = text.replace(/^\ufeff/, '')
  const delimiter = findDelimiter(content)
  const reader = new FieldReader(locale, content)
  const styles = new FieldStyles()
  const cells: Cells = {}
  /** Of the longest text in each column, as far as it is measured. */
  const letters: number[] = []
  let row = 0
  for (const fields of splitFields(content.replace(/^sep=.\r?\n/i, ''), delimiter)) {
    const line: Cells[number] = {}
    const count = Math.min(fields.length, mostCols)
    for (let col = 0; col < count; col++) {
      const field = fields[col]!
      if (row < measuredRows) letters[col] = Math.max(letters[col] ?? 0, field.length)
      if (field === '') continue
      const read = reader.read(field)
      const { value } = read
      const s = styles.idOf(read, field.startsWith('='))
      line[col] = s === undefined ? { v: value } : { s, v: value }
    }
    cells[row] = line
    if (++row === mostRows) break
  }
  const sheet: SheetSnapshot = {
    rowCount: Math.max(100, row),
    colCount: Math.max(26, letters.length),
    colSpans: Array.from(letters, (count = 0, col) => {
      const width = count * letterWidth + padding
      return { start: col + 1, end: col + 1, w: Math.min(mostWidth, Math.max(leastWidth, width)) }
    }),
    cells,
  }
  return {
    index: {
      order: ['sh_1'],
      sheets: { sh_1: { title: 'Sheet1' } },
      maxIndex: 1,
      schemaVersion: 5,
      needsFormulas: false,
    },
    style: styles.json,
    sh_1: sheet,
  }
}

/** The few looks that fields have. */
class FieldStyles {
  readonly #book = new StyleBook()
  readonly #ids = new Map<string, number>()

  get json() {
    return this.#book.json
  }

  /** Undefined for the usual one. */
  idOf({ format, isForeignNumber }: FieldValue, looksLikeFormula: boolean): number | undefined {
    if (!format && !isForeignNumber && !looksLikeFormula) return undefined
    const key = isForeignNumber ? 'right' : `${looksLikeFormula}${format ?? ''}`
    let id = this.#ids.get(key)
    if (id === undefined) {
      id = this.#book.idOf({
        font: {},
        alignment: isForeignNumber ? { h: 'right' } : {},
        numberFormat: format ?? '',
        quotePrefix: looksLikeFormula,
      })
      this.#ids.set(key, id)
    }
    return id
  }
}
