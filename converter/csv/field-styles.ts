import type { CellFormat } from '../xlsx/styles/cell-format.ts'
import { StyleBook } from '../xlsx/styles/style-book.ts'
import type { FieldValue } from './field-values.ts'

/** What a table says of a cell beside its text. */
export type FieldLook = Pick<CellFormat, 'font' | 'fill' | 'alignment' | 'border'>

const plainLook: FieldLook = { font: {}, alignment: {} }

/** The few looks that the cells of a table have. */
export class FieldStyles {
  readonly book = new StyleBook()
  /** By look, and by what the value adds to it. Equal looks are the same object. */
  readonly #ids = new Map<FieldLook, Map<string, number>>()

  /** The number of the style that a cell with this field has. Undefined for the usual one. */
  idOf(field: FieldValue, look = plainLook): number | undefined {
    const { value, format = '', isForeign = false } = field
    // Marks a text that looks like a formula as text.
    const quotePrefix = typeof value === 'string' && value.startsWith('=')
    if (look === plainLook && !format && !isForeign && !quotePrefix) return undefined
    const key = `${isForeign}${quotePrefix}${format}`
    const known = this.#ids.get(look) ?? new Map<string, number>()
    let id = known.get(key)
    if (id === undefined) {
      const alignment = isForeign ? { h: 'right' as const, ...look.alignment } : look.alignment
      id = this.book.idOf({ ...look, alignment, numberFormat: format, quotePrefix })
      this.#ids.set(look, known.set(key, id))
    }
    return id
  }
}
