import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { type CellPlace, formulaXml } from '../../xlsx/sheet-xml.ts'
import type { RecordReader } from '../record-reader.ts'
import { RecordType, type StoredRecord } from '../records.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { token, writeFormula } from './formula-text.ts'

interface SharedFormula {
  /** "A1:B2" where one formula fills them all together. */
  readonly arrayRef: string | undefined
  /** the number by which cells refer to it, once one of them has its text */
  id?: number
  /** It can't be written, wherever it stands: thousands of cells may share it. */
  isLost?: boolean
  write(place: CellPlace): string
}

/** bytes before the formula itself: the cells that it is for, and what programs note of it */
const arrayHeadSize = 12
const sharedHeadSize = 8

/** the first token of a cell whose formula stands in another record, which it names by its first cell */
const sharedToken = 1

/** Writes the formulas of a sheet as modern files have them, also those that several cells share. */
export class SheetFormulas {
  readonly #globals: WorkbookGlobals
  readonly #budget: ReadingBudget
  /** by the first cell that has it */
  readonly #shared = new Map<string, SharedFormula>()
  #sharedCount = 0
  /** the cell with a formula that `collectShared` met last */
  #lastFormula: CellPlace = { row: 0, col: 0 }

  constructor(globals: WorkbookGlobals, budget: ReadingBudget) {
    this.#globals = globals
    this.#budget = budget
  }

  /** Must be called for all records before `write`, as cells refer to formulas that come behind them. */
  collectShared({ type, open }: StoredRecord): void {
    if (type === RecordType.formula) {
      const record = open()
      this.#lastFormula = { row: record.u16(), col: record.u16() }
      return
    }
    const isArray = type === RecordType.arrayFormula
    if (!isArray && type !== RecordType.sharedFormula) return
    const record = open()
    const [top, bottom, left, right] = [record.u16(), record.u16(), record.u8(), record.u8()]
    const first = { row: top, col: left }
    const shared: SharedFormula = {
      arrayRef: isArray
        ? `${coordToLabel(first)}:${coordToLabel({ row: bottom, col: right })}`
        : undefined,
      write: place => {
        const again = open()
        again.skip(isArray ? arrayHeadSize : sharedHeadSize)
        return writeFormula({ size: again.u16(), record: again }, place, this.#globals)
      },
    }
    // Cells name it by the first of those that share it, or by the one whose record stands before it.
    for (const place of [first, this.#lastFormula]) this.#shared.set(coordToLabel(place), shared)
  }

  /** `f`, or "" where only the stored result can be shown. */
  write(record: RecordReader, place: CellPlace): string {
    const size = record.u16()
    try {
      const tokens = record.clone()
      const first = tokens.u8()
      // The program couldn't store this formula, and left an error in its place.
      if (first === token.error && size === 2) return ''
      if (first !== sharedToken) {
        return formulaXml(writeFormula({ size, record }, place, this.#globals))
      }
      const shared = this.#shared.get(coordToLabel({ row: tokens.u16(), col: tokens.u16() }))
      if (!shared) return ''
      if (shared.arrayRef === undefined) return this.#writeShared(shared, place)
      // An array formula stands in its first cell, the others show what it gives them.
      if (!shared.arrayRef.startsWith(`${coordToLabel(place)}:`)) return ''
      return formulaXml(shared.write(place), ` t="array" ref="${shared.arrayRef}"`)
    } catch (error) {
      if (this.#budget.isSpent) throw error
      return ''
    }
  }

  /** The text stands in the first cell alone. */
  #writeShared(shared: SharedFormula, place: CellPlace): string {
    if (shared.id !== undefined) return `<f t="shared" si="${shared.id}"/>`
    if (shared.isLost) return ''
    // It stays so where writing throws.
    shared.isLost = true
    const text = shared.write(place)
    shared.isLost = false
    shared.id = this.#sharedCount++
    return formulaXml(text, ` t="shared" si="${shared.id}"`)
  }
}
