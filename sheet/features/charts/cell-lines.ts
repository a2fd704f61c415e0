import { mostValues } from '#office/drawing/chart/chart-json.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { Coord } from '../../range/coord.ts'
import { RangeType } from '../../range/range-place.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import type { RangeGrid } from './range-grid.ts'

/** The cell that a place of the chart's table shows. */
export interface ChartCell {
  readonly row: number
  readonly col: number
  /** of the sheet */
  readonly id: string
}

/**
 * The cells that one row of a chart's table shows. They stand in one row of the sheet or, where the chart is
 * switched, in one column. The rows of a range share one list `across`, so whole columns cost no object for each
 * cell.
 */
export interface CellLine {
  readonly sheetId: string
  readonly isColumn: boolean
  /** of the row or column */
  readonly index: number
  /** the places in it, in the order of the table */
  readonly across: readonly number[]
}

/** The chart's ranges in groups, each of which gives some rows of the table: its ranges stand side by side in these. */
export function groupRanges(
  grid: RangeGrid | undefined,
  ranges: readonly RangeAddress[],
  isSwitched: boolean,
): RangeAddress[][] {
  if (!grid) return ranges.map(range => [range])
  if (!isSwitched) return grid.blocks.map(row => [...row])
  return grid.blocks[0]!.map((_, col) => grid.blocks.map(row => row[col]!))
}

/** The rows of the table of a chart that shows these ranges */
export function listCellLines(
  grid: RangeGrid | undefined,
  ranges: readonly RangeAddress[],
  isSwitched: boolean,
  workbook: Workbook,
): CellLine[] {
  const width = ranges.reduce((sum, range) => sum + range.getWidth(), 0)
  // The same limit for all ranges, or those that stand side by side would end in different rows.
  const mostRows = Math.max(1, Math.floor(mostValues / width))
  const [along, across] = isSwitched ? (['col', 'row'] as const) : (['row', 'col'] as const)
  return groupRanges(grid, ranges, isSwitched).flatMap(group => {
    const blocks = group.map(range => cutToUsed(range, mostRows, workbook))
    const { from, to, sheetInfo } = blocks[0]!
    const places = blocks.flatMap(block => countUp(block.from[across], block.to[across]))
    return countUp(from[along], to[along]).map(index => ({
      sheetId: sheetInfo!.sheetId,
      isColumn: isSwitched,
      index,
      across: places,
    }))
  })
}

/**
 * Whole rows and columns end where the sheet has no more cells. Of other ranges the empty ones count too: what is
 * still to be filled has its place.
 */
function cutToUsed(
  { sheetInfo, from, to, type }: RangeAddress,
  mostRows: number,
  workbook: Workbook,
): RangeAddress {
  const sheet = workbook.getSheetById(sheetInfo!.sheetId)
  const isToEnd = !sheet || to.row >= sheet.countRows() - 1
  const used = sheet?.getDataModel().getRowLength() ?? 0
  const end = isToEnd ? Math.max(used - 1, from.row) : to.row
  const row = Math.min(to.row, end, from.row + mostRows - 1)
  const isWholeRows = sheet !== undefined && (type & RangeType.row) !== 0
  const lastCol = isWholeRows ? Math.max(countUsedCols(sheet) - 1, from.col) : to.col
  return new RangeAddress(sheetInfo, from, { row, col: Math.min(to.col, lastCol) }, type)
}

function countUsedCols(sheet: Sheet): number {
  const cells = sheet.getDataModel()
  return cells
    .listFilledRows()
    .reduce((most, row) => Math.max(most, cells.getRow(row)?.getColLength() ?? 0), 0)
}

/** Undefined beyond the line's end. */
export function getLineCell({ isColumn, index, across }: CellLine, at: number): Coord | undefined {
  const place = across[at]
  if (place === undefined) return undefined
  return isColumn ? { row: place, col: index } : { row: index, col: place }
}

function countUp(from: number, to: number): number[] {
  return Array.from({ length: Math.max(0, to - from + 1) }, (_, at) => from + at)
}
