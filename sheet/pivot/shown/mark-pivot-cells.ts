import type { PivotCellMeta } from '../../cell/pivot-cell-meta.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { PivotCellDescriber } from './describe-pivot-cells.ts'
import type { ShownPivotTable } from './shown-pivot-table.ts'

export interface ShownTable {
  readonly table: ShownPivotTable
  /** Made when the table first comes into view; null for one that makes no sense. */
  describer: PivotCellDescriber | null | undefined
}

/**
 * Notes in the cells of `ranges`, those in view, what they are in the table. A part of the table with up to `markedAtOnce`
 * cells is marked whole as soon as one of them is in view; a larger one may fill the sheet.
 */
export function markPivotCells(
  sheet: Sheet,
  shown: ShownTable,
  ranges: readonly SheetRange[],
  markedAtOnce: number,
): void {
  if (shown.describer === null) return
  const { table } = shown
  const tableId = table.json.id
  const whole = new SheetRange(0, 0, sheet.countRows() - 1, sheet.countCols() - 1)
  const markPart = (
    part: SheetRange,
    describe: (describer: PivotCellDescriber, row: number, col: number) => PivotCellMeta,
  ): void => {
    const corner = part.getTopLeftCorner()
    const inside = part.getOverlap(whole)
    if (!inside) return
    const isSmall = inside.getHeight() * inside.getWidth() <= markedAtOnce
    for (const range of ranges) {
      const seen = inside.getOverlap(range)
      if (!seen || isMarked(sheet, seen)) continue
      const marked = isSmall ? inside : seen
      marked.forAll((row, col) => {
        if (sheet.getCellProperty(row, col, 'pivot')) return
        shown.describer ??= new PivotCellDescriber(table)
        const meta = describe(shown.describer, row - corner.row, col - corner.col)
        sheet.setCellMeta(row, col, [['pivot', { ...meta, tableId }]])
      })
    }
  }
  if (table.range) markPart(table.range, (describer, row, col) => describer.describeCell(row, col))
  let first = 0
  for (const range of table.pageRanges) {
    const start = first
    markPart(range, (describer, row, col) => describer.describePageCell(start + row, col > 0))
    first += range.getHeight()
  }
}

function isMarked(sheet: Sheet, range: SheetRange): boolean {
  return range.forAll((row, col) => Boolean(sheet.getCellProperty(row, col, 'pivot'))) !== false
}
