import type { Sheet } from '../../model/cells/sheet.ts'
import { createLines } from '../../model/control/sheet/alter-lines.ts'
import { axes } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import type { PivotTableJson } from '../pivot-json.ts'
import type { PivotTableLocation } from '../table/table-location.ts'
import type { PivotResult } from './pivot-result.ts'
import type { ResultCell } from './result-cell.ts'

/**
 * Marks the changes as made for a table, so that none is undone by itself: undoing the change of the table brings
 * the former cells back.
 */
const source = 'pivotTable'

/** Puts the texts and numbers of a table into its cells, which otherwise look as by default. */
export function writePivotCells(
  sheet: Sheet,
  { range, pageRanges }: PivotTableLocation,
  { cells, pageArea }: PivotResult,
  font?: PivotTableJson['font'],
): void {
  if (range) writePart(sheet, SheetRange.fromRange(range), cells, font)
  let first = 0
  for (const pageRange of pageRanges) {
    const part = SheetRange.fromRange(pageRange)
    writePart(sheet, part, pageArea.slice(first, first + part.getHeight()), font)
    first += part.getHeight()
  }
}

export function clearPivotCells(sheet: Sheet, ranges: readonly SheetRange[]): void {
  const whole = new SheetRange(0, 0, sheet.countRows() - 1, sheet.countCols() - 1)
  for (const one of ranges) {
    const range = one.getOverlap(whole)
    if (!range) continue
    sheet.controller._unmergeOverlaps(range, source)
    sheet.controller.clearRangeData(range, source)
    forgetMeta(sheet, range)
  }
}

function writePart(
  sheet: Sheet,
  range: SheetRange,
  cells: readonly (readonly ResultCell[])[],
  font: PivotTableJson['font'],
): void {
  if (!cells[0]?.length) return
  const { controller } = sheet
  makeRoom(sheet, range)
  controller._unmergeOverlaps(range, source)
  const numberFormat = cells.map(row => row.map(({ numFmt }) => ({ fc: numFmt })))
  // Without the mark, a label that begins like a formula would become one.
  const quotePrefix = cells.map(row => row.map(({ value }) => isFormulaText(value)))
  const looks = {
    numberFormat,
    quotePrefix,
    ...(font && { font: cells.map(row => row.map(() => font)) }),
  }
  controller.setRangeFormat(range, looks, source)
  controller.setRangeData(
    range,
    cells.map(row => row.map(({ value }) => value)),
    source,
  )
  forgetMeta(sheet, range)
}

/** Without the checks of an insertion, which would find that the table reaches beyond the end. */
function makeRoom(sheet: Sheet, { to }: SheetRange): void {
  for (const axis of axes) {
    const index = sheet.countLines(axis)
    const amount = to[axis] + 1 - index
    if (amount <= 0) continue
    createLines(sheet, axis, { index, amount, reference: index - 1, isImplicit: true })
  }
}

/** The meaning of the cells in the table is worked out anew when they come into view. */
function forgetMeta(sheet: Sheet, range: SheetRange): void {
  range.forAll((row, col) => {
    if (sheet.getCellProperty(row, col, 'pivot'))
      sheet.setCellMeta(row, col, [['pivot', undefined]])
  })
}
