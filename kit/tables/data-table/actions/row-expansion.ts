/*
 * Keeps which rows are unfolded and in what manner the table unfolds them. The state hangs on row
 * keys and not on indexes, so it stays with a row that moves.
 */
import { rowInfoOf } from '../rows/row-options.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { TableRow } from '../table-types.ts'

export interface RowExpansionMembers {
  /** By row key */
  expandState: Map<string, boolean>
  readonly expandType: 'basic' | 'advance' | undefined
  isRowExpanded(row: TableRow): boolean
  setRowExpand(row: TableRow, expanded: boolean): void
  toggleRowExpand(row: TableRow): void
  setDefaultRowExpand(rows: readonly TableRow[]): void
}

/** Which rows are unfolded. */
export const rowExpansion = tableBehaviour<RowExpansionMembers>({
  data: () => ({ expandState: new Map() }),
  computed: {
    expandType() {
      const { expandable } = this
      // `true` gives 'basic', an object gives its own `type`, and a falsy setting gives undefined,
      // which means that nothing unfolds.
      return typeof expandable === 'object' ? expandable.type : expandable ? 'basic' : undefined
    },
  },
  methods: {
    isRowExpanded(row) {
      // A row without an entry counts as closed.
      return this.expandState.get(this.keyOfRow(row)) === true
    },
    setRowExpand(row, expanded) {
      this.expandState.set(this.keyOfRow(row), expanded)
    },
    toggleRowExpand(row) {
      this.setRowExpand(row, !this.isRowExpanded(row))
    },
    setDefaultRowExpand(rows) {
      const { rowInfo } = this.fieldInfo
      // Only opens rows: those without the default keep the state they have.
      for (const row of rows)
        if (rowInfoOf(row, rowInfo)?.defaultExpand) this.setRowExpand(row, true)
    },
  },
})
