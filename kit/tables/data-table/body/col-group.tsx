import { type FunctionalComponent, h } from 'vue'
import { memberOf, type TableColumn } from '../table-types.ts'

interface ColGroupProps {
  columns: readonly TableColumn[]
  /** The member of a column that is its key */
  columnIdField: string
  /** For the body: takes the widths of `colsData`. In the header, `columnWidths` sets them itself. */
  followHeadColGroup?: boolean
  /** px, by column key */
  colsData?: Readonly<Record<string, string>>
}

/** The columns of a table element. A component, so that new widths draw nothing but this. */
export const ColGroup: FunctionalComponent<ColGroupProps> = props =>
  h(
    'colgroup',
    props.columns.map(column => {
      const key = String(memberOf(column, props.columnIdField))
      return h('col', {
        key,
        name: key,
        width: props.followHeadColGroup ? props.colsData?.[key] : undefined,
      })
    }),
  )
ColGroup.props = {
  columns: { type: Array, required: true },
  columnIdField: { type: String, required: true },
  followHeadColGroup: Boolean,
  colsData: Object,
}
