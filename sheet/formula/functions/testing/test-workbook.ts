import type { LocaleInfo } from '../../../model/locale/locale-data.ts'
import { LocaleHelper } from '../../../model/locale/locale-helper.ts'
import type { Coord } from '../../../model/range/coord.ts'
import { StyleManager } from '../../../model/style/style-manager.ts'
import { NameManager } from '../../../model/workbook/name-manager.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { FormulaEngine } from '../../evaluate/formula-engine.ts'
import { boundingCoords } from '../../evaluate/matrix.ts'
import type { ReadingOptions, VisibleReadingOptions } from '../../evaluate/reading-options.ts'
import type {
  BlockVector,
  EvalItem,
  EvalSheet,
  EvalWorkbook,
  FormulaReader,
  LineVector,
} from '../../evaluate/workbook-access.ts'
import { labelToCoord } from '../../syntax/coord-labels.ts'
import { isError } from '../../syntax/error-values.ts'
import type { CellRangeRef, FormulaRef } from '../../syntax/references.ts'
import { functionTable } from '../function-table.ts'
import { VectorIndexes } from '../vector-indexes.ts'

/** Values by label. A text that begins with "=" is a formula. */
export type TestCells = Readonly<Record<string, number | string | boolean | null>>

export interface TestWorkbookOptions {
  /** Beside the first sheet, "Sheet1". */
  readonly sheets?: Readonly<Record<string, TestCells>>
  /** Formulas of the workbook's defined names. Those of a sheet are written "Sheet1!total". */
  readonly names?: Readonly<Record<string, string>>
  /** Number format codes of the first sheet's cells. */
  readonly formats?: Readonly<Record<string, string>>
  /** Of the first sheet, counted from 0. */
  readonly hiddenRows?: readonly number[]
  readonly filteredRows?: readonly number[]
  readonly rowCount?: number
  readonly colCount?: number
  readonly locale?: readonly [code: string, info?: LocaleInfo]
}

/**
 * Evaluates formulas on a small sheet, as if they stood in a cell below it: `calculate('A1*2')`. Errors
 * come as their texts.
 */
export function createCalculator(cells: TestCells = {}, options?: TestWorkbookOptions) {
  const workbook = new TestWorkbook(cells, options)
  return (formula: string): unknown => workbook.calculate(formula).value
}

/** A workbook of no more than evaluation asks for. */
export class TestWorkbook implements EvalWorkbook {
  readonly engine: FormulaEngine
  readonly options: TestWorkbookOptions
  readonly #styles = new StyleManager()
  readonly #names = new NameManager()
  readonly #locale: LocaleHelper
  readonly #sheets: ReadonlyMap<string, TestSheet>

  constructor(cells: TestCells, options: TestWorkbookOptions = {}) {
    this.options = options
    this.#locale = new LocaleHelper(...(options.locale ?? ['en_US']))
    this.#sheets = new Map(
      Object.entries({ Sheet1: cells, ...options.sheets }).map(([name, sheetCells]) => [
        name,
        new TestSheet(this, name, sheetCells),
      ]),
    )
    for (const [name, formula] of Object.entries(options.names ?? {})) {
      const [own, scope] = name.split('!').reverse()
      this.#names.set(own!, formula, scope)
    }
    this.engine = new FormulaEngine(this, functionTable)
  }

  /** What a formula in the last cell of a sheet gives, and the number format that it asks for. */
  calculate(formula: string, sheetId = 'Sheet1'): { value: unknown; hint: number | undefined } {
    const item = new TestItem({ row: 99, col: 25 })
    const { error, result } = this.engine.exec(formula, { sheetId, item })
    return { value: showErrors(error ?? result), hint: item.nfId }
  }

  getSheetById(id: string): TestSheet | undefined {
    return this.#sheets.get(id)
  }

  getSheetByName(name: string): TestSheet | undefined {
    return this.#sheets.get(name)
  }

  getNameManager(): NameManager {
    return this.#names
  }

  getLocale(): LocaleHelper {
    return this.#locale
  }

  getStyleManager(): StyleManager {
    return this.#styles
  }
}

class TestItem implements EvalItem {
  href: string | undefined
  nfId: number | undefined
  circularRef = false
  isSubtotal = false
  readonly implicitDeps: FormulaRef[] = []
  readonly unknownNames: string[] = []
  dependsOnItself = false
  value: unknown

  constructor(readonly position: Coord) {}

  setNfIdHint(hint: number, isForced = false): void {
    if (isForced || !this.nfId) this.nfId = hint
  }

  resetNfIdHint(): void {
    this.nfId = undefined
  }

  markSubtotal(): void {
    this.isSubtotal = true
  }

  markCircularReference(): void {
    this.circularRef = true
  }

  setUnknownName(sheetName: string): void {
    this.unknownNames.push(sheetName)
  }

  setSelfImplicit(): void {
    this.dependsOnItself = true
  }

  getPosition(): Coord {
    return this.position
  }
}

class TestSheet implements EvalSheet, FormulaReader {
  readonly #workbook: TestWorkbook
  readonly #cells: ReadonlyMap<string, TestCells[string]>
  readonly #items = new Map<string, TestItem>()
  readonly #indexes = new Map<string, VectorIndexes>()

