import type {
  CommentController,
  CommentEdit,
  ReplyJson,
} from '../../model/control/comments/comment-controller.ts'
import type { PivotTableCopies } from '../../model/control/workbook/copy-pivot-table.ts'
import type { LinkEntries } from '../../model/control/workbook/workbook-controller.ts'
import type { DrawingPosition, RawPosition } from '../../model/plugin/drawing-position.ts'
import type {
  FillData,
  FillDirection,
  FilledFormat,
  HiddenInfo,
  LineSize,
} from '../../model/plugin/editing-plugins.ts'
import type { FilterCondition, FilterConditions } from '../../model/plugin/filter-records.ts'
import type { LinkContent } from '../../model/plugin/hyperlink.ts'
import type {
  AppliedChanges,
  CrossRestoreData,
  RestoreData,
} from '../../model/plugin/restore-data.ts'
import type { StyleType } from '../../model/style/cell-style-setters.ts'
import type { RuleJson, RuleProps } from '../../model/workbook/access.ts'
import type { SheetCommentJson } from '../../model/workbook/sheet-comment.ts'
import type {
  FeatureJson,
  HyperlinkJson,
  RangeJson,
  SheetTabJson,
  WorksheetContent,
} from '../../model/workbook/snapshot.ts'
import type { DatetimeGrouping } from '../../pivot/cache/datetime-grouping.ts'
import type { LevelItems } from '../../pivot/grouping/apply-datetime-grouping.ts'
import type { ManualGrouping } from '../../pivot/grouping/apply-manual-grouping.ts'
import type { GroupItems } from '../../pivot/grouping/grouped-items.ts'
import type { LevelPositions } from '../../pivot/grouping/level-placing.ts'
import type {
  DataFieldJson,
  PivotAttrChanges,
  PivotCacheJson,
  PivotCaptionKind,
  PivotFilter,
  PivotItemChanges,
  PivotTableJson,
  RangeGrouping,
} from '../../pivot/pivot-json.ts'
import type { PlaceAxis } from '../../pivot/table/field-layout.ts'
import type { PivotItemAttr } from '../../pivot/table/pivot-field.ts'
import type { Axis, Coord } from '../../range/coord.ts'

/** [row, column, value] */
export type CellEntry<Value = unknown> = readonly [row: number, col: number, value: Value]
/** [row or column, value] */
export type LineEntry<Value = unknown> = readonly [index: number, value: Value]

type Cells<Value = unknown> = readonly CellEntry<Value>[]
type Lines = readonly LineEntry[]

/** Where a drawing stands. May come unchecked from others: it is checked when the record runs. */
export type GivenPosition = DrawingPosition | RawPosition

/** `id` is the sheet's. */
type OfSheet<Fields = object> = { readonly id: string } & Readonly<Fields>
/** `source` tells where a change comes from, such as "edit" or "paste". */
type OfCells<Fields = object> = OfSheet<{ range: RangeJson; source?: string } & Fields>
/**
 * With `overwrite` nothing of the cells' old style is kept. Left out, it holds for number formats alone. Without a
 * `source`, styles and values count as somebody else's change.
 */
type Styled = OfSheet<{ changes: Cells; overwrite?: boolean; source?: string }>
/** `revert` is what `overwrite` is for cells. `cellChanges` are the cells that get a value of their own. */
type StyledLines = OfSheet<{
  type: Lowercase<StyleType>
  changes: Lines
  revert?: boolean
  cellChanges?: Cells
  source?: string
}>

/** Rows or columns, from the first to the last */
type Span = OfSheet<{ from: number; to: number }>
/** `refIndex`: the line whose look new ones take; `data` brings back removed ones. */
type Altered = OfSheet<{
  index: number
  amount: number
  refIndex?: number
  data?: RestoreData | null
}>
/**
 * Two neighbouring blocks of lines change places: `amount1` lines from `start` on, and the `amount2` behind them.
 * `isBackward` tells that the second block was moved, and `data` brings back what a move that is undone has changed.
 */
type Moved = OfSheet<{
  start: number
  amount1: number
  amount2: number
  isBackward: boolean
  data?: unknown
}>

