/*
 * Adds columns to a table or takes them out, and keeps the stored widths in step with the cells.
 * For either direction, the base class asks `changesOf` for the cells to splice into each row and
 * `changeColumns` for the new `colgroup`, then writes both at once. The two steps are each other's
 * inverse: each builds the other from the table as it was before the change, with the reciprocal
 * ratio. Widths handed to an insertion are unscaled, since the ratio is applied after they are
 * spliced in.
 */
import { isEqual } from 'es-toolkit'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { TableColumn, TableNode } from '#office/model/tables/table-node.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { defaultColumnWidth } from '#office/schema/tables/columns.ts'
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

function columnsIn(table: TableNode): readonly TableColumn[] {
  return table.getAttrValue<readonly TableColumn[]>('colgroup') ?? emptyArray
}

/**
 * Scaled there and back, a width must be exactly what it was. So a width that is all but a whole number of millionths of a
 * px is rounded to that: the difference is an error of the calculation.
 */
function scaleColumn(column: TableColumn, ratio: number): TableColumn {
  // The column itself comes back when there is nothing to scale, so one without a width stays
  // without.
  if (column.width === undefined || ratio === 1) return column
  // With a ratio of 1/3, 100 becomes 33.333333…, which is about 3e-7 away from 33.333333 and so is
  // kept in full. Scaled by 3 again, it lands within 1e-9 of 100 and becomes exactly 100.
  const width = column.width * ratio
  const rounded = Math.round(width * 1e6) / 1e6
  return { width: Math.abs(width - rounded) < 1e-9 ? rounded : width }
}

/** The changed columns of the table, all scaled; nothing when they are what they were. */
function replaceColumns(
  table: TableNode,
  change: (columns: readonly TableColumn[]) => readonly TableColumn[],
  ratio: number,
): readonly TableColumn[] | undefined {
  const before = columnsIn(table)
  const columns = change(before).map(column => scaleColumn(column, ratio))
  // Compared by value, because scaling creates new objects even where the widths come out the
  // same. With `undefined` the table keeps its `colgroup`, and a lone change can skip the
  // rebuilding of the table.
  return isEqual(columns, before) ? undefined : columns
}

export class InsertTableColStep extends InsertTableLinesStep {
  static override readonly replaceDir = 'col'

  /** what the widths of all columns are multiplied by */
  readonly ratio: number
  /** the widths before they are scaled */
  readonly colgroup: readonly (TableColumn | null)[]
  readonly cells: LineCells
  /** Only declared: a field would be there in every step, and stored as JSON with it. */
  declare readonly cut_cells?: readonly CutCell[]

  constructor(
    pos: number,
    index: number,
    ratio: number | null | undefined,
    colgroup: readonly (TableColumn | null)[],
    cells: LineCells,
    cutCells?: readonly CutCell[],
  ) {
    super(pos, index)
    // A ratio of 0 or a missing one counts as 1, so the inverse can divide by it.
    this.ratio = ratio || 1
    // Both lists are padded against the arguments, so they end up equally long. Two widths without
    // cells give two empty cell lists, and thus a `count` of 2; a cell list without a width gets
    // null, which later means the default width.
    this.colgroup = pad(colgroup, cells, null)
    this.cells = pad(cells, colgroup, emptyArray)
    if (cutCells) this.cut_cells = cutCells
  }

  static override fromJSON(schema: Schema, json: StepJson): Step {
    return new InsertTableColStep(
      json.pos as number,
      json.index as number,
      json.ratio as number | null | undefined,
      (json.colgroup ?? emptyArray) as readonly (TableColumn | null)[],
      cellsFromJson(schema, json.cells),
      cutCellsFromJson(json.cut_cells),
    )
  }

  protected override countLines(table: TableNode): number {
    return table.getColCount()
  }

