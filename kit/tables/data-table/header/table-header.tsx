import type { VNode } from 'vue'
import { ColGroup } from '../body/col-group.tsx'
import { TableHeaderCell } from '../cells/header-cell.tsx'
import type { DataTableHost } from '../table-host.ts'
import type { HeadingColumn, TableColumn } from '../table-types.ts'
import { columnMenu } from './column-menu.tsx'

/** The table around the rows has the role "none", which takes their own role from them, too. */
const rowRole = { role: 'row' }

/** The header is a table of its own above the scrolling rows, whose columns follow its widths. */
export function tableHeader(table: DataTableHost): VNode {
  const { isGroupHeading, secondColumnRow, hasGroupHeader, headerBorder } = table
  const firstRow = isGroupHeading ? table.firstColumnRow : table.currentVisibleColumns
  return (
    <div class={['v-table-header', `border-${headerBorder}`, { 'group-header': hasGroupHeader }]}>
      <div class="v-table-header-scroller" ref="header-scroller">
        <table ref="header" role="none" orli-id={table.elementId('header')}>
          <ColGroup columns={table.activeColumns} columnIdField={table.fieldInfo.columnKey} />
          <thead class="v-table-thead" role="none">
            <tr class={['row', { 'first-column-row': isGroupHeading }]} {...rowRole}>
              {firstRow.map((column, position) => headerCell(table, column, position))}
            </tr>
            {secondColumnRow.length > 0 && (
              <tr class="row second-column-row" {...rowRole}>
                {secondColumnRow.map((column, position) => headerCell(table, column, position))}
              </tr>
            )}
          </thead>
        </table>
      </div>
      <div class="hd-menu-btn-wrapper">{columnMenu(table)}</div>
    </div>
  )
}

function headerCell(
  table: DataTableHost,
  column: TableColumn & Partial<HeadingColumn>,
  position: number,
): VNode {
  const key = table.keyOfColumn(column)
  const isHeading = column._isGroup === true
  const lastBelow = column._subColumns?.at(-1)
  // The edge of a heading is that of its last column.
  const resizedKey = lastBelow ? table.keyOfColumn(lastBelow) : key
  const cell = {
    column,
    columnKey: key,
    cindex: position,
    // Hosts know these ids, which begin anew in the second row of a grouped header.
    cellId: table.elementId(`th-${position}`),
    slotName: table.getFieldSlotName(column),
    tooltip: table.getHeaderTooltip(column),
    isActionDisabled: column.action !== undefined && table.isHeadActionDisabled(column),
    disableSort: table.isColumnDisableSort(column),
    sorting: table.isColumnSorting(column),
    class: headerCellClasses(table, column, position),
    colspan: column._colSpan ?? 1,
    rowspan: column._rowSpan ?? 1,
    onActionChange: () => table.headAction(column),
    onSort: () => table.onSort(column),
    onFocusin: () => table.activateHead(column),
    onMousemove: (event: MouseEvent) => table.onHeaderCellMouseMove(column, resizedKey, event),
    onMousedown: (event: MouseEvent) =>
      table.onHeaderCellMouseDown(column, resizedKey, position, event),
  }
  // A heading and a column may have the same key.
  return (
    <TableHeaderCell key={`${key}${isHeading}`} {...cell}>
      {{ ...table.innerSlots() }}
    </TableHeaderCell>
  )
}

function headerCellClasses(table: DataTableHost, column: TableColumn, position: number): unknown[] {
  const key = table.keyOfColumn(column)
  /** The heading above a cell of the second row */
  const group = table.firstColumnRow.find(heading => heading._subColumns?.includes(column))
  return [
    {
      'cell-first': position === 0 && !group,
      'is-draggable': table.hasDragHandle,
      'text-selectable': column.textSelectable,
      'last-th-cell': table.lastVisibleColumnId.includes(key),
      'disable-sort': table.isColumnDisableSort(column),
      sorting: column.sort,
      group: column._isGroup,
      'last-th-visible-sec-row-cell': group?._subColumns?.at(-1) === column,
    },
    column.align && `cell-${column.align}`,
    column.className,
  ]
}
