import type { ComponentPublicInstance, Slots } from 'vue'
import type { Provided } from '#kit/core/provide.ts'
import type { FormController } from '#kit/forms/form/form-contract.ts'
import type { ActiveCellMembers } from './actions/active-cell.ts'
import type { ControlColumnsMembers } from './actions/control-columns.ts'
import type { RowActionsMembers } from './actions/row-actions.ts'
import type { RowExpansionMembers } from './actions/row-expansion.ts'
import type { RowClassesMembers } from './body/row-classes.ts'
import type { TableElementsMembers } from './body/table-elements.ts'
import type { TableTooltipsMembers } from './cells/table-tooltips.ts'
import type { ColumnWidthsMembers } from './columns/column-widths.ts'
import type { TableColumnsMembers } from './columns/table-columns.ts'
import type { ColumnMoveMembers } from './dragging/column-move.ts'
import type { ColumnResizeMembers } from './dragging/column-resize.ts'
import type { RowDragMembers } from './dragging/row-drag.ts'
import type { TablePagerMembers } from './pager/table-pager.tsx'
import type { RowChangesMembers } from './rows/row-changes.ts'
import type { RowIndexesMembers } from './rows/row-indexes.ts'
import type { RowPermissionsMembers } from './rows/row-permissions.ts'
import type { TableCategoriesMembers } from './rows/table-categories.ts'
import type { TableFilteringMembers } from './rows/table-filtering.ts'
import type { TableLoadingMembers } from './rows/table-loading.ts'
import type { TableRowsMembers } from './rows/table-rows.ts'
import type { TableSortingMembers } from './rows/table-sorting.ts'
import type { DefaultSelectionMembers } from './selection/default-selection.ts'
import type { KeptSelectionMembers } from './selection/kept-selection.ts'
import type { RowSelectionMembers, SelectableRowsMembers } from './selection/row-selection.ts'
import type { TableProps } from './table-props.ts'
import type { VirtualScrollMembers } from './virtual/virtual-scroll.ts'

/** What the table wants of the form around it */
export interface FormHost {
  validate(): unknown
  addFormController(controller: FormController): () => void
}

/** What the component itself adds to its behaviours */
export interface TableCore {
  readonly _i18n: (section: string, key: string) => string
  readonly form?: Provided<FormHost>
  // Gives the value of any property, or of the setting in its place, so the type is the caller's.
  // biome-ignore lint/suspicious/noExplicitAny: see above
  getTableConfigValue(property: string, fallback?: unknown): any
  /** Rows are cards. */
  readonly isMobile: boolean
  /** Whether cards are unfolded, by row key: those that are scrolled away come back as they were. */
  readonly cardStates: Map<string, boolean>
  /** Whether rows have a handle by which they are dragged */
  readonly hasDragHandle: boolean
  readonly headerBorder: 'visible' | 'hover'
  /** Automation ids of inner components, and of plain elements */
  partId(role: string): string | undefined
  elementId(role: string): string | undefined
  innerSlots(): Slots
  onScroll(event: Event): void
}

/**
 * The whole table, as its behaviours and the components inside it see it. They report events by the
 * kit's own `$emit`: that of the table only takes the events that it declares, and wouldn't fit here.
 */
export interface DataTableHost
  extends Omit<ComponentPublicInstance, '$emit'>,
    TableProps,
    TableCore,
    TableElementsMembers,
    TableColumnsMembers,
    ColumnWidthsMembers,
    ColumnResizeMembers,
    ColumnMoveMembers,
    TableRowsMembers,
    TableCategoriesMembers,
    RowChangesMembers,
    RowPermissionsMembers,
    RowIndexesMembers,
    TableSortingMembers,
    TableFilteringMembers,
    TableLoadingMembers,
    TablePagerMembers,
    SelectableRowsMembers,
    RowSelectionMembers,
    DefaultSelectionMembers,
    KeptSelectionMembers,
    RowDragMembers,
    RowExpansionMembers,
    RowActionsMembers,
    RowClassesMembers,
    TableTooltipsMembers,
    ControlColumnsMembers,
    ActiveCellMembers,
    VirtualScrollMembers {}
