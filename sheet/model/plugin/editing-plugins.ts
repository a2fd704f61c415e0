import type { Axis, Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import type { BorderChange } from '../style/border-patterns.ts'
import type { BorderList } from '../style/part-records.ts'
import type { FeatureJson, RangeJson } from '../workbook/snapshot.ts'
import type { CrossOutput } from './cross-changes.ts'
import type { RawPosition } from './drawing-position.ts'
import type { FilterCondition, FilterConditions } from './filter-records.ts'

// What commands do with plugins, each of which announces its own changes.

/** Rows that a change of a filter hides and shows. */
export interface HiddenInfo {
  readonly show?: readonly Span[]
  readonly hide?: readonly Span[]
}

export interface FilterCommands {
  createFilter(range: SheetRange, filterId: string): unknown
  enableFilter(filterId: string, hiddenInfo?: HiddenInfo): boolean
  disableFilter(filterId: string, hiddenInfo?: HiddenInfo): boolean
  updateFilterRange(
    filterId: string,
    range: SheetRange | null,
    conditions?: FilterConditions,
  ): unknown
  setFilter(
    filterId: string,
    col: number,
    condition: FilterCondition | null,
    hiddenInfo?: HiddenInfo,
  ): unknown
  createFilterView(filterId: string, range: SheetRange, name: string, isPrivate: boolean): unknown
  enableFilterView(filterId: string): unknown
  disableFilterView(filterId: string): unknown
  setFilterViewCondition(filterId: string, col: number, condition: FilterCondition | null): unknown
  updateFilterViewRange(
    filterId: string,
    range: SheetRange | null,
    conditions?: FilterConditions,
  ): unknown
  updateFilterViewName(filterId: string, name: string): unknown
  setActiveFilterView(filterId: string | null): unknown
  expandRangeByData(range: SheetRange): unknown
  /**
   * `collected` takes what an undo of the move needs. `saved` is this again when the move is undone: the `filter` of that
   * record.
   */
  notifyMoveRange(
    source: SheetRange,
    target: SheetRange,
    keepMovingPart: boolean,
    saved: unknown,
    collected: CrossOutput,
  ): void
  /** `saved` and `collected` are as for a move. */
  notifyRemoveRange(source: SheetRange, saved: unknown, collected: CrossOutput): void
}

export interface ValidationCommands {
  getValidation(validId: string): { readonly ranges: readonly SheetRange[] } | undefined
  addValidRange(validId: string, range: SheetRange): unknown
  createValidation(json: FeatureJson, range: SheetRange): unknown
  removeValidation(validId: string, range: SheetRange): unknown
}

export interface ConditionalFormatCommands {
  /** At the end where the index is none of the rules. */
  addCf(json: FeatureJson, index?: number): unknown
  removeCf(cfId: string): unknown
  updateCfRanges(cfId: string, ranges: readonly SheetRange[]): unknown
}

export interface DrawingCommands {
  insertImage(imageId: string, position: RawPosition): unknown
  resizeImage(imageId: string, position: RawPosition): unknown
  removeImage(imageId: string): unknown
  insertChart(chartId: string, position: RawPosition, chartObj: FeatureJson): unknown
  removeChart(chartId: string): unknown
  resizeChart(chartId: string, position: RawPosition): unknown
  adjustChart(chartId: string, chartObj: FeatureJson): unknown
  setChartConfig(chartId: string, name: string, args: unknown): unknown
  modifyDrawingsByInsertRowCol(axis: Axis, index: number, amount: number): unknown
  modifyDrawingsByRemoveRowCol(axis: Axis, index: number, amount: number): unknown
  modifyDrawingsByMoveRowCol(
    axis: Axis,
    start: number,
    amount1: number,
    amount2: number,
    isBackward: boolean,
  ): unknown
}

export interface FreezeCommands {
  fixedRow(count: number): unknown
  fixedCol(count: number): unknown
}

export interface HideCommands {
  /** For filters, which have hooks of their own: unlike `hideRows` it runs none. */
  setHiddenInfo(runs: readonly Span[], hidden: boolean): unknown
  hideRows(from: number, to: number): unknown
  showRows(from: number, to: number): unknown
  hideCols(from: number, to: number): unknown
  showCols(from: number, to: number): unknown
}

/** px; null gives back the usual size. A list has one size for each line, and begins anew where it is too short. */
export type LineSize = number | null | readonly (number | null)[]

export interface ResizeCommands {
  applyResizeChange(from: number, to: number, size: LineSize): unknown
}

export interface GroupCommands {
  groupRows(from: number, to: number): unknown
  groupCols(from: number, to: number): unknown
  ungroupRows(from: number, to: number): unknown
  ungroupCols(from: number, to: number): unknown
  updateGroup(axis: Axis, start: number, levels: readonly number[]): unknown
  setCollapse(
    axis: Axis,
    indexes: readonly number[],
    collapse: boolean | readonly boolean[],
  ): unknown
}

export interface MergeCommands {
  getOverlap(range: SheetRange): readonly SheetRange[]
  /** `source` says who merges them, and is handed on to hooks. */
  mergeRange(range: SheetRange, source?: string): unknown
  unmergeRange(range: SheetRange, source?: string): unknown
}

/** What becomes of merged cells where a copied block is filled in. */
export interface MergedFormatChanges {
  /** The merged cells to make, each in a list of its own. */
  readonly mergeRangeChanges?: readonly (readonly [RangeJson])[] | undefined
  /** The borders to draw where one merged cell is pasted over another. */
  readonly mergedBorders?: BorderChange[] | undefined
}

/** The content of a block of cells, as it is filled into others. */
export interface FillData {
  /** Present where it has values. */
  readonly data?: unknown
  readonly format?: CopiedFormat
  /** As in `MergedFormatChanges`. Whoever moves the cells adds them for the place that they come to. */
  mergedBorders?: MergedFormatChanges['mergedBorders']
  /** The `mergeRangeChanges` of the same */
  mergeRanges?: MergedFormatChanges['mergeRangeChanges']
}

/** How copied cells look, by row and column of the block. */
export interface CopiedFormat {
  /** Rows and columns of the merged cell that begins there. */
  readonly mergeCells?: readonly (readonly (readonly [rows: number, cols: number] | null)[])[]
  readonly border?: ({ readonly b?: BorderList | null } | null)[][]
}

/** The code of one format for all cells, or a code for each */
export type FilledFormat = string | null | readonly (readonly (string | null)[])[]

/** Where the cells to fill lie, seen from those that they continue */
export type FillDirection = 'left' | 'right' | 'up' | 'down'

/** Maps what is copied onto a larger or smaller place. */
export interface FillCommands {
  getAutofillData(range: SheetRange, isSkipped: (row: number) => boolean, source: string): FillData
  populateAutofillData(
    from: Coord,
    to: Coord,
    data: FillData,
    direction: FillDirection | undefined,
    source?: string,
  ): unknown
  fillNumberFormat(
    from: Coord,
    to: Coord,
    code: FilledFormat,
    direction: FillDirection | undefined,
    source?: string,
  ): unknown
}

export interface SortCommands {
  /** `order` has the new place of each row of the range, counted from its top. */
  applyRowOrder(order: readonly number[], range: SheetRange | RangeJson, saved?: unknown): unknown
}

/** Two neighbouring blocks change places; `data` undoes what an earlier move did to plugins. */
type MoveLines = (
  start: number,
  amount1: number,
  amount2: number,
  isBackward: boolean,
  data?: unknown,
) => unknown

export interface MoveCommands {
  readonly moveRow: MoveLines
  readonly moveCol: MoveLines
}

/** The cell that a search moved to, and its place among the `total` cells that were found on all sheets */
export interface FoundInWorkbook {
  readonly sheetId: string
  readonly match: Coord | undefined
  readonly index: number
  readonly total: number
}

export interface SearchCommands {
  isSearching(): boolean
  getSearchingResult(): readonly Coord[]
  getSearchCount(): { readonly total: number; readonly index: number }
  getFirstResult(): Coord | undefined
  getLastResult(): Coord | undefined
  /** Undefined beyond the last one of the sheet. */
  moveSearchResult(direction: 'prev' | 'next'): Coord | undefined
  /** Like `moveSearchResult`, and on through the sheets of the list, from one end to the other. */
  moveAmong(ids: readonly string[], direction: 'prev' | 'next', startId: string): FoundInWorkbook
}
