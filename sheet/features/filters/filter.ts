import type {
  FilterCondition,
  FilterConditions,
  FilterJson,
  FilterMove,
  FilterRemoval,
  FilterUndo,
  FilterView,
} from '../../model/plugin/filter-records.ts'
import type { Axis, Corners } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import { FilterArea } from './filter-area.ts'
import {
  describeWhole,
  followMovedCells,
  followRemovedCells,
  getMoveAxis,
  restoreFormer,
  restoreOverrun,
} from './follow-cells.ts'
import {
  describeRemovedCols,
  describeRemovedRows,
  followInsertion,
  followMove,
  followRemoval,
  restoreCols,
  restoreRows,
  undoMove,
} from './follow-lines.ts'

/**
 * A filter that people name, turn on and off, and give conditions. It follows the rows, columns and cells of
 * its sheet, and can undo what that did to it. Which rows are hidden is the plugin's concern.
 */
export class Filter extends FilterArea {
  enabled: boolean
  name: string
  /** Of a view that one person alone has. */
  readonly isPrivate: boolean | undefined

  constructor(
    id: string,
    range: SheetRange | null = null,
    conditions: FilterConditions = [],
    enabled = false,
    name = '',
    isPrivate?: boolean,
  ) {
    super(id, range, conditions)
    this.enabled = enabled
    this.name = name
    this.isPrivate = isPrivate
  }

  toJSON(): FilterJson {
    const { id, range, enabled, conditions, name, isPrivate } = this
    return {
      id,
      range: range?.toArray() ?? null,
      enabled,
      filters: Array.from(conditions, condition => condition ?? null),
      name,
      ...(isPrivate !== undefined && { isPrivate }),
    }
  }

  getDataView(): FilterView {
    if (!this.isFilterEnabled()) return {}
    return {
      range: RangeAddress.toLabel(this.requireRange()),
      conditions: this.conditions.map(Boolean),
    }
  }

  // Apps ask by these methods. The engine reads the fields behind them, too.

  getId(): string {
    return this.id
  }

  getName(): string {
    return this.name
  }

  setName(name: string): void {
    this.name = name
  }

  setEnabled(isEnabled: boolean): void {
    this.enabled = isEnabled
  }

  isFilterEnabled(): boolean {
    return this.enabled && this.range !== null
  }

  isFilterPrivate(): boolean {
    return Boolean(this.isPrivate)
  }

  hasRange(): boolean {
    return this.range !== null
  }

  getRange(): SheetRange | null {
    return this.range
  }

  cloneRange(): SheetRange | null {
    return this.range?.clone() ?? null
  }

  getCondition(col: number): FilterCondition | null | undefined {
    return this.isFilterEnabled() ? this.conditions[col - this.requireRange().from.col] : null
  }

  getAllConditions(): FilterConditions {
    return this.isFilterEnabled() ? [...this.conditions] : []
  }

  hasCondition(col: number): boolean {
    return Boolean(this.getCondition(col))
  }

  /** False for a column outside the filter. A silent change leaves the results of the filter to the caller. */
  setCondition(col: number, condition: FilterCondition | null, isSilent = false): boolean {
    return this.isFilterEnabled() && this.storeCondition(col, condition, isSilent)
  }

  isFirstRow(row: number, col: number): boolean {
    return this.isFilterEnabled() && row === this.range?.from.row && this.includesColumn(col)
  }

  /** Whether a move leaves the header where it is. */
  checkMoveEnable(start: number, amount1: number, amount2: number, isBackward: boolean): boolean {
    if (!this.isFilterEnabled()) return true
    const header = this.requireRange().from.row
    const first = isBackward ? start + amount1 : start
    const amount = isBackward ? amount2 : amount1
    return header < first || first + amount <= header
  }

  afterCreateRow(index: number, count: number): void {
    followInsertion(this, 'row', index, count)
  }

  afterCreateCol(index: number, count: number): void {
    followInsertion(this, 'col', index, count)
  }

  afterRemoveRow(index: number, count: number): void {
    followRemoval(this, 'row', index, count)
  }

  afterRemoveCol(index: number, count: number): void {
    followRemoval(this, 'col', index, count)
  }

  /** What a removal that is about to come will take. */
  collectRemovedRowInfo(index: number, count: number): FilterRemoval | null {
    return describeRemovedRows(this, index, count)
  }

  collectRemovedColInfo(index: number, count: number): FilterRemoval | null {
    return describeRemovedCols(this, index, count)
  }

  /** Takes back rows that were removed and now exist again at the index. */
  repairRow(removal: FilterRemoval, index: number): void {
    restoreRows(this, removal, index)
  }

  repairCol(removal: FilterRemoval, index: number): void {
    restoreCols(this, removal, index)
  }

  /** Follows a move of rows or columns, or undoes one with the record that it gave. */
  beforeMove(
    axis: Axis,
    sections: MoveSections,
    earlier?: FilterUndo | null,
  ): FilterMove | undefined {
    if (!this.isFilterEnabled()) return undefined
    if (!earlier) return followMove(this, axis, sections)
    this.#undo(axis, earlier)
    return undefined
  }

  /** Follows cells that were moved. With the record of an earlier move it undoes that one. */
  notifyMoveRange(
    source: Readonly<Corners>,
    target: Readonly<Corners>,
    keepMovingPart: boolean,
    earlier?: FilterUndo | null,
  ): FilterUndo | null {
    if (earlier && 'range' in earlier) {
      // The filter may have gone under the cells, and comes back now.
      restoreOverrun(this, earlier)
      return describeWhole(this)
    }
    if (!this.isFilterEnabled()) return null
    if (!earlier) return followMovedCells(this, source, target, keepMovingPart)
    this.#undo(getMoveAxis(source, target) ?? 'col', earlier)
    return null
  }

  /** Follows cells that were removed. With the record of an earlier removal it undoes that one. */
  notifyRemoveRange(
    removed: Readonly<Corners>,
    earlier?: FilterRemoval | null,
  ): FilterRemoval | null {
    if (!earlier) return this.isFilterEnabled() ? followRemovedCells(this, removed) : null
    // The filter may have gone with its cells, and comes back now.
    if (earlier.dim === 'row') restoreRows(this, earlier, removed.from.row)
    else restoreCols(this, earlier, removed.from.col)
    return null
  }

  #undo(axis: Axis, earlier: FilterUndo): void {
    if ('former' in earlier) restoreFormer(this, earlier)
    else if ('range' in earlier) restoreOverrun(this, earlier)
    else undoMove(this, axis, earlier)
  }
}
