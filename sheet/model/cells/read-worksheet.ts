import { isRichTextJSON } from '../style/rich-text.ts'
import type { StyleManager } from '../style/style-manager.ts'
import type { CellJson, CellsJson, NoteJson, SheetSnapshot } from '../workbook/snapshot.ts'
import type { CellValue } from './cell-model.ts'
import { ColSpans } from './col-spans.ts'
import { type ColAttributes, readLineAttributes, type SheetAttributes } from './line-attributes.ts'
import { readLineIndex, sheetLimits } from './sheet-limits.ts'
import type { Worksheet } from './worksheet.ts'

/** Fills a new worksheet and takes what it read out of the snapshot. */
export function readWorksheet(worksheet: Worksheet, snapshot: SheetSnapshot): void {
  worksheet.rowCount = Math.min(snapshot.rowCount || 0, sheetLimits.rows)
  worksheet.colCount = Math.min(snapshot.colCount || 0, sheetLimits.cols)
  worksheet.rtl = snapshot.rightToLeft ?? false
  readRows(worksheet, snapshot)
  readCols(worksheet, snapshot)
  readCells(worksheet, snapshot.cells ?? {})
  readNotes(worksheet, snapshot.notes ?? [])
  for (const key of ['rowCount', 'colCount', 'rows', 'cols', 'global', 'cells'] as const) {
    delete snapshot[key]
  }
}

function readRows(worksheet: Worksheet, { rows }: SheetSnapshot): void {
  for (const [key, json] of Object.entries(rows ?? {})) {
    const row = readLineIndex(key, sheetLimits.rows)
    const info = row === -1 || !json ? undefined : readLineAttributes(json, 'h')
    if (info) worksheet.rowInfos[row] = info
  }
}

function readCols(worksheet: Worksheet, { colSpans, cols, global }: SheetSnapshot): void {
  let records: Readonly<Record<string, ColAttributes | undefined>> = cols ?? {}
  let sheetStyle = global?.s
  if (colSpans) {
    const spans = new ColSpans()
    for (const { start, end, ...data } of colSpans) spans.set(start, end, data)
    records = { ...spans.generateCols(worksheet.colCount) }
    sheetStyle = spans.getGlobalStyle()
  }
  for (const [key, json] of Object.entries(records)) {
    const col = readLineIndex(key, sheetLimits.cols)
    const info = col === -1 || !json ? undefined : readLineAttributes(json, 'w')
    if (info) worksheet.colInfos[col] = info
  }
  const attributes: SheetAttributes = { ...global, s: sheetStyle ?? 0 }
  for (const key of ['s', 'h', 'w'] as const) {
    if (attributes[key]) worksheet.globalInfo[key] = attributes[key]
  }
}

/** Lets go of each row as soon as it is read: a large sheet shall not be in memory twice. */
function readCells(worksheet: Worksheet, cells: CellsJson): void {
  const styles = worksheet.workbook.getStyleManager()
  // Lists of keys would be as long as the sheet has cells.
  for (const rowKey in cells) {
    const entries = cells[rowKey]
    const row = readLineIndex(rowKey, sheetLimits.rows)
    cells[rowKey] = null
    if (!entries || row === -1) continue
    const target = worksheet.createRowModel(row)
    for (const colKey in entries) {
      const entry = entries[colKey]
      const col = readLineIndex(colKey, sheetLimits.cols)
      if (entry && col !== -1) target.cells[col] = readCell(styles, entry)
    }
  }
}

function readCell(styles: StyleManager, { s = 0, v = null, n }: CellJson) {
  const value: CellValue = isRichTextJSON(v) ? styles.createRichText(v) : v
  const cell = styles.createRefCell(value, s)
  if (n) cell.note = n
  return cell
}

function readNotes(worksheet: Worksheet, notes: readonly NoteJson[]): void {
  for (const { row, col, text } of notes) {
    const exists =
      readLineIndex(row, sheetLimits.rows) !== -1 && readLineIndex(col, sheetLimits.cols) !== -1
    if (exists) worksheet.getOrCreateCell(row, col).setNote(text)
  }
}
