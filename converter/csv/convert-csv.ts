import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { StyleBook } from '../xlsx/styles/style-book.ts'
import { FieldReader } from './field-values.ts'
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
/** Rows whose texts tell how wide the columns are. */
const measuredRows = 200

/** Turns a text whose lines are rows into a workbook of one sheet. */
export function convertCsv(text: string, locale?: string): object {
  const content = text.replace(/^\ufeff/, '')
  const delimiter = findDelimiter(content)
  const rows = splitFields(content.replace(/^sep=.\r?\n/i, ''), delimiter).slice(0, mostRows)
  const reader = new FieldReader(locale)
  const styles = new StyleBook()
  const cells: Cells = {}
  let colCount = 0
  for (const [row, fields] of rows.entries()) {
    const line: Cells[number] = {}
    colCount = Math.max(colCount, Math.min(fields.length, mostCols))
    for (const [col, field] of fields.slice(0, mostCols).entries()) {
      if (field === '') continue
      const { value, format } = reader.read(field)
      const isFormulaLike = field.startsWith('=')
      const s =
        format || isFormulaLike
          ? styles.idOf({
              font: {},
              alignment: {},
              numberFormat: format ?? '',
              quotePrefix: isFormulaLike,
            })
          : undefined
      line[col] = s === undefined ? { v: value } : { s, v: value }
    }
    cells[row] = line
  }
  const sheet: SheetSnapshot = {
    rowCount: Math.max(100, rows.length),
    colCount: Math.max(26, colCount),
    colSpans: measureColumns(rows, colCount),
    cells,
  }
  return {
    index: {
      order: ['sh_1'],
      sheets: { sh_1: { title: 'Sheet1' } },
      maxIndex: 1,
      schemaVersion: 5,
    },
    style: styles.json,
    sh_1: sheet,
  }
}

/** As wide as their first texts ask for: a text file says nothing of it. */
function measureColumns(rows: readonly (readonly string[])[], colCount: number) {
  return Array.from({ length: colCount }, (_, col) => {
    let letters = 0
    for (const fields of rows.slice(0, measuredRows)) {
      letters = Math.max(letters, fields[col]?.length ?? 0)
    }
    const width = letters * letterWidth + padding
    return { start: col + 1, end: col + 1, w: Math.min(mostWidth, Math.max(leastWidth, width)) }
  })
}
