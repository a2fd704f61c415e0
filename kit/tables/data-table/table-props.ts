import type { Component, ExtractPropTypes, PropType } from 'vue'
import { consoleError } from '#kit/core/console.ts'
import type { TooltipProps } from '#kit/core/tooltip/tooltip-options.ts'
import type {
  PageSizeChoice,
  PaginationBreakpoints,
  TotalTextMode,
} from '../pagination/pagination-props.ts'
import type { FieldInfo, GroupInfo, SelectionMode, TableColumn, TableRow } from './table-types.ts'
import { virtualScrollProps } from './virtual/virtual-scroll-props.ts'

export interface HeaderOptions {
  readonly hidden?: boolean
  /** "hover": the lines between header cells only show under the pointer. */
  readonly border?: 'visible' | 'hover'
}

export interface PagingOptions {
  /** The pager switches pages. */
  readonly switchPage?: boolean
  /** "pagination": the table cuts its local rows into pages itself. */
  readonly data?: string
}

export interface ExpandOptions {
  /** "basic": the cells unfold; "advance": another row comes below. */
  readonly type: 'basic' | 'advance'
}

export interface DraggableOptions {
  /** Rows may land above or below others. */
  readonly allowReorder?: boolean
  /** Rows may land inside others. */
  readonly allowRowDrop?: boolean
  /** Drop zones of the same name take the rows, too. */
  readonly draggingId?: string
  readonly showIcon?: 'always' | 'hover' | 'never'
  /** `onDragEnter`, `onDragOver`, `onDragOut` and `onDrop` are called during a drag (`askDragHook`). */
  readonly [hook: string]: unknown
}

export interface CardFolding {
  readonly defaultExpanded?: boolean
  /** The description folds away with the fields. */
  readonly containDesc?: boolean
}

export type CardAlignment = 'adaptive' | 'horizontal' | 'vertical'

export interface CardAlignmentOptions {
  readonly strategy?: CardAlignment
  readonly breakpoint?: string
}

/** Asks for rows; the names of the sort members are the caller's. */
export type RequestRows = (request: Readonly<Record<string, unknown>>) => PromiseLike<unknown>

/** Refuses a step with false, or a promise of it; anything else lets it go on. */
type Hook<Question> = (question: Question) => unknown

interface Dirty {
  /** Whether rows differ from what they were when they came; takes a look at every row */
  readonly isDirty: () => boolean
}

const hook = <Question>() => Function as PropType<Hook<Question>>
const optionalCount = [Number, String] as PropType<number | string>

