import { decodeText, detectCharset } from '#common/charsets/charset.ts'
import { getTextDirection } from '#common/text/characters/text-direction.ts'
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { leastCols, leastRows } from '../xlsx/sheets/sheet-size.ts'
import { ColumnFit } from './column-fit.ts'
import { ColumnReader } from './column-reader.ts'
import { doubleEscapedQuotes } from './escaped-quotes.ts'
import { type FieldLook, FieldStyles } from './field-styles.ts'
import { FieldReader, type FieldValue, usualLength } from './field-values.ts'
import { findDelimiter, namedDelimiter } from './find-delimiter.ts'
import { readRows } from './split-fields.ts'
import { makeTextWorkbook, type TextWorkbook } from './text-workbook.ts'

/** The cells of a row, by column. `s` is the number of their style. */
type RowCells = Record<number, { s?: number; v: number | string }>

/** Characters. Converting such a text takes a fifth of a second, so its top is shown first. */
const longText = 1_000_000
/** Characters of that top: more rows than a screen shows at once */
const topLength = 50_000

/** As long as any number without a format, with its sign and point */
const longestNumber = '0'.repeat(usualLength + 2)

/** In a row with texts of several lines, all are read from its top. */
const topLook: FieldLook = { font: {}, alignment: { v: 'top' } }
const wrappedLook: FieldLook = { font: {}, alignment: { v: 'top', w: 'wrap' } }

/** It stands in this file so that only tables as text load what tells character sets by their letters. */
export const textOf = (bytes: Uint8Array): string => decodeText(detectCharset(bytes), bytes)

/** The first lines of a text that takes long, to be shown before the rest. */
export function topLines(text: string): string | undefined {
  const end = text.lastIndexOf('\n', topLength)
  return text.length > longText && end > 0 ? text.slice(0, end) : undefined
}

/** Whether all of it is seen in a narrower cell, if those to the right are empty. */
function runsOver({ value, isForeign }: FieldValue): boolean {
  return (
    typeof value === 'string' &&
    !isForeign &&
    !value.includes('\n') &&
    getTextDirection(value) === 'ltr'
  )
}

/** What the column must have room for. */
function shownText(field: string, { value, format }: FieldValue): string {
  if (typeof value === 'string' || format) return field
  // Calculations leave more digits than a cell shows. "1e-08" is written out.
  return /e/i.test(field) ? longestNumber : field.slice(0, longestNumber.length)
}

/** Turns a text whose lines are rows into a workbook of one sheet. */
export function convertCsv(text: string, locale?: string): TextWorkbook {
  const whole = doubleEscapedQuotes(text.replace(/^\ufeff/, ''))
  const fields = new FieldReader(locale, whole)
  const delimiter = findDelimiter(whole, fields.decimal)
  const content = whole.replace(namedDelimiter, '')
  const reader = new RowReader(new ColumnReader(content, delimiter, fields))
  const cells: Record<number, RowCells> = {}
  let row = 0
  for (const line of readRows(content, delimiter)) {
    cells[row] = reader.read(line)
    if (++row === sheetLimits.rows) break
  }
  const { columns, styles } = reader
  const sheet: SheetSnapshot = {
    rowCount: Math.max(leastRows, row),
    colCount: Math.max(leastCols, columns.colCount),
    colSpans: columns.toJSON(),
    cells,
  }
  return makeTextWorkbook([sheet], styles.book)
}

/** Makes cells of the fields of each row. `columns` and `styles` are complete once all rows are read. */
class RowReader {
  readonly columns = new ColumnFit()
  readonly styles = new FieldStyles()
  readonly #fields: ColumnReader

  constructor(fields: ColumnReader) {
    this.#fields = fields
  }

  read(fields: readonly string[]): RowCells {
    const cells: RowCells = {}
    const count = Math.min(fields.length, sheetLimits.cols)
    const isAlone = count > 0 && fields.every((field, col) => col === 0 || field === '')
    // A text that stands alone in its row runs over the cells beside it, so it isn't wrapped for its length.
    const isHigh = fields.some(field =>
      isAlone ? field.includes('\n') : this.columns.wraps(field),
    )
    for (let col = 0; col < count; col++) {
      const field = fields[col]!
      if (field === '') {
        this.columns.add(col, field)
        continue
      }
      const read = this.#fields.read(field, col)
      if (isAlone && runsOver(read)) this.columns.addAlone(field)
      else this.columns.add(col, shownText(field, read))
      const look = isHigh ? this.#lookInHighRow(field) : undefined
      const s = this.styles.idOf(read, look)
      cells[col] = s === undefined ? { v: read.value } : { s, v: read.value }
    }
    return cells
  }

  #lookInHighRow(field: string): FieldLook {
    return this.columns.wraps(field) ? wrappedLook : topLook
  }
}
