import { longestCellText } from '#common/longest-cell-text.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import { RangeType } from '../../range/range-place.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import type { UserSelection } from '../selection/user-selection.ts'

/** Nobody listens to more. */
const mostRanges = 10

/**
 * What a screen reader says of the selection: where it reaches if that is further than the active cell, then
 * this cell and its text. Merged cells have the address of them all.
 */
export function describeSelection(sheet: Sheet, selection: UserSelection): string | undefined {
  const cell = selection.getHighlightRange()
  if (!cell) return undefined
  const text = sheet.getCellTextDesc(cell.from.row, cell.from.col)?.v ?? ''
  const active = toLabel(cell)
  const areas = selection.getAll().slice(0, mostRanges)
  const selected = areas.flatMap(({ cellRange }) => cellRange?.clone().normalize() ?? [])
  const labels = selected.map(toLabel).join(', ')
  return `${labels === active ? '' : `${labels}. `}${active} ${text.slice(0, longestCellText)}`
}

function toLabel({ from, to, type }: SheetRange): string {
  const label = ({ row, col }: Coord) => {
    if (type === RangeType.row) return coordToLabel({ row })
    return coordToLabel(type === RangeType.col ? { col } : { row, col })
  }
  const isOneCell = type === RangeType.cell && from.row === to.row && from.col === to.col
  return isOneCell ? label(from) : `${label(from)}:${label(to)}`
}
