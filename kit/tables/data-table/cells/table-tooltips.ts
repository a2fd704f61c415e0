/*
 * Works out tooltips from column definitions and row info: options or text for cells, the row's
 * own setting for rows, and plain text for headers.
 */
import { isRecord } from '#common/is-record.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import { memberOf, type TableColumn, type TableRow } from '../table-types.ts'
import { hasElements } from './has-elements.ts'

export interface TableTooltipsMembers {
  /** Undefined where the column has no tooltips, false where only this row has none */
  getCellTooltip(column: TableColumn, row: TableRow): TooltipValue | undefined
  getRowTooltip(row: TableRow): TooltipValue | undefined
  getHeaderTooltip(column: TableColumn): string | undefined
}

/** What is said of a row, a cell or a header under the pointer. */
export const tableTooltips = tableBehaviour<TableTooltipsMembers>({
  methods: {
    getCellTooltip(column, row) {
      // Comes before the check for disabled rows, so a column without tooltips gives undefined
      // even for a disabled row.
      if (!column.tooltip || column.useSlot) return undefined
      if (this.isItemDisabled(row)) return false
      const { tooltip } = column
      const shown = () => (column.fn ? column.fn(row, this) : memberOf(row, column.field))
      // A function makes its own content; any other truthy `tooltip` stands for what the cell
      // shows.
      const given = typeof tooltip === 'function' ? tooltip.call(this, row) : shown()
      const content = hasElements(given) ? memberOf(row, column.field) : given
      const defaults = this.cellTooltipDefaultProps
      // A record counts as tooltip options and is merged over the defaults. Anything else becomes
      // text: 0 gives "0", null gives an empty text.
      if (isRecord(content)) return deepMerge<object>(defaults, content)
      return { ...defaults, content: String(content ?? '') }
    },
    getRowTooltip(row) {
      const info = this.rowInfoOf(row)
      // A disabled row without a `disabledTooltip` falls back to its ordinary one.
      return (info?.disabled && info.disabledTooltip) || info?.tooltip
    },
    getHeaderTooltip({ headerTooltip, title }) {
      return headerTooltip === true ? title : headerTooltip || undefined
    },
  },
})
