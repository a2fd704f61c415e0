import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { TableNode } from '#office/model/tables/table-node.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import type { StepJson } from '../steps/step.ts'
import { type CutCell, cellsToJson, type LineCells } from './line-cells.ts'
import { ReplaceTableLinesStep } from './replace-lines-step.ts'

/** Inserts rows or columns with the cells that are given for them. */
export abstract class InsertTableLinesStep extends ReplaceTableLinesStep {
  static override readonly replaceType = 'insert'

  // Set by the classes: in the JSON these stand behind fields that each class has for itself.
  abstract readonly cells: LineCells
  /** absent when there are none, as in steps from before they were stored: so the classes only `declare` the field */
  abstract readonly cut_cells?: readonly CutCell[]

  override toJSON(options?: JsonConversionOptions): StepJson {
    return { ...super.toJSON(options), cells: cellsToJson(this.cells, options) }
  }

  get count(): number {
    return this.cells.length
  }

  protected override getCutCells(): readonly CutCell[] {
    return this.cut_cells ?? emptyArray
  }

  protected abstract countLines(table: TableNode): number

  /** In a table that has become smaller, the new rows or columns come at its end. */
  override indexIn(table: TableNode): number {
    return Math.min(this.countLines(table), this.index)
  }
}