type Filtered<Fields = object> = OfSheet<{ filterId: string } & Fields>
type FilteredRange = Filtered<{ range: RangeJson | null; conditions?: FilterConditions }>
type Image<Fields = object> = OfSheet<{ imageId: string } & Fields>
type Chart<Fields = object> = OfSheet<{ chartId: string } & Fields>

type Comments = CommentController
type Authored<Fields> = { readonly author: number } & Readonly<Fields>
type Thread = Authored<{ threadId: string; authorName?: string }>

/** `scope` is a sheet's id; without one the whole workbook has the name. */
type Named<Fields = object> = Readonly<{ name: string; scope?: string | null } & Fields>

type OfTable<Fields> = { readonly tableId: string } & Readonly<Fields>
type OfField<Fields> = OfTable<{ fieldId: string } & Fields>
type TableWithData = { readonly table: PivotTableJson; readonly cache: PivotCacheJson }
type ItemAttrs = OfField<{ changes: PivotItemChanges }>

/**
 * Each command by its name, with what its record holds. Who makes, runs, undoes or sends records
 * takes the types from here.
 */
export interface CommandMap
  extends Record<Lowercase<StyleType>, Styled>,
    Record<`${'row' | 'col'}_style`, StyledLines>,
    Record<`${'insert' | 'remove'}_${Axis}`, Altered>,
    Record<`move_${Axis}`, Moved>,
    Record<`${'hide' | 'show'}_${Axis}s`, Span>,
    PivotCommandMap {
  compound: { readonly actions: readonly CommandRecord[] }

  /** `nfRefs` has for each cell 0, or the place of its number format in `nfs` from 1. */
  value: OfSheet<{
    changes: Cells
    source?: string
    nfRefs?: readonly number[]
    nfs?: readonly string[]
  }>
  note: OfSheet<{ changes: Cells<string | null> }>
  global_style: OfSheet<{
    type: Lowercase<StyleType>
    value: unknown
    revert?: boolean
    rowChanges?: Lines
    colChanges?: Lines
    cellChanges?: Cells
    source?: string
  }>
  merge: OfCells
  unmerge: OfCells
  unmerge_overlaps: OfCells
  clear_range_data: OfCells
  /** What hangs on the cells, such as notes and links. Merged cells are parted, too, unless `clearMerge` is false. */
  clear_range_related: OfCells<{ clearMerge?: boolean }>
  /** Goes on with the series in the block towards the `direction`. Without one, the block is only repeated. */
  populate_autofill_data: OfCells<{ data: FillData; direction?: FillDirection }>
  /** A filter that ends right above takes the cells in, unless `expandFilter` is false. */
  paste_autofill_data: OfCells<{ data: FillData; expandFilter?: boolean }>
  autofill_number_format: OfCells<{ fc: FilledFormat; direction?: FillDirection }>
  /** `rowOrder` has the new place of each row of the range. */
  sort: OfCells<{ rowOrder: readonly number[]; applyData?: unknown }>
  /** With `applyData` references are put back to what it says, instead of moving along. */
  move_range: OfSheet<{
    srcRange: RangeJson
    targetRange: RangeJson
    clearMerge?: boolean
    applyData?: AppliedChanges | null
  }>
  /** With `keepMovingPart` a reference that holds one edge of the cells follows that edge. */
  move_formula_range: OfSheet<{
    srcRange: RangeJson
    targetSheetId: string
    targetRange: RangeJson
    keepMovingPart: boolean
    applyData?: AppliedChanges | null
  }>
  remove_formula_range: OfSheet<{ srcRange: RangeJson; applyData?: AppliedChanges | null }>

  resize_row: Span & { readonly height: LineSize }
  resize_col: Span & { readonly width: LineSize }
  /** How many rows or columns are frozen; 0 for none */
  fix_row: OfSheet<{ row: number }>
  fix_col: OfSheet<{ col: number }>
  group: Span & { readonly type: Axis }
  ungroup: Span & { readonly type: Axis }
  update_group: OfSheet<{ type: Axis; from: number; levels: readonly number[] }>
  set_collapse: OfSheet<{
    type: Axis
    index: readonly number[]
    collapse: boolean | readonly boolean[]
  }>
  set_worksheet_rtl: OfSheet<{ rtl: boolean }>

  create_filter: Filtered<{ range: RangeJson }>
  enable_filter: Filtered<{ hiddenInfo?: HiddenInfo }>
  disable_filter: Filtered<{ hiddenInfo?: HiddenInfo }>
  set_filter: Filtered<{ col: number; condition: FilterCondition | null; hiddenInfo?: HiddenInfo }>
  update_filter_range: FilteredRange
  expand_filter_range: OfSheet<{ range: RangeJson }>
  create_filter_view: Filtered<{ range: RangeJson; name: string; isPrivate: boolean }>
  enable_filter_view: Filtered
  disable_filter_view: Filtered
  set_filter_view_condition: Filtered<{ col: number; condition: FilterCondition | null }>
  update_filter_view_range: FilteredRange
  update_filter_view_name: Filtered<{ name: string }>
  set_active_filter_view: OfSheet<{ filterId: string | null }>

  add_validation_range: OfSheet<{ validId: string; range: RangeJson }>
  /** Here `range` is a label, as in formulas: "B2:D5". So are the `ranges` of `update_cf_ranges`. */
  create_validation: OfSheet<{ validation: FeatureJson; range: string }>
  remove_validation: OfSheet<{ validId: string; range: string }>
  remove_all_validation: OfSheet<{ range: RangeJson }>
  create_cf: OfSheet<{ cf: FeatureJson; index?: number }>
  remove_cf: OfSheet<{ cfId: string }>
  update_cf_ranges: OfSheet<{ cfId: string; ranges: readonly string[] }>

  insert_image: Image<{ position: GivenPosition }>
  resize_image: Image<{ position: GivenPosition }>
  remove_image: Image
  insert_chart: Chart<{ position: GivenPosition; chartObj: FeatureJson }>
  resize_chart: Chart<{ position: GivenPosition }>
  remove_chart: Chart
  adjust_chart: Chart<{ chartObj: FeatureJson }>
  /** `name` is that of a command of the chart. */
  set_chart_config: Chart<{ name: string; args: unknown }>
  /**
   * Has the drawings follow rows or columns that the next record inserts, removes or moves. Those records don't do
   * it themselves.
   */
  modify_drawings_by_insert: OfSheet<{ type: Axis; index: number; amount: number }>
  modify_drawings_by_remove: OfSheet<{ type: Axis; index: number; amount: number }>
  modify_drawings_by_move: OfSheet<{
    type: Axis
    start: number
    amount1: number
    amount2: number
    isBackward: boolean
  }>
  add_internal_link: OfSheet<{ json: HyperlinkJson }>
  update_internal_link: OfSheet<{ json: LinkContent }>
  remove_internal_link: OfSheet<{ linkId: string }>

  /** Commands with "local" are what a person does here: the comment gets its id, time and state when they run. */
  create_comment_local: Authored<{ config: Parameters<Comments['createComment']>[1] }>
  reply_comment_local: Authored<{ config: Parameters<Comments['replyComment']>[1] }>
  reopen_comment_local: Thread
  resolve_comment_local: Thread
  /** Null in place of a text removes the thread or the reply. */
  edit_comment_local: Authored<{ threadId: string; replyId: string; text: string | null }>
  create_comment: { readonly json: SheetCommentJson }
  reply_comment: { readonly json: ReplyJson }
  reopen_comment: { readonly json: ReplyJson }
  resolve_comment: { readonly json: ReplyJson }
  edit_comment: { readonly json: CommentEdit }
  paste_comment: { readonly jsonArray: readonly SheetCommentJson[] }
  clear_comment: { readonly jsonArray: readonly SheetCommentJson[] }

  create_define: Named<{ value: string }>
  remove_define: Named
  modify_define: Named<{ change: { readonly name: string; readonly value: string } }>
  create_rule: { readonly rule: RuleJson }
  update_rule: { readonly ruleId: string; readonly props: Partial<RuleProps> }
  remove_rule: { readonly ruleId: string }
  update_external_links: { readonly entry: LinkEntries }
  remove_external_links: { readonly linkIds: readonly string[] }

  /** New sheets get their id and title by the server. Until then these are requests, and `titleTpl` a wish. */
  'worksheet.create': {
    readonly id?: string
    readonly pos: number
    readonly title?: string
    readonly titleTpl?: string
    readonly tabColor?: string
    readonly content?: WorksheetContent
  }
  'worksheet.create_with_data': {
    readonly titleTpl: string
    readonly content: WorksheetContent
    readonly pos: number
    readonly tabColor?: string
  }
  'worksheet.create_pivot_table': {
    readonly id?: string
    readonly pos: number
    readonly title?: string
    readonly titleTpl?: string
    readonly cacheJson: PivotCacheJson
    readonly tableJson: PivotTableJson
  }
  'worksheet.dup': OfSheet<{
    pos: number
    title: string
    newId?: string
    pivotTableIdMapping?: PivotTableCopies
  }>
  'worksheet.undelete': OfSheet<{ pos?: number; info?: SheetTabJson; content?: WorksheetContent }>
  /** `includeSnapshotData`: whoever undoes it has the content already. */
  'worksheet.delete': OfSheet<{ includeSnapshotData?: boolean }>
  /**
   * `restored` is for an undo: the texts that named the title that the sheet gives up before it had that, as
   * `collectWaitingReferences` has found them.
   */
  'worksheet.rename': OfSheet<{ title: string; restored?: CrossRestoreData }>
  'worksheet.set_order': { readonly order: readonly string[] }
  'worksheet.set_hidden': OfSheet<{ hidden: boolean }>
  'worksheet.set_color': OfSheet<{ color: string }>
}

