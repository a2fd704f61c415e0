import type { Raw, VNodeChild } from 'vue'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'

/** The caller's record. `FieldInfo` names the members that the table itself reads and writes. */
export type TableRow = object

/**
 * Where a row is: its place among the table's current rows, and in a grouped table the category's
 * key, a colon and the place in the category.
 */
export type RowIndex = number | string

/** A row that is displayed, with its place among the current rows. */
export interface RowEntry {
  readonly index: number
  readonly item: TableRow
}

/** The names of the members that the table reads and writes in the caller's rows and columns */
export interface FieldInfo {
  /** of a column: its key */
  readonly columnKey: string
  /** of a row: the caller's id */
  readonly itemKey: string
  /** of a row: its `RowInfo` */
  readonly rowInfo: string
  /** of a row: the key, written by the table */
  readonly rowKey: string
  /** of a row: the slot with its expanded content */
  readonly expandableKey: string
}

export interface RowInfo {
  /** The row looks disabled, and so do its controls. */
  readonly disabled?: boolean
  readonly disabledTooltip?: TooltipValue
  readonly tooltip?: TooltipValue
  /** The row is only selected with the option `forceSelect`. */
  readonly unselectable?: boolean
  readonly draggable?: boolean
  /** Whether other rows may be dropped into this one */
  readonly allowDrop?: boolean
  /** Classes of the row, or a record with those of its cells by field */
  readonly customClasses?: string | readonly string[] | Readonly<Record<string, ClassValue>>
  readonly defaultExpand?: boolean
  readonly defaultSelected?: boolean
}

export type SortOrder = 'ASC' | 'DESC'

/** A control in every row; "enable" is a checkbox, too. */
export type ColumnAction = 'enable' | 'checkbox' | 'radio'

/** The caller's record; the table writes the members that aren't read-only. */
export interface TableColumn {
  /** The member of the rows that the column shows; names its slots and the sorting, too. */
  readonly field?: string
  /** Names the slots of a column without a field. */
  readonly fieldKey?: string
  readonly title?: string
  hide?: boolean
  /** Keeps the column out of the menu in which columns are shown and hidden. */
  readonly hideMenuItem?: boolean
  /** "group": a heading over the columns whose `groupKey` is its field */
  readonly type?: string
  readonly groupKey?: string
  sort?: SortOrder | ''
  readonly defaultSortOrder?: SortOrder
  /** By default, only columns with an `action` can't be sorted by. */
  disableSort?: boolean
  readonly action?: ColumnAction
  /** "none": the header has a title in place of the checkbox for all rows. */
  readonly headerAction?: 'none'
  /** Whether that checkbox is ticked, and whether it stands in between */
  enableState?: boolean
  enableIndeterminate?: boolean
  /** Gives the content of a cell, and what the column is sorted by. Only tooltips hand over the table. */
  fn?(row: TableRow, table?: unknown): VNodeChild
  /** As `fn`, but markup, of which the harmless part is shown. */
  getHtml?(row: TableRow): string
  /** The column's slot draws the cells, which have no tooltip then. */
  readonly useSlot?: boolean
  /** Of the cells; true for their own text */
  readonly tooltip?: boolean | ((row: TableRow) => unknown)
  /** True for the title */
  readonly headerTooltip?: boolean | string
  /** Stands behind a small sign beside the title; true: a slot has the content. */
  readonly tip?: boolean | string
  readonly align?: 'left' | 'center' | 'right'
  readonly textSelectable?: boolean
  /** Of the header cell; `fieldClassName` is that of the cells below it. */
  readonly className?: string
  readonly fieldClassName?: string
  /** px, or a whole percentage of the table's width; the column keeps it when others are fitted. */
  readonly width?: number | string
  /** As `width`, but fitted with the others */
  readonly defaultWidth?: number | string
  /** px */
  readonly minWidth?: number | string
  /** False keeps the column off the cards. */
  readonly mobile?: boolean
  /** The column heads the cards. */
  readonly pivot?: boolean
  /** What follows the title on cards; false for nothing */
  readonly patchColon?: string | boolean
  readonly [member: string]: unknown
}

/** A column in a header with group headings; a heading holds its columns. */
export interface HeadingColumn extends TableColumn {
  readonly _isGroup: boolean
  readonly _subColumns?: readonly TableColumn[]
  readonly _colSpan: number
  readonly _rowSpan: number
}

export interface Category {
  readonly key: string
  /** in the order of the table's rows */
  readonly items: Raw<readonly TableRow[]>
  /** Whether the checkbox of its title is ticked, and whether it stands in between */
  enableState: boolean
  enableIndeterminate: boolean
}

export interface GroupInfo {
  /** The member of the rows whose value is their category */
  readonly category?: string
  /** A category that is seen for the first time shows its rows. */
  readonly defaultExpand: boolean
  readonly expandable: boolean
  readonly rowBorder: boolean
  readonly titleBorder: boolean
  readonly sortCategoryFn: (a: Category, b: Category) => number
  /** "enable": titles have a checkbox for the whole category */
  readonly action?: 'enable'
  /** The member of the rows that this checkbox sets */
  readonly actionField?: string
}

export type SelectionMode = 'none' | 'checkbox' | 'radio' | 'file-list'

/** A member of the caller's record. */
export function memberOf(record: object, name: string | undefined): unknown {
  return name === undefined ? undefined : (record as Readonly<Record<string, unknown>>)[name]
}
