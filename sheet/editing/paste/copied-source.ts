import { dependenciesOf } from '../../formula/computing.ts'
import { ClipboardTableExport } from '../../grid/clipboard/clipboard-table-export.ts'
import type { CopyMark } from '../../grid/clipboard/copy-mark.ts'
import type { CopiedRange } from '../../grid/clipboard/copy-paste-plugin.ts'
import { cutToUsed } from '../../grid/clipboard/cut-to-used.ts'
import type { GridInstance } from '../../grid/grid-instance.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isError } from '../../syntax/error-values.ts'
import { type CopiedBlock, copyBlock } from '../plugins/copied-block.ts'
import type { CopiedPivotTables } from './copied-pivot-tables.ts'
import { parseClipboardHtml } from './parse-clipboard-html.ts'
import { fromCopiedBlock, type PasteSource } from './paste-source.ts'
import type { PastedCells } from './pasted-cells.ts'
import { addPivotLook } from './pivot-look.ts'
import { type PasteKind, readCells } from './read-clipboard.ts'
import { readTextCells } from './read-text-cells.ts'

/** The cells that another window with the same file has copied. */
export function findMarkedRange(
  grid: GridInstance,
  mark: CopyMark | undefined,
): CopiedRange | null {
  const id = grid.getUIBridge().getObjectId()
  if (!mark?.range || id === undefined || mark.id !== id) return null
  const sheets = grid.getDataBridge()?.getWorkbook().listSheets()
  const sheet = sheets?.find(one => one.id === mark.tid)
  const range = SheetRange.fromArray([...mark.range])
  const { row, col } = range.getTopLeftCorner()
  const last = range.getBottomRightCorner()
  const isInside =
    sheet && row >= 0 && col >= 0 && last.row < sheet.countRows() && last.col < sheet.countCols()
  return isInside ? { sheetId: sheet.sheetId, range } : null
}

/**
 * The copied cells as the workbook has them, with more than a clipboard carries. Null where `pasted`, the content
 * of the clipboard, is something else by now, or the cells have changed since; neither is checked where it is null.
 * Cells get the look of the pivot table that they are in, unless that is copied as a table.
 */
export function findCopiedSource(
  grid: GridInstance,
  { sheetId, range: copiedRange }: CopiedRange,
  pasted: PastedCells | null,
  kind: PasteKind,
  {
    range = copiedRange,
    pivotTables,
  }: {
    readonly range?: SheetRange | undefined
    readonly pivotTables?: CopiedPivotTables | undefined
  } = {},
): PasteSource | null {
  const sheet = grid.getDataBridge()?.getWorkbook().getSheetById(sheetId)
  // Values alone come from the clipboard: the block would have formulas in place of their results.
  if (!sheet || kind === 'value') return null
  if (pasted && !isCopyOf(sheet, cutToUsed(sheet, copiedRange), pasted, kind)) return null
  const copied = copyBlock(sheet, range, row => sheet.isFilteredRow(row), false)
  const block = addFilledValues(sheet, range, copied)
  const copiedTables = new Set(pivotTables?.entries.map(({ id }) => id))
  const format = addPivotLook(sheet, block, copiedTables)
  return { ...fromCopiedBlock({ ...block, format }), ...(pivotTables && { pivotTables }) }
}

/** Cells that a formula in another cell fills are copied as values, unless that formula is copied too. */
function addFilledValues(sheet: Sheet, range: SheetRange, block: CopiedBlock): CopiedBlock {
  if (dependenciesOf(sheet).getSpillContainer().isEmpty) return block
  const fill = (row: number, col: number): CellValue => {
    const formula = sheet.formula?.getSpillItem(row, col)
    if (!formula || range.includes(formula)) return null
    const value = sheet.getCellFormulaValue(row, col)
    return isError(value) ? value.message : (value as CellValue)
  }
  const data = block.data.map((line, y) =>
    line.map((value, x) => value ?? fill(block.rows[y]!, block.left + x)),
  )
  return { ...block, data }
}

function isCopyOf(sheet: Sheet, range: SheetRange, pasted: PastedCells, kind: PasteKind): boolean {
  const current = exportCells(sheet, range, kind, pasted.readFormat !== undefined)
  return JSON.stringify(current?.data) === JSON.stringify(pasted.data)
}

/** What a clipboard would have of the copied cells */
export function readCopiedCells(
  grid: GridInstance,
  { sheetId, range }: CopiedRange,
  kind: PasteKind,
): PastedCells | undefined {
  const sheet = grid.getDataBridge()?.getWorkbook().getSheetById(sheetId)
  return sheet && exportCells(sheet, cutToUsed(sheet, range), kind, true)
}

function exportCells(
  sheet: Sheet,
  range: SheetRange,
  kind: PasteKind,
  hasLook: boolean,
): PastedCells | undefined {
  const { text, html } = new ClipboardTableExport(sheet, range, { newline: '\n' }).output()
  return hasLook && html
    ? readCells(parseClipboardHtml(html), kind, true, () => null)
    : readTextCells(text)
}
