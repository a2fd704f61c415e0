import { type FunctionalComponent, h } from 'vue'
import type { DataTableHost } from '../table-host.ts'

interface ColGroupProps {
  table: DataTableHost
  /** Takes the widths that the columns have in the header. */
  followHeadColGroup?: boolean
}

/** The columns of a table element. A component, so that new widths draw nothing but this. */
export const ColGroup: FunctionalComponent<ColGroupProps> = ({ table, followHeadColGroup }) =>
  h(
    'colgroup',
    table.activeColumns.map(column => {
      const key = table.keyOfColumn(column)
      return h('col', { key, name: key, width: followHeadColGroup && table.colsData[key] })
    }),
  )
ColGroup.props = { table: { type: Object, required: true }, followHeadColGroup: Boolean }
