/*
 * Adds rows to a table or takes them out, with their attributes and cells. Both steps describe
 * their work as a single change of the table's own children, while the base class adjusts merged
 * cells that reach into the changed rows from above. They are each other's inverse, and a removal
 * stores copies of its rows and the merged cells it cut off in the insertion that undoes it.
 * Column widths are not touched.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { TableNode } from '#office/model/tables/table-node.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import type { Step, StepJson } from '../steps/step.ts'
import { InsertTableLinesStep } from './insert-lines-step.ts'
import {
  type CutCell,
  cellsFromJson,
  copyCells,
  createCells,
  cutCellsFromJson,
  type LineCells,
  pad,
} from './line-cells.ts'
import type { LineChange } from './line-changes.ts'
import { ReplaceTableLinesStep } from './replace-lines-step.ts'
import { tableAt } from './table-step.ts'

export class InsertTableRowStep extends InsertTableLinesStep {
  static override readonly replaceDir = 'row'

  /**
   * Null stands for a row that was given no attributes.
   */
  readonly row_attrs: readonly (AttrValues | null)[]
  readonly cells: LineCells
  /** Only declared: a field would be there in every step, and stored as JSON with it. */
  declare readonly cut_cells?: readonly CutCell[]

  constructor(
    pos: number,
    index: number,
    rowAttrs: readonly (AttrValues | null)[],
    cells: LineCells,
    cutCells?: readonly CutCell[],
  ) {
    super(pos, index)
    // Each list is padded to the length of the other as it was passed in. The number of rows is
    // that of `cells`, so attributes given without cells still make a row, with empty cells.
    this.row_attrs = pad(rowAttrs, cells, null)
    this.cells = pad(cells, rowAttrs, emptyArray)
    // Set only when given, so the property stays absent otherwise.
    if (cutCells) this.cut_cells = cutCells
  }

  static override fromJSON(schema: Schema, json: StepJson): Step {
    return new InsertTableRowStep(
      json.pos as number,
      json.index as number,
      (json.row_attrs ?? emptyArray) as readonly (AttrValues | null)[],
      cellsFromJson(schema, json.cells),
      cutCellsFromJson(json.cut_cells),
    )
  }

  protected override countLines(table: TableNode): number {
    return table.childCount
  }

  /**
   * Each new row gets as many cells as the table has columns. In a table of three columns, a cell
   * given with index 1 comes out between two empty ones, and one with index 3 or more is left out.
   */
  protected override changesOf(table: TableNode): readonly LineChange[] {
    if (this.count === 0) return emptyArray
    const { schema } = table
    const added = this.cells.map((cells, i) =>
      schema
        .nodeType('table_row')
        .create(this.row_attrs[i], createCells(schema, cells, table.getColCount())),
    )
    return [{ index: this.indexIn(table), removedCount: 0, added }]
  }

  protected override invertAtPos($pos: ResolvedPos): Step {
    // Uses the clamped index: a step for row 5 in a table of three rows inserts at 3, so that is
    // where the removal must start.
    return new RemoveTableRowStep($pos.pos, this.indexIn(tableAt($pos)), this.count)
  }
}

export class RemoveTableRowStep extends ReplaceTableLinesStep {
  static override readonly replaceDir = 'row'
  static override readonly replaceType = 'remove'

  readonly count: number

  constructor(pos: number, index: number, count: number) {
    super(pos, index)
    this.count = count
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    return new RemoveTableRowStep(json.pos as number, json.index as number, json.count as number)
  }

  /**
   * May be fewer rows than `count`, or none. With `index` 2 and `count` 5, a table of three rows
   * gives one.
   */
  #removedFrom(table: TableNode): readonly Node[] {
    return table.getContent().slice(this.index, this.index + this.count)
  }

  protected override changesOf(table: TableNode): readonly LineChange[] {
    const removedCount = this.#removedFrom(table).length
    return removedCount > 0 ? [{ index: this.index, removedCount, added: emptyArray }] : emptyArray
  }

  /** Nothing when there was no such row: then there is nothing to bring back. */
  protected override invertAtPos($pos: ResolvedPos): Step | null {
    const table = tableAt($pos)
    const rows = this.#removedFrom(table)
    // A step with a `count` of 0 is inverted all the same, to an insertion of no rows.
    if (rows.length === 0 && this.count > 0) return null
    // Cells are keyed by column. A cell in row 0 with a `rowspan` of 2 shrinks to 1 when row 1 is
    // removed, and then looks like one that was never merged. `findCutCells` records it with
    // `covered` 0 + 2 - 1 = 1, from which the insertion makes the span 2 again.
    return new InsertTableRowStep(
      $pos.pos,
      this.index,
      rows.map(({ type, attrs }) => type.settableAttrValues(attrs) ?? null),
      rows.map(row => copyCells(row.getContent().entries())),
      this.findCutCells(table),
    )
  }
}

InsertTableRowStep.register('insertTableRowV2')
RemoveTableRowStep.register('removeTableRowV2')