/** What the pivot tables of a workbook do themselves */
interface PivotCommandMap extends Record<`set_pivot_field_item_${PivotItemAttr}`, ItemAttrs> {
  pivot_compound: { readonly actions: readonly CommandRecord[] }
  create_pivot_table: TableWithData
  update_pivot_table: TableWithData
  delete_pivot_table: OfTable<object>
  move_pivot_table: OfTable<{ sheetId: string; coord: Readonly<Coord> }>
  set_pivot_table_caption: OfTable<{ key: PivotCaptionKind; value: string | null }>
  /**
   * `axis` null takes the field off; `position` -1 is the end. `coordShift` moves the table, and `filterUpdate` becomes
   * the filter of the field: an undo brings back both by them.
   */
  move_pivot_axis_field: OfField<{
    axis: PlaceAxis | null
    position: number
    coordShift?: Readonly<Coord> | null
    filterUpdate?: PivotFilter | null
  }>
  insert_pivot_data_field: OfField<{ position: number; json?: Partial<DataFieldJson> }>
  move_pivot_data_field: OfTable<{ dataFieldId: string; position: number }>
  remove_pivot_data_field: OfTable<{ dataFieldId: string }>
  set_pivot_field_attr: OfField<{ changes: PivotAttrChanges }>
  set_pivot_data_field_attr: OfTable<{ dataFieldId: string; changes: PivotAttrChanges }>
  group_pivot_field_item: OfTable<{ changes: readonly ManualGrouping[] }>
  ungroup_pivot_field_item: OfTable<{ changes: readonly ManualGrouping[] }>
  set_pivot_field_number_group: OfField<{ changes: RangeGrouping | null; itemsInfo?: GroupItems }>
  set_pivot_field_datetime_group: OfField<{
    changes: Partial<DatetimeGrouping> | null
    positions: LevelPositions | null
    autoFold: boolean
    itemsInfo?: LevelItems | null
  }>
}

export type CommandName = keyof CommandMap
export type PivotCommandName = keyof PivotCommandMap

/** A change of a workbook as plain data, which can be stored, sent and run again */
export type CommandRecord<Name extends CommandName = CommandName> = {
  [One in Name]: { readonly cmd: One } & CommandMap[One]
}[Name]
