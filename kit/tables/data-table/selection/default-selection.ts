import { nextTick, toRaw } from 'vue'
import { $emit } from '#kit/core/events/registry.ts'
import { rowInfoOf } from '../rows/row-options.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { RowIndex, TableRow } from '../table-types.ts'
import type { SelectedRows } from './row-selection.ts'

export interface DefaultSelectionMembers {
  /**
   * Selects what the prop `defaultSelected` names. If that is true: the rows that ask for it in their own settings, or else
   * the first that can be selected.
   */
  defaultSelect(): void
  /** Also selects rows that can't be selected by hand. */
  selectByDefault(indexes: readonly RowIndex[]): void
  selectDefaultAfterRender(): Promise<void>
  /** For apps: whether the row asks for it in its own settings. */
  isRowDefaultSelected(index: RowIndex): boolean
  /** Reports rows that were selected together as if they had been clicked one after the other. */
  tellOfEach(clicked: ReadonlySet<RowIndex>): void
}

/** Selects the rows that the owner wants selected from the start. */
export const defaultSelection = tableBehaviour<DefaultSelectionMembers>({
  watch: {
    defaultSelected(): void {
      void this.selectDefaultAfterRender()
    },
  },
  methods: {
    async selectDefaultAfterRender() {
      if (this.defaultSelected === false) return
      await nextTick()
      if (!this.isEmpty) this.defaultSelect()
    },
    defaultSelect() {
      const { defaultSelected } = this
      this.clearSelection()
      if (defaultSelected === true) {
        const all = this.getAllRange()
        const find = this.rowFinder()
        const { rowInfo } = this.fieldInfo
        const flagged = all.filter(index => rowInfoOf(find(index), rowInfo)?.defaultSelected)
        const first =
          flagged.length === 0
            ? all.find(index => !rowInfoOf(find(index), rowInfo)?.unselectable)
            : undefined
        if (first === undefined) this.selectByDefault(flagged)
        else this.clickRow(first)
      } else if (this.innerMultipleSelected) {
        this.selectByDefault([defaultSelected].flat() as RowIndex[])
      } else if (typeof defaultSelected === 'number' || typeof defaultSelected === 'string') {
        this.clickRow(defaultSelected)
      }
    },
    selectByDefault(indexes) {
      const last = indexes.at(-1)
      if (last === undefined) return
      const selectable = new Set(this.selectableOf(indexes))
      for (const index of indexes) {
        if (!selectable.has(index)) this.forceSelectedItems.add(index)
      }
      this.changeSelection(selection => {
        for (const index of indexes) selection.add(index)
      })
      this.lastSelectIndex = last
      this.lastSelectRangeIndex = last
      this.ensureRowVisible(last)
      this.tellOfEach(new Set(indexes))
    },
    tellOfEach(clicked) {
      if (!this.innerMultipleSelected) {
        $emit(this, 'rowclick', this.getPayload())
        return
      }
      const selection = [...toRaw(this.selectIndexes)]
      const rows = this.getRows(selection)
      for (const [place, index] of selection.entries()) {
        if (clicked.has(index)) $emit(this, 'rowclick', firstSelected(selection, rows, place + 1))
      }
    },
    isRowDefaultSelected(index) {
      return Boolean(this.rowInfoOf(this.rawRow(index))?.defaultSelected)
    },
  },
})

/**
 * The lists are copied only when the owner reads them: a thousand rows that are selected together make a
 * thousand reports, of which it may want the last alone.
 */
function firstSelected(
  selection: readonly RowIndex[],
  rows: readonly (TableRow | undefined)[],
  count: number,
): SelectedRows {
  return {
    get indexes() {
      return selection.slice(0, count)
    },
    get rows() {
      return rows.slice(0, count)
    },
  }
}