  constructor(
    workbook: TestWorkbook,
    readonly sheetId: string,
    cells: TestCells,
  ) {
    this.#workbook = workbook
    this.#cells = new Map(
      Object.entries(cells).map(([label, value]) => {
        const { row, col } = labelToCoord(label)
        return [`${row},${col}`, value]
      }),
    )
  }

  countRows(): number {
    return this.#workbook.options.rowCount ?? 100
  }

  countCols(): number {
    return this.#workbook.options.colCount ?? 26
  }

  getPlugin(): FormulaReader {
    return this
  }

  getComputedCellStyle(row: number, col: number) {
    const styles = this.#workbook.getStyleManager()
    const style = styles.getDefaultStyle().clone()
    for (const [label, fc] of Object.entries(this.#workbook.options.formats ?? {})) {
      const coord = labelToCoord(label)
      if (coord.row !== row || coord.col !== col) continue
      style.nfId = styles.addNumberFormat(styles.createNumberFormat({ fc }))
    }
    return style
  }

  getNumberFormatHint(row: number, col: number): number | undefined {
    return this.#items.get(`${row},${col}`)?.nfId
  }

  cellValue(row: number, col: number, context: EvalContext, options: ReadingOptions): unknown {
    const key = `${row},${col}`
    const stored = this.#cells.get(key) ?? ''
    let value: unknown = stored
    let hint = this.getComputedCellStyle(row, col).nfId
    if (typeof stored === 'string' && stored.startsWith('=')) {
      const item = this.#getItem(key, { row, col }, stored.slice(1))
      value = item.value
      hint ||= item.nfId ?? 0
    }
    while (Array.isArray(value)) value = value[0]
    if (options.keepNfId) context.item?.setNfIdHint(hint)
    if (value === '' && stored === '') return options.keepNull ? null : ''
    return value ?? (options.keepNull ? null : '')
  }

  rangeValue(from: Coord, to: Coord, context: EvalContext, options: ReadingOptions): unknown[][] {
    return this.visibleRangeValue(from, to, context, options)
  }

  visibleCellValue(
    row: number,
    col: number,
    context: EvalContext,
    options: VisibleReadingOptions,
  ): unknown {
    const [[value] = []] = this.visibleRangeValue({ row, col }, { row, col }, context, options)
    return value ?? (options.keepNull ? null : '')
  }

  visibleRangeValue(
    from: Coord,
    to: Coord,
    context: EvalContext,
    options: VisibleReadingOptions,
  ): unknown[][] {
    const { hiddenRows = [], filteredRows = [] } = this.#workbook.options
    const rows: unknown[][] = []
    for (let row = from.row; row <= Math.min(to.row, this.countRows() - 1); row++) {
      if (options.skipHiddenRow && hiddenRows.includes(row)) continue
      if (options.skipFiltered && filteredRows.includes(row)) continue
      const line: unknown[] = []
      for (let col = from.col; col <= Math.min(to.col, this.countCols() - 1); col++) {
        const value = this.cellValue(row, col, context, options)
        const isSubtotal = this.#items.get(`${row},${col}`)?.isSubtotal
        if (!(options.skipSubtotal && isSubtotal)) line.push(value)
      }
      rows.push(line)
    }
    return rows
  }

  createRowVector(range: CellRangeRef, context: EvalContext, options: ReadingOptions): LineVector {
    const { from, to } = range
    return {
      getLength: () => to.col - from.col + 1,
      getValue: at => this.cellValue(from.row, from.col + at, context, options),
      getStartOffset: () => from.col,
    }
  }

  createColumnVector(
    range: CellRangeRef,
    context: EvalContext,
    options: ReadingOptions,
  ): LineVector {
    const { from, to } = range
    return {
      getLength: () => to.row - from.row + 1,
      getValue: at => this.cellValue(from.row + at, from.col, context, options),
      getStartOffset: () => from.row,
    }
  }

  createRangeVector(
    range: CellRangeRef,
    context: EvalContext,
    options: ReadingOptions,
  ): BlockVector {
    const { from, to } = boundingCoords([range.from, range.to])
    return {
      getWidth: () => to.col - from.col + 1,
      getHeight: () => to.row - from.row + 1,
      getRowOffset: () => from.row,
      getColOffset: () => from.col,
      getCellValue: (row, col) => this.cellValue(row, col, context, options),
      isSparse: () => true,
      forEachHeldCell(visit) {
        for (let row = from.row; row <= to.row; row++) {
          for (let col = from.col; col <= to.col; col++) visit(row, col)
        }
      },
      findHeldRow: row => row,
      indexes: this.#getIndexes(range),
    }
  }

  /** Kept for large ranges, as a workbook does. The cells never change. */
  #getIndexes(range: CellRangeRef): VectorIndexes | undefined {
    const { from, to } = range
    if ((to.row - from.row + 1) * (to.col - from.col + 1) < 1000) return undefined
    const indexes = this.#indexes.get(range.key()) ?? new VectorIndexes()
    this.#indexes.set(range.key(), indexes)
    return indexes
  }

  addImplicitDep(item: EvalItem, range: FormulaRef): void {
    if (item instanceof TestItem) item.implicitDeps.push(range)
  }

  getExternalValue(linkId: string, range: string): unknown {
    return `${linkId} ${range}`
  }

  #getItem(key: string, position: Coord, formula: string): TestItem {
    let item = this.#items.get(key)
    if (!item) {
      item = new TestItem(position)
      this.#items.set(key, item)
      item.value = this.#exec(item, formula)
    } else if (item.value === undefined) {
      // It is being evaluated, and so depends on itself.
      item.value = this.#exec(item, formula)
    }
    return item
  }

  #exec(item: TestItem, formula: string): unknown {
    const { sheetId } = this
    const { error, result } = this.#workbook.engine.exec(formula, { sheetId, item })
    return error ?? result
  }
}

function showErrors(value: unknown): unknown {
  if (isError(value)) return value.message
  return Array.isArray(value) ? value.map(showErrors) : value
}
