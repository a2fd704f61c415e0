import { attempt } from '../attempt.ts'
import { type CellPlace, valueXml } from '../xlsx/sheet-xml.ts'
import { type CellTaker, readPlace } from './cell-records.ts'
import { errorText } from './formulas/error-texts.ts'
import type { RecordReader } from './record-reader.ts'

/** Writes the formula of a cell, which the record has from there on. */
type WriteFormula = (record: RecordReader, place: CellPlace) => string

/** Cells with formulas, each with the result that the file stores. */
export class FormulaCells {
  readonly #cells: CellTaker
  readonly #writeFormula: WriteFormula
  /** A cell whose formula gives a text, which stands in a later record. */
  #waiting:
    | { readonly place: CellPlace; readonly style: number; readonly formula: string }
    | undefined

  constructor(cells: CellTaker, writeFormula: WriteFormula) {
    this.#cells = cells
    this.#writeFormula = writeFormula
  }

  read(record: RecordReader): void {
    this.#writeWaiting('')
    const [place, style] = readPlace(record)
    const result = record.bytes(8)
    // when to compute it, and notes of the program for itself
    record.skip(6)
    const formula = this.#writeFormula(record, place)
    const [kind, , content] = result
    if (result[6] !== noNumber || result[7] !== noNumber) {
      const value = new DataView(result.buffer).getFloat64(0, true)
      this.#cells.addCell(place, style, formula + valueXml(value))
    } else if (kind === resultKind.text) this.#waiting = { place, style, formula }
    else if (kind === resultKind.boolean) {
      this.#cells.addCell(place, style, formula + valueXml(content!), 'b')
    } else if (kind === resultKind.error) {
      this.#cells.addCell(place, style, formula + valueXml(errorText(content!)), 'e')
    } else this.#cells.addCell(place, style, formula + valueXml(''), 'str')
  }

  /** The text that the last formula gives. */
  readResult(record: RecordReader): void {
    if (this.#waiting) {
      this.#writeWaiting(attempt('The text of a formula', () => record.text(record.u16())) ?? '')
    }
  }

  /** To be called behind the last cell. */
  finish(): void {
    this.#writeWaiting('')
  }

  /** Where the file lacks the text, the cell still has its look and its formula. */
  #writeWaiting(text: string): void {
    if (!this.#waiting) return
    const { place, style, formula } = this.#waiting
    this.#waiting = undefined
    this.#cells.addCell(place, style, formula + valueXml(text), 'str')
  }
}

/** Both of the last two bytes of a formula's result, where it is no number. Its first byte tells what it is then. */
const noNumber = 0xff
const resultKind = { text: 0, boolean: 1, error: 2 } as const
