import { isDefined } from '#common/is-defined.ts'
import { SheetConstants } from '../../shared/constants.ts'
import type { CellsJson, SheetSnapshot } from '../workbook/snapshot.ts'
import { readLineIndex, sheetLimits } from './sheet-limits.ts'

const { DEFAULT_ROW_COUNT, DEFAULT_COL_COUNT } = SheetConstants

const defaults = {
  colCount: DEFAULT_COL_COUNT,
  global: {},
  rows: {},
  cols: {},
  cells: {},
  mergeCells: [],
  fixedRowTop: 0,
  fixedColumnLeft: 0,
  cfs: [],
  filter: null,
  validation: {},
  drawing: [],
  hyperlinks: [],
  notes: [],
} as const satisfies SheetSnapshot

/** A copy in which what is absent or null has its default. */
export function fillSnapshot(snapshot: SheetSnapshot): SheetSnapshot {
  const given = Object.entries(snapshot).filter(([, value]) => isDefined(value))
  const filled: SheetSnapshot = { ...defaults, ...Object.fromEntries(given) }
  filled.rowCount = getRowCount(filled)
  return filled
}

/**
 * Cells below the last row make the sheet longer; columns never do. A stored count of 0 rows stays, unless there are
 * cells below the rows that a new sheet has.
 */
function getRowCount({ rowCount, cells }: SheetSnapshot): number {
  const cellRows = countCellRows(cells ?? {})
  return cellRows > (rowCount || DEFAULT_ROW_COUNT) ? cellRows : (rowCount ?? DEFAULT_ROW_COUNT)
}

function countCellRows(cells: CellsJson): number {
  let count = 1
  for (const key in cells) {
    if (cells[key]) count = Math.max(count, readLineIndex(key, sheetLimits.rows) + 1)
  }
  return count
}
