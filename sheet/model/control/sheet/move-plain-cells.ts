import { type Axis, axes } from '../../../range/coord.ts'
import { subtractRange } from '../../../range/range-sets.ts'
import type { SheetRange } from '../../../range/sheet-range.ts'
import { isEmptyValue } from '../../../shared/empty-value.ts'
import { isFormulaText } from '../../../shared/input-text.ts'
import type { CellModel } from '../../cells/cell-model.ts'
import type { Sheet } from '../../cells/sheet.ts'
import { overlapsPivotTable } from './pivot-overlaps.ts'

/**
 * Whether the cells can simply be put into their new places: they have values, looks and notes, but no formulas,
 * links, rules or merges, and what they overwrite is blank, so that moving them back undoes it all. This holds for
 * nearly all cells of long tables, of which one inserted cell moves a hundred thousand.
 */
export function canMovePlainCells(sheet: Sheet, source: SheetRange, target: SheetRange): boolean {
  const worksheet = sheet.getDataModel()
  const isBlank = (cell: CellModel | undefined, row: number, col: number) =>
    isPlain(cell) &&
    isEmptyValue(cell?.value) &&
    !cell?.note &&
    (cell?.xfId ?? worksheet.getEmptyXf(row, col)) === 0
  const both = source.clone()
  both.expandByRange(target)
  return (
    !hasFeatures(sheet, both) &&
    !axes.some(
      axis => source.from[axis] !== target.from[axis] && hasStyledLine(sheet, axis, both),
    ) &&
    areCells(sheet, source, isPlain) &&
    subtractRange([target], source).newRanges.every(range => areCells(sheet, range, isBlank))
  )
}

/** Leaves blank cells behind. The sheet has all rows and columns of the target. */
export function movePlainCells(sheet: Sheet, source: SheetRange, target: SheetRange): void {
  const worksheet = sheet.getDataModel()
  const down = target.from.row - source.from.row
  const across = target.from.col - source.from.col
  // From the far end on, so that no cell is overwritten before it has moved.
  const rows = down > 0 ? source.listRows().reverse() : source.listRows()
  const cols = across > 0 ? source.listCols().reverse() : source.listCols()
  for (const row of rows) {
    const cells = worksheet.getRow(row)?.cells
    const former = worksheet.getRow(row + down)
    if (!cells && !former) continue
    const place = former ?? worksheet.createRowModel(row + down)
    for (const col of cols) {
      const cell = cells?.[col]
      if (cell || place.getCell(col + across)) place.cells[col + across] = cell
    }
  }
  for (const range of subtractRange([source], target).newRanges) {
    range.forAll((row, col) => {
      const cells = worksheet.getRow(row)?.cells
      if (cells?.[col]) cells[col] = undefined
      // Without a cell of its own, the place would show the look of its row or column.
      if (worksheet.getEmptyXf(row, col) !== 0) worksheet.getOrCreateCell(row, col, 0)
    })
  }
}

function hasFeatures(sheet: Sheet, range: SheetRange): boolean {
  const rules = [
    ...(sheet.getCfPlugin()?.cfs ?? []),
    ...(sheet.getValidationPlugin()?.validationMap.values() ?? []),
  ]
  const comments = sheet.getWorkbook().getCommentStore()?.filterBySheet(sheet.sheetId) ?? []
  return (
    sheet.getFormulaDepManager()?.getSpillContainer().isEmpty === false ||
    overlapsPivotTable(sheet, range) ||
    (sheet.getMergePlugin()?.getOverlap(range).length ?? 0) > 0 ||
    rules.some(({ ranges }) => ranges.some(one => one.overlaps(range))) ||
    comments.some(comment => range.includes(comment))
  )
}

/** Where there is no cell, the look of its row or column shows, which doesn't move along. */
function hasStyledLine(sheet: Sheet, axis: Axis, range: SheetRange): boolean {
  const worksheet = sheet.getDataModel()
  for (let line = range.from[axis]; line <= range.to[axis]; line++) {
    if (worksheet.getLineInfo(axis, line)?.s !== undefined) return true
  }
  return false
}

/** Tests each cell. There may be a million, so each row is looked up only once. */
function areCells(
  sheet: Sheet,
  { from, to }: SheetRange,
  test: (cell: CellModel | undefined, row: number, col: number) => boolean,
): boolean {
  const worksheet = sheet.getDataModel()
  for (let row = from.row; row <= to.row; row++) {
    const cells = worksheet.getRow(row)?.cells
    for (let col = from.col; col <= to.col; col++) {
      if (!test(cells?.[col], row, col)) return false
    }
  }
  return true
}

function isPlain(cell: CellModel | undefined): boolean {
  if (!cell) return true
  const { value, properties } = cell
  if (isFormulaText(value)) return false
  return !(properties?.formulaItem || properties?.link || properties?.pivot || properties?.comment)
}
