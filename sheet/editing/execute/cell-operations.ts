import type { RestoreData } from '../../model/control/sheet/restore-data.ts'
import type { AppliedChanges, SheetController } from '../../model/control/sheet/sheet-controller.ts'
import type { FillData, FilledFormat, LineSize } from '../../model/plugin/editing-plugins.ts'
import type { Axis } from '../../model/range/coord.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import type { StyleType, StyleValue } from '../../model/style/cell-style-setters.ts'
import { reviveRichTextChanges } from '../../model/style/rich-text.ts'
import type { CellStyleRow, LineStyleRow } from '../../model/style/style-setter.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { listOperations } from './operations.ts'

interface Ranged {
  readonly range: RangeJson
  readonly source?: string
}

interface Lines {
  readonly from: number
  readonly to: number
}

interface Grouped extends Lines {
  readonly type?: Axis
}

interface Altered {
  readonly index: number
  readonly amount: number
  readonly refIndex: number
  readonly data?: RestoreData | null
}

interface Moved {
  readonly start: number
  readonly amount1: number
  readonly amount2: number
  readonly isBackward: boolean
  readonly data?: unknown
}

interface Styled {
  readonly changes: readonly CellStyleRow[]
  readonly overwrite?: boolean
  readonly source?: string
}

interface LineStyled {
  readonly type: string
  readonly changes: readonly LineStyleRow[]
  readonly revert?: boolean
  readonly cellChanges?: readonly CellStyleRow[]
  readonly source?: string
}

interface SheetStyled extends Omit<LineStyled, 'changes'> {
  readonly value: StyleValue
  readonly rowChanges?: readonly LineStyleRow[]
  readonly colChanges?: readonly LineStyleRow[]
}

interface Filled extends Ranged {
  readonly data: FillData
  readonly direction?: string
  readonly expandFilter?: boolean
}

interface FormulasMoved {
  readonly srcRange: RangeJson
  readonly targetSheetId: string
  readonly targetRange: RangeJson
  readonly keepMovingPart: boolean
  readonly applyData?: AppliedChanges | null
}

/** Where a record doesn't say where its change comes from, it comes from another person. */
const remote = 'remote'
const toRange = (range: RangeJson) => SheetRange.fromArray([...range])
const toStyleType = (type: string) => (type[0]?.toUpperCase() + type.slice(1)) as StyleType

/** The record keeps its JSON, since it may run again. */
function reviveBlock(data: FillData): FillData {
  if (!Array.isArray(data.data)) return data
  const rows = data.data.map((row: readonly unknown[]) =>
    reviveRichTextChanges(row.map((value, col) => [0, col, value])).map(([, , value]) => value),
  )
  return { ...data, data: rows }
}

const setStyle =
  (type: StyleType) =>
  (sheet: SheetController, { changes, overwrite = false, source = remote }: Styled) =>
    sheet.setStyleByType(type, changes, overwrite, source)

