/*
 * Carries out recorded commands on the controller of one sheet. The table finds the operation by
 * the name of the command, and the operation takes the fields of the record apart and passes them
 * on in the order that the controller expects. On the way, ranges kept as arrays become SheetRange
 * objects, rich text kept as JSON becomes RichTextValue, and lower-case style names become those
 * of the setters. The record itself is left unchanged.
 */
import type { SheetController } from '../../model/control/sheet/sheet-controller.ts'
import type { FillData } from '../../model/plugin/editing-plugins.ts'
import type { StyleType, StyleValue } from '../../model/style/cell-style-setters.ts'
import { isRichTextJSON } from '../../model/style/rich-text.ts'
import { RichTextValue } from '../../model/style/rich-text-value.ts'
import type { CellStyleRow, LineStyleRow } from '../../model/style/style-changes.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { CellEntry, CommandRecord, LineEntry } from '../commands/command-map.ts'
import type { Operations } from './operations.ts'

/** The source of notes, and of values and styles whose record names none: they count as another person's change. */
const remote = 'remote'

/** Records hold styles as unchecked JSON. The setters of styles check it. */
const toStyleCells = (cells: readonly CellEntry[] | undefined) => cells as readonly CellStyleRow[]
/**
 * Changes the type alone: the same array goes on, and a list that the record lacks stays
 * undefined.
 */
const toStyleLines = (lines: readonly LineEntry[] | undefined) => lines as readonly LineStyleRow[]

/**
 * Commands and the type field of line styles write these names in lower case. A table is needed
 * since "quoteprefix" has a capital in its middle as "QuotePrefix", which raising the first letter
 * wouldn't give.
 */
const styleTypes: Readonly<Record<Lowercase<StyleType>, StyleType>> = {
  font: 'Font',
  fill: 'Fill',
  alignment: 'Alignment',
  border: 'Border',
  format: 'Format',
  quoteprefix: 'QuotePrefix',
}

/** The record keeps its JSON, since it may run again. */
const revive = (value: unknown) => (isRichTextJSON(value) ? RichTextValue.fromJSON(value) : value)

/**
 * Gives back the same list if no value is rich text, which spares long lists of plain values a
 * copy. Otherwise it builds new entries, so the JSON in the record stays as it was.
 */
function reviveCells(cells: readonly CellEntry[]): readonly CellEntry[] {
  if (!cells.some(([, , value]) => isRichTextJSON(value))) return cells
  return cells.map(([row, col, value]) => [row, col, revive(value)])
}

/**
 * Copies the block and its rows and revives the values in them. A block whose data isn't an array
 * passes through unchanged.
 */
function reviveBlock(block: FillData): FillData {
  if (!Array.isArray(block.data)) return block
  return { ...block, data: block.data.map((row: readonly unknown[]) => row.map(revive)) }
}

/**
 * Serves the six commands that set a style on single cells, where the command itself names the
 * style. Without overwrite, "font" gives false and "format" gives true. An explicit false also
 * holds for "format", since ?? falls back only on null and undefined.
 */
function setStyle(
  sheet: SheetController,
  { cmd, changes, overwrite, source = remote }: CommandRecord<Lowercase<StyleType>>,
): void {
  // Other styles may set some of their values and keep the rest. A number format is a single value.
  const replaces = overwrite ?? cmd === 'format'
  sheet.setStyleByType(styleTypes[cmd], toStyleCells(changes), replaces, source)
}

/**
 * Serves inserting and removing alike, as alterGrid takes the name of the command to tell which is
 * meant.
 */
function alterLines(
  sheet: SheetController,
  record: CommandRecord<'insert_row' | 'insert_col' | 'remove_row' | 'remove_col'>,
): void {
  const { cmd, index, amount, refIndex, data } = record
  sheet.alterGrid(cmd, index, amount, refIndex, data)
}

