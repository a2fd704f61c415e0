import type { DrawingPosition, RawPosition } from '../model/plugin/drawing-position.ts'
import type { FillData, FillDirection } from '../model/plugin/editing-plugins.ts'
import type { FeatureJson } from '../model/workbook/snapshot.ts'
import type {
  PivotAxisName,
  PivotItemChanges,
  PivotTableJsons,
  PivotValue,
} from '../pivot/pivot-json.ts'
import type { Axis, Coord } from '../range/coord.ts'
import type { SheetRange } from '../range/sheet-range.ts'

/** What the grid asks of whoever may change the workbook. The answer is false for what was refused. */
export interface GridAction extends Partial<LineAction>, Partial<CellAction>, Partial<PivotAction> {
  resizeImage(sheetId: string, id: string, position: DrawingPosition): Promise<boolean>
  resizeChart(sheetId: string, id: string, position: DrawingPosition): Promise<boolean>
  removeImage(sheetId: string, id: string): Promise<boolean>
  removeChart(sheetId: string, id: string): Promise<boolean>
}

/** px at zoom 1: one for all lines, or a list for each run of lines with null for the usual size. */
export type LineSizes = number | readonly (readonly (number | null)[])[]

/** Changes of rows and columns. Where one is missing, it is refused. */
export interface LineAction {
  /** Ranges of whole rows. */
  showRows(sheetId: string, ranges: readonly SheetRange[]): Promise<boolean>
  showCols(sheetId: string, ranges: readonly SheetRange[]): Promise<boolean>
  expandGroup(sheetId: string, axis: Axis, index: number, level: number): Promise<boolean>
  collapseGroup(sheetId: string, axis: Axis, index: number, level: number): Promise<boolean>
  removeGroup(sheetId: string, axis: Axis, index: number, level: number): Promise<boolean>
  expandAllGroup(sheetId: string, axis: Axis): Promise<boolean>
  collapseAllGroup(sheetId: string, axis: Axis): Promise<boolean>
  removeAllGroup(sheetId: string, axis: Axis): Promise<boolean>
  resizeRows(sheetId: string, ranges: readonly SheetRange[], sizes: LineSizes): Promise<boolean>
  resizeCols(sheetId: string, ranges: readonly SheetRange[], sizes: LineSizes): Promise<boolean>
  readonly moveRow: MoveLines
  readonly moveCol: MoveLines
}

/**
 * Two neighbouring blocks of lines change places: `amount1` lines from `start` on, and the `amount2` behind them.
 * `isBackward` tells that the second block was moved before the first, not the first behind the second.
 */
type MoveLines = (
  sheetId: string,
  start: number,
  amount1: number,
  amount2: number,
  isBackward: boolean,
) => Promise<boolean>

export interface CellAction {
  /** Continues what `source` begins over the cells from `from` to `to`, which lie next to it in the `direction`. */
  autofill(
    sheetId: string,
    from: Coord,
    to: Coord,
    source: SheetRange,
    direction: FillDirection,
  ): Promise<boolean>
  /** `pivotTables` are copies that the sheet gets before its cells are filled. */
  pasteRange(
    sheetId: string,
    target: SheetRange,
    block: FillData,
    pivotTables?: readonly PivotTableJsons[],
  ): Promise<boolean>
  /** With `confirm`, the person is asked before values are lost. */
  moveRange(
    sheetId: string,
    source: SheetRange,
    targetId: string,
    target: SheetRange,
    confirm?: boolean,
  ): Promise<boolean>
  insertChart(
    sheetId: string,
    id: string,
    position: RawPosition,
    chart: FeatureJson,
  ): Promise<boolean>
}

/** Changes of pivot tables by what their cells show. */
export interface PivotAction {
  /** For the sheet: a copy that stands as far from its original as the offset says */
  createCopiedPivotTableJsons(
    table: PivotTableJsons,
    sheetId: string,
    offset: Coord,
  ): PivotTableJsons
  /** Of the records behind a value; gives the id of the sheet. */
  createPivotDetailSheet(tableId: string, row: number, col: number): Promise<string | false>
  setPivotFieldItemAttr(
    tableId: string,
    fieldId: string,
    attribute: 'order' | 'folded' | 'hidden' | 'caption',
    changes: PivotItemChanges,
  ): Promise<boolean>
  readonly setPivotCellAsItemName: RenameItem
  /**
   * The name of another field puts that field in this one's place on the `axis`. `isValuesCaption` is for the name that
   * stands for all fields with values.
   */
  setPivotCellAsFieldName(
    tableId: string,
    fieldId: string,
    axis: PivotAxisName | null,
    text: string,
    isValuesCaption?: boolean,
  ): Promise<boolean>
  readonly setPivotCellAsDataFieldName: RenameItem
  readonly setPivotCellAsFilterItem: RenameItem
  readonly setPivotCellAsSubtotalCaption: RenameItem
  readonly setPivotCellAsGrandTotalCaption: RenameTable
  readonly setPivotCellAsColumnHeaderCaption: RenameTable
  readonly setPivotCellAsRowHeaderCaption: RenameTable
}

type RenameItem = (
  tableId: string,
  fieldId: string,
  item: PivotValue | undefined,
  text: string,
) => Promise<boolean>

type RenameTable = (tableId: string, text: string) => Promise<boolean>