/** What concerns cells, rows and columns, on the controller of their sheet */
export const cellOperations = listOperations<SheetController>([
  [
    'value',
    (
      sheet,
      { changes, source = remote }: { changes: [number, number, unknown][]; source?: string },
    ) => sheet.setDataAtCell(reviveRichTextChanges(changes), source),
  ],
  [
    'note',
    (sheet, { changes }: { changes: [number, number, string | null][] }) =>
      sheet.setNote(changes, remote),
  ],
  [
    'format',
    (sheet, { changes, overwrite = true, source = remote }: Styled) =>
      sheet.setStyleByType('Format', changes, overwrite, source),
  ],
  ['font', setStyle('Font')],
  ['fill', setStyle('Fill')],
  ['alignment', setStyle('Alignment')],
  ['border', setStyle('Border')],
  ['quoteprefix', setStyle('QuotePrefix')],
  [
    'row_style',
    (sheet, { type, changes, revert, cellChanges, source = remote }: LineStyled) =>
      sheet.setRowStyle(toStyleType(type), changes, revert, cellChanges, source),
  ],
  [
    'col_style',
    (sheet, { type, changes, revert, cellChanges, source = remote }: LineStyled) =>
      sheet.setColStyle(toStyleType(type), changes, revert, cellChanges, source),
  ],
  [
    'global_style',
    (sheet, { type, value, revert, source = remote, ...lists }: SheetStyled) => {
      const { rowChanges, colChanges, cellChanges } = lists
      const changes = [rowChanges, colChanges, cellChanges] as const
      sheet.setGlobalStyle(toStyleType(type), value, revert, ...changes, source)
    },
  ],

  [
    'resize_row',
    (sheet, { from, to, height }: Lines & { height: LineSize }) =>
      sheet.resizeRow(from, to, height),
  ],
  [
    'resize_col',
    (sheet, { from, to, width }: Lines & { width: LineSize }) =>
      sheet.resizeColumn(from, to, width),
  ],
  ...(['insert_row', 'remove_row', 'insert_col', 'remove_col'] as const).map(
    kind =>
      [
        kind,
        (sheet: SheetController, { index, amount, refIndex, data }: Altered) =>
          sheet.alterGrid(kind, index, amount, refIndex, data),
      ] as const,
  ),
  [
    'move_row',
    (sheet, { start, amount1, amount2, isBackward, data }: Moved) =>
      sheet.moveRow(start, amount1, amount2, isBackward, data),
  ],
  [
    'move_col',
    (sheet, { start, amount1, amount2, isBackward, data }: Moved) =>
      sheet.moveCol(start, amount1, amount2, isBackward, data),
  ],
  ['fix_row', (sheet, { row }: { row: number }) => sheet.fixedRow(row)],
  ['fix_col', (sheet, { col }: { col: number }) => sheet.fixedCol(col)],
  ['hide_rows', (sheet, { from, to }: Lines) => sheet.hideRows(from, to)],
  ['show_rows', (sheet, { from, to }: Lines) => sheet.showRows(from, to)],
  ['hide_cols', (sheet, { from, to }: Lines) => sheet.hideCols(from, to)],
  ['show_cols', (sheet, { from, to }: Lines) => sheet.showCols(from, to)],
  [
    'group',
    (sheet, { type, from, to }: Grouped) =>
      type === 'col' ? sheet.groupCols(from, to) : sheet.groupRows(from, to),
  ],
  [
    'ungroup',
    (sheet, { type, from, to }: Grouped) =>
      type === 'col' ? sheet.ungroupCols(from, to) : sheet.ungroupRows(from, to),
  ],
  [
    'update_group',
    (sheet, { type, from, levels }: { type: Axis; from: number; levels: number[] }) =>
      sheet.updateGroup(type, from, levels),
  ],
  [
    'set_collapse',
    (
      sheet,
      { type, index, collapse }: { type: Axis; index: number[]; collapse: boolean | boolean[] },
    ) => sheet.setCollapse(type, index, collapse),
  ],
  ['set_worksheet_rtl', (sheet, { rtl }: { rtl: boolean }) => sheet.setWorksheetRtl(rtl)],

  ['merge', (sheet, { range }: Ranged) => sheet.mergeCells(toRange(range))],
  ['unmerge', (sheet, { range }: Ranged) => sheet.unmergeCells(toRange(range))],
  ['unmerge_overlaps', (sheet, { range }: Ranged) => sheet._unmergeOverlaps(toRange(range))],
  [
    'move_range',
    (
      sheet,
      {
        srcRange,
        targetRange,
        clearMerge,
        applyData,
      }: {
        srcRange: RangeJson
        targetRange: RangeJson
        clearMerge?: boolean
        applyData?: AppliedChanges | null
      },
    ) => sheet.moveRange(toRange(srcRange), toRange(targetRange), clearMerge, applyData),
  ],
  [
    'clear_range_data',
    (sheet, { range, source }: Ranged) => sheet.clearRangeData(toRange(range), source),
  ],
  [
    'clear_range_related',
    (sheet, { range, clearMerge, source }: Ranged & { clearMerge?: boolean }) =>
      sheet.clearRangeRelated(toRange(range), clearMerge, source),
  ],
  [
    'move_formula_range',
    (sheet, { srcRange, targetSheetId, targetRange, keepMovingPart, applyData }: FormulasMoved) => {
      const target = [targetSheetId, toRange(targetRange), keepMovingPart, applyData] as const
      sheet.moveFormulaRange(toRange(srcRange), ...target)
    },
  ],
  [
    'remove_formula_range',
    (sheet, { srcRange, applyData }: FormulasMoved) =>
      sheet.removeFormulaRange(toRange(srcRange), applyData),
  ],

  [
    'populate_autofill_data',
    (sheet, { range, data, direction, source }: Filled) =>
      sheet.populateAutofillData(toRange(range), reviveBlock(data), direction, source),
  ],
  [
    'paste_autofill_data',
    (sheet, { range, data, expandFilter, source }: Filled) =>
      sheet.pasteAutofillData(toRange(range), reviveBlock(data), expandFilter, source),
  ],
  [
    'autofill_number_format',
    (sheet, { range, fc, direction, source }: Ranged & { fc: FilledFormat; direction?: string }) =>
      sheet.autofillNumberFormat(toRange(range), fc, direction, source),
  ],
  [
    'sort',
    (sheet, { rowOrder, range, applyData }: Ranged & { rowOrder: number[]; applyData?: unknown }) =>
      sheet.applyRowOrder(rowOrder, toRange(range), applyData),
  ],
])
