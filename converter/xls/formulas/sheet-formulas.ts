import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { formulaXml } from '../../xlsx/sheet-xml.ts'
import type { RecordReader } from '../record-reader.ts'
import { RecordType, type StoredRecord } from '../records.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { type FormulaPlace, token, writeFormula } from './formula-text.ts'

interface SharedFormula {
  /** "A1:B2" where one formula fills them all together. */
  readonly arrayRef: string | undefined
  /** Under which cells share it, from the first one on that has its text. */
  id?: number
  write(place: FormulaPlace): string
}

/** bytes before the formula itself: the cells that it is for, and what programs note of it */
const arrayHeadSize = 12
const sharedHeadSize = 8

/** Says that the formula stands elsewhere. */
const sharedToken = 1

/** Writes the formulas of a sheet as modern files have them, also those that several cells share. */
export class SheetFormulas {
  readonly #globals: WorkbookGlobals
  readonly #budget: ReadingBudget
  /** by the first cell that has it */
  readonly #shared = new Map<string, SharedFormula>()
  #sharedCount = 0
  #lastFormula: FormulaPlace = { row: 0, col: 0 }

  constructor(globals: WorkbookGlobals, budget: ReadingBudget) {
    this.#globals = globals
    this.#budget = budget
  }

  /** Cells refer to them before they come. */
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
    for (const place of [first, this.#lastFormula]) this.#shared.set(coordToLabel(place), shared)
  }

  /** Without a formula, the stored result stands alone. */
  write(record: RecordReader, place: FormulaPlace): string {
    const size = record.u16()
    try {
      const tokens = record.clone()
      const first = tokens.u8()
      // What the program couldn't write; its result says more.
      if (first === token.error && size === 2) return ''
      const isShared = first === sharedToken
      const key = isShared ? coordToLabel({ row: tokens.u16(), col: tokens.u16() }) : ''
      const shared = this.#shared.get(key)
      if (!shared)
        return isShared ? '' : formulaXml(writeFormula({ size, record }, place, this.#globals))
      if (shared.arrayRef === undefined) return this.#writeShared(shared, place)
      // An array formula stands in its first cell, the others show what it gives them.
      if (!shared.arrayRef.startsWith(`${coordToLabel(place)}:`)) return ''
      return formulaXml(shared.write(place), ` t="array" ref="${shared.arrayRef}"`)
    } catch (error) {
      if (this.#budget.isSpent) throw error
      return ''
    }
  }

  /** Its text stands once, and is read once. */
  #writeShared(shared: SharedFormula, place: FormulaPlace): string {
    if (shared.id !== undefined) return `<f t="shared" si="${shared.id}"/>`
    const text = shared.write(place)
    shared.id = this.#sharedCount++
    return formulaXml(text, ` t="shared" si="${shared.id}"`)
  }
}