  /**
   * `columns` is ordered by new column, then by row, while the changes are needed by row. For two
   * new columns in a table of three rows, it holds two lists of three cells, and row 1 takes
   * element 1 of both.
   */
  protected override changesOf(table: TableNode): readonly LineChange[] {
    // Without this, each row would get a change that does nothing. The widths are still scaled, as
    // `changeColumns` does not depend on it.
    if (this.count === 0) return emptyArray
    const index = this.indexIn(table)
    const columns = this.cells.map(cells => createCells(table.schema, cells, table.childCount))
    return table.getContent().map(({ childCount }, row) => ({
      row,
      index: Math.min(childCount, index),
      removedCount: 0,
      added: columns.map(cells => cells[row]!),
    }))
  }

  protected override changeColumns(table: TableNode): readonly TableColumn[] | undefined {
    const added = this.colgroup.map(column => column ?? { width: defaultColumnWidth })
    const index = this.indexIn(table)
    // The new columns are spliced in first and scaled with the rest: 50 and 50 with another 50 at
    // a ratio of 0.5 give three columns of 25.
    return replaceColumns(table, columns => columns.toSpliced(index, 0, ...added), this.ratio)
  }

  protected override invertAtPos($pos: ResolvedPos): Step {
    // The table is the one before the insertion, so the index is clamped exactly as it was when
    // the columns went in.
    const index = this.indexIn(tableAt($pos))
    return new RemoveTableColStep($pos.pos, index, 1 / this.ratio, this.count)
  }
}

export class RemoveTableColStep extends ReplaceTableLinesStep {
  static override readonly replaceDir = 'col'
  static override readonly replaceType = 'remove'

  readonly ratio: number
  readonly count: number

  constructor(pos: number, index: number, ratio: number | null | undefined, count: number) {
    super(pos, index)
    this.ratio = ratio || 1
    this.count = count
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    return new RemoveTableColStep(
      json.pos as number,
      json.index as number,
      json.ratio as number | null | undefined,
      json.count as number,
    )
  }

  protected override changesOf(table: TableNode): readonly LineChange[] {
    return table.getContent().flatMap(({ childCount }, row) => {
      // A row may end inside the removed columns or before them. With `index` 2 and `count` 2, a
      // row of three cells loses one, and a row of one cell gives -1 and is left out.
      const removedCount = Math.min(this.count, childCount - this.index)
      return removedCount > 0 ? [{ row, index: this.index, removedCount, added: emptyArray }] : []
    })
  }

  protected override changeColumns(table: TableNode): readonly TableColumn[] | undefined {
    const { index, count, ratio } = this
    return replaceColumns(table, columns => columns.toSpliced(index, count), ratio)
  }

  /** Nothing when there was no such column: then there is nothing to bring back. */
  protected override invertAtPos($pos: ResolvedPos): Step | null {
    const table = tableAt($pos)
    const columns = columnsIn(table).slice(this.index, this.index + this.count)
    const removed = this.changesOf(table).map(({ removedCount }) => removedCount)
    // The `colgroup` and the rows can disagree in length, so the longest of them decides how many
    // columns come back. Where widths are missing, the constructor fills in null.
    const count = Math.max(columns.length, ...removed)
    // A step that was made to remove no columns still gets an inverse, because its ratio may have
    // changed the widths.
    if (count === 0 && this.count > 0) return null
    const cells = Array.from({ length: count }, (_, k) =>
      copyCells(
        table.getContent().flatMap((row, r): [number, Node][] => {
          // Cells are keyed by their row here. A row too short to have had the cell adds no entry.
          const cell = row.maybeChild(this.index + k)
          return cell ? [[r, cell]] : []
        }),
      ),
    )
    // The insertion multiplies these widths by `1 / ratio` along with the others, so they are
    // scaled by `ratio` beforehand. A removed column of 50 at a ratio of 2 is stored as 100, and
    // the inverse halves it to 50.
    return new InsertTableColStep(
      $pos.pos,
      this.index,
      1 / this.ratio,
      columns.map(column => scaleColumn(column, this.ratio)),
      cells,
      this.findCutCells(table),
    )
  }
}

InsertTableColStep.register('insertTableColV2')
RemoveTableColStep.register('removeTableColV2')
