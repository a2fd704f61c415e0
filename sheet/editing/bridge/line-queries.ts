import type { MergeCellPlugin } from '../../features/layout/merged-cells.ts'
import type { ColAttributes, RowAttributes } from '../../model/cells/line-attributes.ts'
import type {
  FillData,
  FillDirection,
  MergedFormatChanges,
} from '../../model/plugin/editing-plugins.ts'
import { Message } from '../../model/workbook/message.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { findFilters } from './feature-queries.ts'

/* How the rows and columns of a sheet lie, and which cells are merged over them */

/** What stored attributes leave out where it is the default */
interface LineState {
  readonly hidden: boolean
  readonly outlineLevel: number
  readonly collapse: boolean
}

export type RowInfo = Readonly<RowAttributes> & LineState
export type ColInfo = Readonly<ColAttributes> & LineState & { readonly w: number }
/** A row or a column: it may have a height `h` or a width `w`, never both. */
export type LineInfo = RowInfo & Readonly<ColAttributes>

const noState: LineState = { hidden: false, outlineLevel: 0, collapse: false }

const findMerges = (workbook: Workbook, id: string) =>
  workbook.getSheetById(id)?.getPlugin('orliMergeCell') as MergeCellPlugin | undefined

export function getRowInfo(workbook: Workbook, id: string): readonly RowInfo[] {
  const sheet = workbook.getSheetById(id)
  const data = sheet?.getDataModel()
  return Array.from({ length: sheet?.countRows() ?? 0 }, (_, row) => {
    const info = data?.getRowInfo(row)
    return info ? { ...noState, ...info } : noState
  })
}

export function getColInfo(workbook: Workbook, id: string): readonly ColInfo[] {
  const sheet = workbook.getSheetById(id)
  const data = sheet?.getDataModel()
  return Array.from({ length: sheet?.countCols() ?? 0 }, (_, col) => {
    const info = data?.getColInfo(col)
    return { ...noState, ...info, w: info?.w || sheet!.getDefaultColWidth() }
  })
}

/** For each row whether a filter hides it */
export function getFilteredRows(
  workbook: Workbook,
  id: string,
  from: number,
  to: number,
): readonly boolean[] {
  const sheet = workbook.getSheetById(id)
  if (!sheet) return []
  return Array.from({ length: to - from + 1 }, (_, at) => sheet.isFilteredRow(from + at))
}

export function getFrozenRowColumn(workbook: Workbook, id: string): Coord {
  const panes = workbook.getSheetById(id)?.getPlugin('orliFreezeBar')
  return { row: panes?.fixedRowsTop ?? 0, col: panes?.fixedColumnsLeft ?? 0 }
}

/**
 * Why two neighbouring blocks can't change places; undefined if they can. The first has `amount1` lines from `start` on, the
 * second the `amount2` lines behind it. `isBackward` tells that the second was moved, before the first.
 */
export function checkMoveEnable(
  workbook: Workbook,
  id: string,
  axis: Axis,
  start: number,
  amount1: number,
  amount2: number,
  isBackward: boolean,
): Message | undefined {
  const filter = findFilters(workbook, id)
  if (axis === 'row' && filter?.checkMoveEnable(start, amount1, amount2, isBackward) === false) {
    return Message.MOVE_FIRST_FILTER
  }
  const isWhole = findMerges(workbook, id)?.checkMoveEnable(axis, start, amount1, amount2) ?? true
  return isWhole ? undefined : Message.MOVE_MERGE_CELL
}

/**
 * Why these ranges can't be merged: one would stand on both sides of the edge of frozen panes. Null where none does, as apps
 * expect it.
 */
export function checkMergeRangesError(
  workbook: Workbook,
  id: string,
  ranges: readonly SheetRange[],
): Message | null {
  const frozen = getFrozenRowColumn(workbook, id)
  const isCut = ranges.some(range => {
    const [top, left, bottom, right] = range.toArray()
    const cutsRows = top < frozen.row && frozen.row <= bottom
    return cutsRows || (left < frozen.col && frozen.col <= right)
  })
  return isCut ? Message.MERGE_FREEZED : null
}

export const checkMergeRangeError = (workbook: Workbook, id: string, range: SheetRange) =>
  checkMergeRangesError(workbook, id, [range])

export function checkIncompleteMergedCells(
  workbook: Workbook,
  id: string,
  range: SheetRange,
): boolean {
  return findMerges(workbook, id)?.containsIncompleteMergedCells(range) ?? false
}

export function getMergedRange(
  workbook: Workbook,
  id: string,
  row: number,
  col: number,
): SheetRange | undefined {
  return findMerges(workbook, id)?.getMergedRange(row, col)
}

export function getMergedOverlap(
  workbook: Workbook,
  id: string,
  ranges: readonly SheetRange[],
): SheetRange[] {
  return ranges.flatMap(range => findMerges(workbook, id)?.getOverlap(range) ?? [])
}

export function getMergedRangesArray(workbook: Workbook, id: string): readonly RangeJson[] {
  return findMerges(workbook, id)?.serialize() ?? []
}

export function getMergedCellFormatChanges(
  workbook: Workbook,
  id: string,
  range: SheetRange,
  data: FillData,
  fillDirection?: FillDirection,
): MergedFormatChanges {
  return workbook.getSheetById(id)?.getMergedCellFormatChanges(range, data, fillDirection) ?? {}
}
