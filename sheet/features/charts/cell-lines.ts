import type { Coord } from '../../range/coord.ts'
import type { RangeAddress } from '../../syntax/range-address.ts'
import type { RangeGrid } from './range-grid.ts'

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

export function listCellLines(
  groups: readonly (readonly RangeAddress[])[],
  isSwitched: boolean,
): CellLine[] {
  const [along, across] = isSwitched ? (['col', 'row'] as const) : (['row', 'col'] as const)
  return groups.flatMap(group => {
    const { from, to, sheetInfo } = group[0]!
    const places = group.flatMap(block => countUp(block.from[across], block.to[across]))
    return countUp(from[along], to[along]).map(index => ({
      sheetId: sheetInfo!.sheetId,
      isColumn: isSwitched,
      index,
      across: places,
    }))
  })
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