/** What concerns cells, rows and columns, on the controller of their sheet */
export const cellOperations: Operations<SheetController> = {
  value: (sheet, { changes, source = remote }) => sheet.setDataAtCell(reviveCells(changes), source),
  note: (sheet, { changes }) => sheet.setNote(changes, remote),
  format: setStyle,
  font: setStyle,
  fill: setStyle,
  alignment: setStyle,
  border: setStyle,
  quoteprefix: setStyle,
  // The command says that rows are meant, so the kind of style is in type here. The order of the
  // three lists matters: the lines, then what reverts them, then the cells.
  row_style: (sheet, { type, changes, revert, cellChanges, source = remote }) => {
    const lists = [toStyleLines(changes), revert, toStyleCells(cellChanges)] as const
    sheet.setRowStyle(styleTypes[type], ...lists, source)
  },
  col_style: (sheet, { type, changes, revert, cellChanges, source = remote }) => {
    const lists = [toStyleLines(changes), revert, toStyleCells(cellChanges)] as const
    sheet.setColStyle(styleTypes[type], ...lists, source)
  },
  // The remaining fields are gathered in lists. Here revert comes before the lists, which follow
  // as rows, columns and cells, unlike in the styles of lines.
  global_style: (sheet, { type, value, revert, source = remote, ...lists }) => {
    const lines = [toStyleLines(lists.rowChanges), toStyleLines(lists.colChanges)] as const
    const changes = [...lines, toStyleCells(lists.cellChanges)] as const
    sheet.setGlobalStyle(styleTypes[type], value as StyleValue, revert, ...changes, source)
  },

  // One height goes to the whole span from the first row to the last.
  resize_row: (sheet, { from, to, height }) => sheet.resizeRow(from, to, height),
  resize_col: (sheet, { from, to, width }) => sheet.resizeColumn(from, to, width),
  insert_row: alterLines,
  insert_col: alterLines,
  remove_row: alterLines,
  remove_col: alterLines,
  // Moves amount1 rows from start past the amount2 rows next to them. With start 1, amounts 1 and
  // 2 and isBackward false, the row at index 1 ends at index 3.
  move_row: (sheet, { start, amount1, amount2, isBackward, data }) =>
    sheet.moveRow(start, amount1, amount2, isBackward, data),
  move_col: (sheet, { start, amount1, amount2, isBackward, data }) =>
    sheet.moveCol(start, amount1, amount2, isBackward, data),
  fix_row: (sheet, { row }) => sheet.fixedRow(row),
  fix_col: (sheet, { col }) => sheet.fixedCol(col),
  hide_rows: (sheet, { from, to }) => sheet.hideRows(from, to),
  show_rows: (sheet, { from, to }) => sheet.showRows(from, to),
  hide_cols: (sheet, { from, to }) => sheet.hideCols(from, to),
  show_cols: (sheet, { from, to }) => sheet.showCols(from, to),
  // Whatever isn't "col" counts as rows, here and in ungroup.
  group: (sheet, { type, from, to }) =>
    type === 'col' ? sheet.groupCols(from, to) : sheet.groupRows(from, to),
  ungroup: (sheet, { type, from, to }) =>
    type === 'col' ? sheet.ungroupCols(from, to) : sheet.ungroupRows(from, to),
  update_group: (sheet, { type, from, levels }) => sheet.updateGroup(type, from, levels),
  set_collapse: (sheet, { type, index, collapse }) => sheet.setCollapse(type, index, collapse),
  set_worksheet_rtl: (sheet, { rtl }) => sheet.setWorksheetRtl(rtl),

  // The array of the record becomes a new SheetRange at each run, so the controller gets no object
  // that the record holds.
  merge: (sheet, { range }) => sheet.mergeCells(SheetRange.fromArray(range)),
  unmerge: (sheet, { range }) => sheet.unmergeCells(SheetRange.fromArray(range)),
  unmerge_overlaps: (sheet, { range }) => sheet._unmergeOverlaps(SheetRange.fromArray(range)),
  // The source comes first and the target second. Both are the same kind of object, so swapping
  // them wouldn't show as a type error.
  move_range: (sheet, { srcRange, targetRange, clearMerge, applyData }) => {
    const ranges = [SheetRange.fromArray(srcRange), SheetRange.fromArray(targetRange)] as const
    sheet.moveRange(...ranges, clearMerge, applyData)
  },
  // The source is passed as it is, without falling back on remote as values and styles do.
  clear_range_data: (sheet, { range, source }) =>
    sheet.clearRangeData(SheetRange.fromArray(range), source),
  clear_range_related: (sheet, { range, clearMerge, source }) =>
    sheet.clearRangeRelated(SheetRange.fromArray(range), clearMerge, source),
  // The target may be on another sheet, whose id goes between the two ranges.
  move_formula_range: (sheet, record) => {
    const { srcRange, targetSheetId, targetRange, keepMovingPart, applyData } = record
    const target = [targetSheetId, SheetRange.fromArray(targetRange), keepMovingPart] as const
    sheet.moveFormulaRange(SheetRange.fromArray(srcRange), ...target, applyData)
  },
  remove_formula_range: (sheet, { srcRange, applyData }) =>
    sheet.removeFormulaRange(SheetRange.fromArray(srcRange), applyData),

  // The block is revived here and in the next operation, so rich text reaches the cells as objects
  // and the record can run again.
  populate_autofill_data: (sheet, { range, data, direction, source }) =>
    sheet.populateAutofillData(SheetRange.fromArray(range), reviveBlock(data), direction, source),
  paste_autofill_data: (sheet, { range, data, expandFilter, source }) =>
    sheet.pasteAutofillData(SheetRange.fromArray(range), reviveBlock(data), expandFilter, source),
  autofill_number_format: (sheet, { range, fc, direction, source }) =>
    sheet.autofillNumberFormat(SheetRange.fromArray(range), fc, direction, source),
  // The new order of the rows goes before the range, the other way round than in the record
  // operations above.
  sort: (sheet, { rowOrder, range, applyData }) =>
    sheet.applyRowOrder(rowOrder, SheetRange.fromArray(range), applyData),
}
