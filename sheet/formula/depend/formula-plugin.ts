import { pushTo } from '#common/push-to.ts'
import type { CellFormula } from '../../model/cells/cell-properties.ts'
import { pickSpilledValue } from '../../model/cells/spilled-value.ts'
import { sharedStyleHooks } from '../../model/plugin/line-hooks.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { CellRangeRef } from '../../syntax/references.ts'
import { asComputing, dependenciesOf } from '../computing.ts'
import { CellReaderPlugin } from './cell-reader-plugin.ts'
import { getUnlinkedFormula } from './external-values.ts'
import { FormulaItem } from './formula-item.ts'
import { checkSpill, findSpillItem } from './spilled-results.ts'

declare module '../../model/plugin/sheet-plugins.ts' {
  interface SheetPlugins {
    orliFormula: FormulaPlugin
  }
}

/** Gives every value that a sheet shows, each evaluated when somebody first asks for it. */
export class FormulaPlugin extends CellReaderPlugin {
  override enablePlugin(): void {
    super.enablePlugin()
    this.sheet.formula = this
    for (const name of ['afterShowRows', 'afterHideRows', 'filterHiddenChange'] as const) {
      this.addHook(name, (_, first: number, last: number) => this.afterHiddenChange(first, last))
    }
    this.addHook('afterFormatChange', (_, changes) => this.generateChangeDep(changes, 'reset'))
    for (const name of sharedStyleHooks) {
      this.addHook(name, (_, ...[type, , , { cellChanges }]) => {
        if (type !== 'Format' || cellChanges.length === 0) return
        this.generateChangeDep(cellChanges, 'reset')
      })
    }
  }

  /** Plugins that are destroyed later no longer find it. */
  override destroy(): void {
    const { sheet } = this
    super.destroy()
    sheet.formula = undefined
  }

  scheduleRecalculateItem(item: FormulaItem): void {
    const calculator = asComputing(this.sheet.getWorkbook()).getAsyncCalculator()
    calculator.getFormulaRecalculator().addTask(item)
  }

  exec(item: FormulaItem): void {
    asComputing(this.sheet.getWorkbook()).getFormulaParser().evaluateItem(item)
  }

  /** `isDelayed` tells that the value is none yet and only a later try can give one. */
  afterEvaluation(item: FormulaItem, isDelayed = false): void {
    if (isDelayed) this.scheduleRecalculateItem(item)
    const { row, col } = item
    if (item.selfImplicit) this.addImplicitDep(item, new CellRangeRef({ row, col }, { row, col }))
    if (!Array.isArray(item.value)) {
      this.sheet.notifyCellChanges(row, col)
      return
    }
    const { height, width } = item.getValueSize()
    this.sheet.notifyRangeChanges(new SheetRange(row, col, row + height - 1, col + width - 1))
  }

  updateItem(item: CellFormula): void {
    if (!(item instanceof FormulaItem)) return
    if (item.needUpdate) {
      this.exec(item)
      if (item.needUpdate) return
      // It may have been measured when it read other cells, or when those had other values.
      if (!item.fillsSpillRange()) this.dimensioner.setNeedDimension(item)
      if (item.needDimension) this.dimensioner.addCalculatedItem(item)
    } else if (item.circularRef) {
      asComputing(this.sheet.getWorkbook()).getFormulaParser().context.footprint.joinCircle(item)
    }
    if (item.needCheckSpill) this.checkSpill(item)
  }

  /** Finds out whether anything stands in the way of the list that the formula gives. */
  checkSpill(item: FormulaItem): void {
    checkSpill(item)
  }

  /** The formula whose list fills the cell, if any does */
  getSpillItem(row: number, col: number): FormulaItem | undefined {
    return findSpillItem(this.sheet, row, col)
  }

  getSpillValue(value: unknown, rowOffset: number, colOffset: number): unknown {
    return pickSpilledValue(value, rowOffset, colOffset)
  }

  /** Evaluates the formula first where its value is out of date. */
  getItemValueSafe(item: FormulaItem): unknown {
    this.updateItem(item)
    return item.getValue()
  }

  /** Subtotals leave out hidden rows, so those that read these rows are evaluated anew. */
  afterHiddenChange(firstRow: number, lastRow: number): void {
    const found = dependenciesOf(this.sheet).getRefItemsToRow(firstRow, lastRow)
    const cells = new Map<string, [number, number][]>()
    for (const item of found.deps) {
      if (!(item instanceof FormulaItem) || !item.isSubtotal) continue
      pushTo(cells, item.sheet.sheetId, [item.row, item.col])
    }
    this.resetItemByChanges(cells)
    for (const cond of found.conds) if (cond.isSubtotal) cond.notifyUpdate()
  }

  /** The formulas that read linked workbooks */
  get importRangeItem(): ReadonlySet<FormulaItem> {
    return this.matrix.importing
  }

  /** Evaluates the formulas that read linked workbooks, so that each linked value knows its readers. */
  calculateAllImportItem(): void {
    for (const item of this.importRangeItem) this.updateItem(item)
  }

  /** The formulas as they read when these links are cut: [row, column, text]. */
  getUnlinkChanges(linkIds: readonly string[]): [row: number, col: number, text: string][] {
    const changes: [number, number, string][] = []
    for (const item of this.importRangeItem) {
      const formula = getUnlinkedFormula(item, linkIds)
      if (formula !== item.formula) changes.push([item.row, item.col, `=${formula}`])
    }
    return changes
  }
}
