import { SHEET_PLUGINS } from '../../../features/sheet-plugins.ts'
import type { LocaleInfo } from '../../../model/locale/locale-data.ts'
import { LocaleHelper } from '../../../model/locale/locale-helper.ts'
import type { FileFormulas } from '../../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../../model/workbook/testing/create-workbook.ts'
import type { Workbook } from '../../../model/workbook/workbook.ts'
import type { Coord } from '../../../range/coord.ts'
import { SheetRange } from '../../../range/sheet-range.ts'
import { labelToCoord } from '../../../syntax/coord-labels.ts'
import { isError } from '../../../syntax/error-values.ts'
import { asComputing } from '../../computing.ts'
import { FormulaItemBase } from '../../depend/formula-item-base.ts'
import { type CellsByLabel, toSnapshotCells } from '../../depend/testing/formula-workbook.ts'
import type { FormulaEngine } from '../../evaluate/formula-engine.ts'
import { allowAnyTime } from '../../evaluate/testing/allow-any-time.ts'

export type TestCells = CellsByLabel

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
  /** Formulas mean what they do in files. */
  readonly fileFormulas?: FileFormulas
}

/**
 * Evaluates formulas on a small sheet, as if they stood in a cell below it: `calculate('A1*2')`. Errors
 * come as their texts.
 */
export function createCalculator(cells: TestCells = {}, options?: TestWorkbookOptions) {
  const workbook = new TestWorkbook(cells, options)
  return (formula: string): unknown => workbook.calculate(formula).value
}

/** A workbook for formulas that stand in none of its cells. The ids of its sheets are their names. */
export class TestWorkbook {
  readonly workbook: Workbook
  readonly engine: FormulaEngine

  constructor(cells: TestCells, options: TestWorkbookOptions = {}) {
    const { rowCount = 100, colCount = 26, locale = ['en_US'] } = options
    const localeHelper = new LocaleHelper(...locale)
    this.workbook = createWorkbook({}, { plugins: SHEET_PLUGINS }).createAlike(localeHelper)
    this.engine = asComputing(this.workbook).getFormulaParser()
    this.workbook.fileFormulas = options.fileFormulas
    if (options.fileFormulas) asComputing(this.workbook).formulas.readAsInFiles()
    for (const [name, formula] of Object.entries(options.names ?? {})) {
      const [own, scope] = name.split('!').reverse()
      this.workbook.getNameManager().set(own!, formula, scope)
    }
    const sheets = Object.entries({ Sheet1: cells, ...options.sheets })
    for (const [position, [title, content]] of sheets.entries()) {
      const snapshot = { rowCount, colCount, cells: toSnapshotCells(content) }
      this.workbook.createSheet({ sheetId: title, snapshot }, position, { title })
    }
    this.#prepareFirst(options)
  }

  /** What a formula in the last cell of a sheet gives, and the number format that it asks for. */
  calculate(formula: string, sheetId = 'Sheet1'): { value: unknown; hint: number | undefined } {
    allowAnyTime(this.engine.context.clock)
    const item = new LastCell()
    const { error, result } = this.engine.exec(formula, { sheetId, item })
    return { value: showErrors(error ?? result), hint: item.nfId }
  }

  #prepareFirst({ formats = {}, hiddenRows = [], filteredRows = [] }: TestWorkbookOptions): void {
    const { controller } = this.workbook.getSheetById('Sheet1')!
    for (const [label, code] of Object.entries(formats)) {
      const { row, col } = labelToCoord(label)
      controller.setFormat([[row!, col!, code]], true)
    }
    for (const row of hiddenRows) controller.hideRows(row, row)
    if (filteredRows.length === 0) return
    // By what stands beside the cells, in the last column.
    for (const row of filteredRows) controller.setDataAtCell([[row, 25, 'out']])
    controller.createFilter(new SheetRange(0, 25, 99, 25), 'filter')
    controller.setFilter('filter', 25, { type: 'value', value: [''] })
  }
}

class LastCell extends FormulaItemBase {
  getPosition(): Coord {
    return { row: 99, col: 25 }
  }
}

function showErrors(value: unknown): unknown {
  if (isError(value)) return value.message
  return Array.isArray(value) ? value.map(showErrors) : value
}
