import { nextTick, reactive, toRaw } from 'vue'
import { $emit } from '#kit/core/events/registry.ts'
import { categoryIndex } from '../rows/categories.ts'
import { isCellHidden, isControlDisabled } from '../rows/row-options.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import {
  type Category,
  memberOf,
  type RowIndex,
  type TableColumn,
  type TableRow,
} from '../table-types.ts'

/** Whether the boxes of a column are ticked; "some": others aren't. */
export type TickedState = 'all' | 'some' | 'none'

type IndexedEntry = readonly [index: RowIndex, row: TableRow]

export interface ControlColumnsMembers {
  /** A row's own control was used. `place` is that among all rows, or among those of the category. */
  itemAction(
    value: unknown,
    event: unknown,
    place: number,
    row: TableRow,
    column: TableColumn,
    category?: Category,
  ): void
  /** The checkbox of the header was used. */
  headAction(column: TableColumn): void
  setHeadState(column: TableColumn): void
  /** Sets the heads of all columns: there are other rows, or other columns. */
  sumUpBoxes(): void
  isHeadActionDisabled(column: TableColumn): boolean
  tickedStateOf(column: TableColumn, rows: Iterable<IndexedEntry>): TickedState
  /** Only for the column that the heads of categories have a box for; any other changes nothing. */
  setCategoryEnableState(column: TableColumn, category: Category): void
  setCategoriesEnableState(column: TableColumn): void
  /** The boxes that sum up the selection follow it. */
  showSelectionInBoxes(): void
}

/** Columns with a checkbox or a radio button in every row, and a checkbox for all of them. */
export const controlColumns = tableBehaviour<ControlColumnsMembers>({
  methods: {
    itemAction(_value, event, place, row, column, category) {
      const index = category ? categoryIndex(category.key, place) : place
      if (this.isSelectionModeColumn(column)) {
        this.clickRow(index, event as MouseEvent, { isCtrlMode: true })
        void nextTick().then(() => this.setHeadState(column))
      } else if (column.field !== undefined) {
        Reflect.set(reactive(row), column.field, memberOf(row, column.field) !== true)
        this.setHeadState(column)
        if (category) this.setCategoryEnableState(column, category)
      }
      $emit(this, 'action', { index, row: this.asGiven(toRaw(row)), column, category })
    },
    headAction(shown) {
      const column = this.ownColumn(shown)
      const state = !column.enableState
      column.enableState = state
      column.enableIndeterminate = false
      if (this.isSelectionModeColumn(column)) {
        if (state) this.selectAll()
        else this.clearSelectedRows()
      } else if (column.field !== undefined) {
        const { field } = column
        const control = this.controlColumn(column)
        const find = this.rowFinder()
        for (const index of this.getRangeOfAll()) {
          const row = find(index)
          if (!row || isControlDisabled(row, control) || isCellHidden(row, field)) continue
          if (memberOf(row, field) !== state) Reflect.set(reactive(row), field, state)
        }
      }
      if (this.groupTable) this.setCategoriesEnableState(column)
      $emit(this, 'head-action', { column })
    },
    setHeadState(shown) {
      const column = this.ownColumn(shown)
      const rows = this.groupTable ? rowsOf(this.categories) : this.current.entries()
      showTicked(column, this.tickedStateOf(column, rows))
    },
    sumUpBoxes() {
      // Hidden ones, too: nothing sums them up when they are shown.
      for (const column of this.currentColumns) if (column.action) this.setHeadState(column)
    },
    isHeadActionDisabled(column) {
      const control = this.controlColumn(column)
      return !this.current.some(
        row => !isControlDisabled(row, control) && !isCellHidden(row, column.field),
      )
    },
    tickedStateOf(column, rows) {
      const control = this.controlColumn(column)
      const selection = toRaw(this.selectIndexes)
      let [isAnyOn, isAnyOff] = [false, false]
      for (const [index, row] of rows) {
        if (isControlDisabled(row, control) || isCellHidden(row, column.field)) continue
        const isOn = control.isSelection
          ? selection.has(index)
          : memberOf(row, column.field) === true
        if (isOn) isAnyOn = true
        else isAnyOff = true
        if (isAnyOn && isAnyOff) return 'some'
      }
      return isAnyOn ? 'all' : 'none'
    },
    setCategoryEnableState(column, category) {
      if (column.field !== this.mergedGroupInfo.actionField) return
      showTicked(category, this.tickedStateOf(column, rowsOf([category])))
    },
    setCategoriesEnableState(column) {
      for (const category of this.categories) this.setCategoryEnableState(column, category)
    },
    showSelectionInBoxes() {
      const column = this.selectionActionColumn
      if (!column) return
      this.setHeadState(column)
      if (this.groupTable) this.setCategoriesEnableState(column)
    },
  },
})

function* rowsOf(categories: readonly Category[]): Generator<IndexedEntry, void> {
  for (const { key, items } of categories) {
    for (const [place, row] of items.entries()) yield [categoryIndex(key, place), row]
  }
}

/** A box in between keeps its last full state, from which the next click goes on. */
function showTicked(
  box: { enableState?: boolean; enableIndeterminate?: boolean },
  state: TickedState,
): void {
  box.enableIndeterminate = state === 'some'
  if (state !== 'some') box.enableState = state === 'all'
}