export const tableProps = {
  columns: { type: Array as PropType<readonly TableColumn[]>, required: true as const },
  /** Null where the rows are still to come */
  currentData: { type: Array as PropType<readonly TableRow[] | null>, default: () => [] },
  data: Function as PropType<RequestRows>,
  total: Number,
  /** The members of a response that hold the total and the rows, such as "data.items" */
  responseParamsName: {
    type: Object as PropType<{ readonly total?: string; readonly results?: string }>,
    default: () => ({ total: 'total', results: 'items' }),
  },
  /** The members of a request that tell the sorting */
  sortInfoKey: {
    type: Object as PropType<{ readonly by: string; readonly order: string }>,
    default: () => ({ by: 'sort_by', order: 'sort_direction' }),
  },
  /** "local": the table sorts; "custom": the owner does, on "sort"; anything else: a new request */
  sortMethod: { type: String, default: 'local' },
  /** Deprecated, like `isCustomSort`: use `sortMethod`. */
  isLocalSort: { type: Boolean, default: true },
  isCustomSort: Boolean,
  localSortFunc: Function as PropType<
    (column: TableColumn) => ((a: TableRow, b: TableRow) => number) | undefined
  >,
  beforeSort: hook<Dirty & { readonly column: TableColumn | undefined }>(),
  /** The last selected row is in view again after sorting. */
  autoScrollVisibleWhenSort: { type: Boolean, default: true },
  /** True: the pager switches pages, and the rows of each come from outside. */
  pagination: { type: [Boolean, Object] as PropType<boolean | PagingOptions>, default: false },
  /** From 1 */
  pageNum: { type: Number, default: 1 },
  pageSize: { type: Number, default: 10 },
  /** The page sizes to choose from; a boolean gives no choice. */
  itemsPerPage: {
    type: [Boolean, Array] as PropType<boolean | readonly PageSizeChoice[]>,
    default: false,
  },
  beforeSwitchPage: hook<Dirty & { readonly pageNumber: number; readonly pageSize: number }>(),
  /** "sticky-scroll": hidden while the rows scroll down; "border-cover": only a line in its place */
  showPagingBar: {
    type: [Boolean, String] as PropType<boolean | 'sticky-scroll' | 'border-cover'>,
    default: true,
  },
  showTotal: { type: Boolean, default: true },
  hideRefreshBtn: Boolean,
  beforeRefresh: hook<Dirty>(),
  totalTextMode: { type: String as PropType<TotalTextMode | 'auto'>, default: 'auto' },
  totalTextFormat: {
    type: Object as PropType<Partial<Record<TotalTextMode, string>>>,
    default: () => ({}),
  },
  /** These four replace the numbers that the table works out for the text of its pager. */
  pageStart: optionalCount,
  pageEnd: optionalCount,
  selectedCount: optionalCount,
  filteredCount: optionalCount,
  /** By default `mobileBreakpoint` where that is a boolean, else the pager's own breakpoints */
  paginationBreakpoint: {
    type: [Object, Boolean] as PropType<PaginationBreakpoints | boolean>,
    default: undefined,
  },
  /** "spin" covers the table, "refresh" only turns the pager's button. */
  loadingType: {
    type: [String, Object] as PropType<string | Readonly<Record<string, unknown>>>,
    default: 'spin',
  },
  loadingText: String,
  emptyText: String,
  /** Gives the rows to show in place of all. */
  onFilter: Function as PropType<(options: Readonly<Record<string, unknown>>) => unknown>,
  /** True hides the header. */
  header: {
    type: [Boolean, Object] as PropType<boolean | HeaderOptions>,
    default: () => ({ hidden: false, border: 'visible' }),
  },
  /** Deprecated: use `header`. */
  hideHeader: Boolean,
  /** True or "sticky": the header has a menu in which columns are shown and hidden. */
  enableHdMenu: { type: [Boolean, String], default: true },
  columnMoveable: Boolean,
  selectionMode: {
    type: String as PropType<SelectionMode>,
    default: 'none',
    validator: isKnownSelectionMode,
  },
  /** Changes what the table has made of the column whose boxes select rows. */
  selectionModeColumn: { type: Object as PropType<Partial<TableColumn>>, default: () => ({}) },
  /** The indexes of rows; true selects those whose `RowInfo` says so, else the first */
  defaultSelected: {
    type: [Boolean, Array, Number, String] as PropType<
      boolean | number | string | readonly (number | string)[]
    >,
    default: false,
  },
  customRowClasses: { type: Array as PropType<readonly string[]>, default: () => [] },
  expandable: { type: [Boolean, Object] as PropType<boolean | ExpandOptions>, default: false },
  autoRowHeight: Boolean,
  groupTable: Boolean,
  groupInfo: { type: Object as PropType<Partial<GroupInfo>>, default: () => ({}) },
  fieldInfo: {
    type: Object as PropType<FieldInfo>,
    default: () => ({
      columnKey: '_id',
      itemKey: 'id',
      rowInfo: '_rowInfo',
      rowKey: '_key',
      expandableKey: '_expandableKey',
    }),
  },
  /** Gives the rows after a drop. */
  customActionOnValidDrop: Function as PropType<
    (rows: readonly TableRow[], states: unknown) => readonly TableRow[]
  >,
  /** The slot "cover" is shown above the table. */
  hasCover: Boolean,
  mobileRowCollapsible: {
    type: [Boolean, Object] as PropType<boolean | CardFolding>,
    default: true,
  },
  mobileFieldAlignment: {
    type: [String, Object] as PropType<CardAlignment | CardAlignmentOptions>,
    default: 'adaptive',
  },
  /** Rows are cards at this breakpoint and below, or always, or never. */
  mobileBreakpoint: { type: [String, Boolean] as PropType<string | boolean>, default: undefined },
  cellTooltipDefaultProps: {
    type: Object as PropType<TooltipProps & Record<string, unknown>>,
    default: () => ({}),
  },
  activeAdaptiveScrollbar: { type: Boolean, default: true },
  /** The actions at the end of a row always show, not only under the pointer. */
  hoverActionKeepActivate: Boolean,
  /** What a row is: an element's name, a component, or a function that gives either. */
  defaultBodyRow: {
    type: [String, Object, Function] as PropType<string | Component | (() => string | Component)>,
    default: 'tr',
  },
  /** Several rows may be selected, whatever the selection mode. */
  multipleSelected: Boolean,
  isDraggable: { type: [Boolean, Object] as PropType<boolean | DraggableOptions>, default: false },
  /** More properties for what floats beside the pointer while rows are dragged */
  getDraggingGhostProps: Function as PropType<
    (
      field: string | undefined,
      row: TableRow | undefined,
      index: number,
    ) => Readonly<Record<string, unknown>> | undefined
  >,
  ...virtualScrollProps,
}

export type TableProps = Readonly<ExtractPropTypes<typeof tableProps>>

/** The sorted field and its order, under the names that `sortInfoKey` gives them */
export type SortInfo = Readonly<Record<string, string>>

const selectionModes: readonly unknown[] = [
  'none',
  'checkbox',
  'radio',
  'file-list',
] satisfies SelectionMode[]

function isKnownSelectionMode(mode: unknown): boolean {
  // What apps used to write
  if (mode === 'normal') {
    consoleError('selection mode property should used `none` instead of `normal`')
  }
  return selectionModes.includes(mode)
}
