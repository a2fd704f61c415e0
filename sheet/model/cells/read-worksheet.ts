import type { StyleManager } from '../style/style-manager.ts'
import type { CellsJson, NoteJson, SheetSnapshot } from '../workbook/snapshot.ts'
import type { CellModel } from './cell-model.ts'
import { ColSpans } from './col-spans.ts'
import {
  type ColAttributes,
  type RowAttributes,
  readLineAttributes,
  type SheetAttributes,
} from './line-attributes.ts'
import { RowCells } from './row-cells.ts'
import { readLineIndex, sheetLimits } from './sheet-limits.ts'

/** A worksheet that has nothing yet. */
interface BlankWorksheet {
  rowCount: number
  colCount: number
  rtl: boolean
  readonly cellCollections: (RowCells | undefined)[]
  readonly rowInfos: (RowAttributes | undefined)[]
  readonly colInfos: (ColAttributes | undefined)[]
  readonly globalInfo: SheetAttributes
  readonly workbook: { getStyleManager(): StyleManager }
  getOrCreateCell(row: number, col: number): CellModel
}

/** Fills a new worksheet, and takes its sizes, lines and cells out of the snapshot. */
export function readWorksheet(worksheet: BlankWorksheet, snapshot: SheetSnapshot): void {
  worksheet.rowCount = readCount(snapshot.rowCount, sheetLimits.rows)
  worksheet.colCount = readCount(snapshot.colCount, sheetLimits.cols)
  worksheet.rtl = snapshot.rightToLeft ?? false
  readRows(worksheet, snapshot)
  const sheetStyle = readCols(worksheet, snapshot)
  readSheetAttributes(worksheet.globalInfo, snapshot.global, sheetStyle)
  readCells(worksheet, snapshot.cells ?? {})
  readNotes(worksheet, snapshot.notes ?? [])
  for (const key of ['rowCount', 'colCount', 'rows', 'cols', 'global', 'cells'] as const) {
    delete snapshot[key]
  }
}

/** A whole number, whatever a damaged file says: lists of this length are made of it. */
function readCount(count: number | null | undefined, most: number): number {
  return Math.trunc(Math.min(Math.max(count || 0, 0), most))
}

function readRows(worksheet: BlankWorksheet, { rows }: SheetSnapshot): void {
  // `Object.entries` would make a list of perhaps a hundred thousand, which takes longer than all the rest.
  for (const key in rows) {
    const json = rows[key]
    const row = readLineIndex(key, sheetLimits.rows)
    const info = row === -1 || !json ? undefined : readLineAttributes(json, 'h')
    if (info) worksheet.rowInfos[row] = info
  }
}

/** Gives the style of the whole sheet, which stands with the columns where these come in spans. */
function readCols(
  worksheet: BlankWorksheet,
  { colSpans, cols, global }: SheetSnapshot,
): number | undefined {
  let records: readonly (ColAttributes | undefined)[] | Readonly<Record<string, ColAttributes>> =
    cols ?? {}
  let sheetStyle = global?.s
  if (colSpans) {
    const spans = new ColSpans()
    for (const { start, end, ...data } of colSpans) spans.set(start, end, data)
    records = spans.generateCols(worksheet.colCount)
    sheetStyle = spans.getGlobalStyle()
  }
  for (const [key, json] of Object.entries(records)) {
    const col = readLineIndex(key, sheetLimits.cols)
    const info = col === -1 || !json ? undefined : readLineAttributes(json, 'w')
    if (info) worksheet.colInfos[col] = info
  }
  return sheetStyle
}

function readSheetAttributes(
  info: SheetAttributes,
  global: SheetSnapshot['global'],
  sheetStyle: number | undefined,
): void {
  const given = { s: sheetStyle, h: global?.h, w: global?.w }
  for (const key of ['s', 'h', 'w'] as const) {
    const value = given[key]
    if (typeof value === 'number' && value > 0) info[key] = value
  }
  if (global?.hidesGrid) info.hidesGrid = true
  if (global?.keepsLines) info.keepsLines = true
}

function readCells(worksheet: BlankWorksheet, cells: CellsJson): void {
  const styles = worksheet.workbook.getStyleManager()
  for (const key in cells) {
    const json = cells[key]
    const row = readLineIndex(key, sheetLimits.rows)
    if (json && row !== -1) worksheet.cellCollections[row] = new RowCells({ cells: json, styles })
    // The row drops the JSON once its cells are made, and the snapshot must not keep it alive.
    cells[key] = null
  }
}

function readNotes(worksheet: BlankWorksheet, notes: readonly NoteJson[]): void {
  for (const { row, col, text } of notes) {
    const exists =
      readLineIndex(row, sheetLimits.rows) !== -1 && readLineIndex(col, sheetLimits.cols) !== -1
    if (exists) worksheet.getOrCreateCell(row, col).setNote(text)
  }
}
