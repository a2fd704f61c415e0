/*
 * Turns clicks and calls into a set of selected row indexes and reports what changed. `clickRow`
 * finds the strategy for a click and hands it to the mixin's `onClickItem`; the mixin comes back
 * through the method names given to `selectable`. Changes to several rows go through
 * `changeSelection`, which puts a new set in `selectIndexes`, and that wakes the watcher that
 * emits "selected-change". "rowclick" and "rowclear" are emitted directly, ahead of it. Indexes
 * selected by force are also noted in `forceSelectedItems`, which the default and the kept
 * selection share.
 */
import { nextTick, toRaw } from 'vue'
import {
  eventToSelectStrategy,
  type SelectStrategy,
} from '#kit/controls/selection/select-strategy.ts'
import {
  type ForceOption,
  type KeepOption,
  type SelectableMembers,
  selectable,
} from '#kit/controls/selection/selectable.ts'
import { isCtrl } from '#kit/core/dom/keys.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { categoryIndex } from '../rows/categories.ts'
import { rowInfoOf } from '../rows/row-options.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { Category, RowIndex, TableRow } from '../table-types.ts'

/** What stands for a row in the selection mixin */
export interface IndexedRow {
  /**
   * A plain place in the rows, or in a grouped table the category's key and the place within it,
   * such as "b:0".
   */
  readonly index: RowIndex
}

/**
 * Left out, it counts as true for `selectRow` and `toggleRow`, but as false for `selectRows`.
 */
interface VisibleOption {
  /** Scrolls to the row. */
  readonly ensureRowVisible?: boolean
}

interface ClickOptions extends ForceOption {
  /**
   * If given, neither the event's keys nor `isCtrlMode` are looked at.
   */
  readonly selectStrategy?: SelectStrategy
  /** As if the control key were held */
  readonly isCtrlMode?: boolean
}

type ModifiedEvent = Parameters<typeof eventToSelectStrategy>[0]

/** The payload of "rowclick" */
export type SelectedRows =
  | { readonly indexes: readonly RowIndex[]; readonly rows: readonly (TableRow | undefined)[] }
  | { readonly index: RowIndex | undefined; readonly row: TableRow | undefined }

/** What `selectableRows` adds */
export interface SelectableRowsMembers extends SelectableMembers<IndexedRow, RowIndex, RowIndex> {
  /**
   * Keeps the order in which rows were added, and the payloads list them in that order.
   */
  selectIndexes: Set<RowIndex>
}

export interface RowSelectionMembers {
  readonly innerMultipleSelected: boolean
  clickRow(
    index: RowIndex,
    event?: ModifiedEvent,
    options?: ClickOptions,
  ): { readonly result: boolean; readonly payload: SelectedRows }
  selectRow(index: RowIndex, options?: ForceOption & KeepOption & VisibleOption): boolean
  toggleRow(index: RowIndex, options?: ForceOption & VisibleOption): boolean
  selectItemRow(row: IndexedRow, index: RowIndex, options?: ForceOption & KeepOption): boolean
  toggleItemRow(row: IndexedRow, index: RowIndex, options?: ForceOption): boolean
  selectRange(from: RowIndex, to: RowIndex, options?: ForceOption & KeepOption): boolean
  selectRows(indexes: readonly RowIndex[], options?: ForceOption & VisibleOption): void
  deselectRows(indexes: readonly RowIndex[], options?: ForceOption): void
  selectAll(): void
  /** As `clearSelection`, and reports it by "rowclear". */
  clearSelectedRows(): void
  /** Selects all rows of the category, also those that can't be selected one by one. */
  selectCategory(category: Category): void
  unselectCategory(category: Category): void
  selectPrevRow(): void
  selectNextRow(): void
  /** Passes over rows that are filtered away. */
  selectRowBeside(step: 1 | -1): void
  selectableOf(indexes: readonly RowIndex[]): RowIndex[]
  isRowSelected(index: RowIndex): boolean
  isRowSelectable(index: RowIndex): boolean
  isRowUnselectable(row: IndexedRow): boolean
  isRowForceSelected(index: RowIndex): boolean
  /** Whether several rows may be selected, not whether they are */
  isMultipleSelected(): boolean
  indexOfItem(row: IndexedRow): RowIndex
  changeSelection(change: (selection: Set<RowIndex>) => void): void
  selectedRows(): Set<TableRow>
  getPayload(): SelectedRows
}

/**
 * The mixin finds the methods of `TableRowSelection` by these names, so a method renamed there
 * must be renamed here too.
 */
export const selectableRows = selectable<'selectIndexes', IndexedRow, RowIndex, RowIndex>({
  itemsKey: 'selectIndexes',
  getItemValue: 'indexOfItem',
  isItemDisabled: 'isRowUnselectable',
  select: 'selectItemRow',
  toggle: 'toggleItemRow',
  selectRange: 'selectRange',
})

/**
 * Which rows are selected, and what a click does to that; goes with `selectableRows`. The selection
 * holds indexes, and is a new set after every change.
 */
export const TableRowSelection = tableBehaviour<RowSelectionMembers>({
  emits: ['rowclick', 'rowclear'],
  computed: {
    innerMultipleSelected() {
      return ['checkbox', 'file-list'].includes(this.innerSelectionMode) || this.multipleSelected
    },
  },
  watch: {
    selectIndexes(selection: Set<RowIndex>, old: Set<RowIndex>): void {
      // A fresh empty set in place of another empty one also wakes the watcher, though nothing
      // changed. Going from one row to none is still reported, with empty lists.
      if (selection.size === 0 && old.size === 0) return
      const indexes = [...toRaw(selection)]
      $emit(this, 'selected-change', { indexes, rows: this.getRows(indexes) })
      void nextTick().then(() => this.showSelectionInBoxes())
    },
  },
  methods: {
    clickRow(index, event, { selectStrategy, forceSelect = false, isCtrlMode = false } = {}) {
      // Checkbox mode counts as if control were held, so plain clicks on 1, 3, 5 and 3 again leave
      // 1 and 5.
      const strategy =
        selectStrategy ??
        eventToSelectStrategy(event, {
          isCtrlMode: isCtrlMode || isCtrl(event) || this.innerSelectionMode === 'checkbox',
        })
      const options = { selectStrategy: strategy }
      const result = Boolean(this.onClickItem(event, index, { index }, options, { forceSelect }))
      // Read after the click, so it holds the new selection; the caller gets it even if no
      // "rowclick" is emitted.
      const payload = this.getPayload()
      if (result) $emit(this, 'rowclick', payload)
      return { result, payload }
    },
    selectRow(index, { ensureRowVisible = true, ...options } = {}) {
      if (ensureRowVisible) this.ensureRowVisible(index)
      const result = this.selectItem({ index }, index, options)
      // The mixin may add to the old set, which no watcher sees: this makes it a new one.
      if (result) this.changeSelection(() => {})
      return result
    },
    toggleRow(index, { ensureRowVisible = true, ...options } = {}) {
      if (ensureRowVisible) this.ensureRowVisible(index)
      return this.toggleItem({ index }, index, options)
    },
    // These options carry no `ensureRowVisible`, so the default of `selectRow` applies and the row
    // is scrolled to.
    selectItemRow(_row, index, options) {
      return this.selectRow(index, options)
    },
    toggleItemRow(_row, index, options) {
      return this.toggleRow(index, options)
    },
    selectRange(from, to, { keepSelection = false, forceSelect = false } = {}) {
      if (!keepSelection) this.clearSelection()
      // After the clearing: in a range that gets shorter, the new end was selected before.
      const isRemoval = this.isSelectionMode && this.isRowSelected(to)
      const range = this.getVisibleRange(from, to)
      if (isRemoval) this.deselectRows(range, { forceSelect })
      else this.selectRows(range, { forceSelect })
      // Only the end of the range moves here. The anchor stays for the next one: 2, then shift
      // with 5, then shift with 4 selects 2 to 4.
      this.lastSelectRangeIndex = to
      return true
    },
    selectRows(indexes, { forceSelect = false, ensureRowVisible = false } = {}) {
      // Comes before any change, so a refused call leaves the selection as it was.
      if (indexes.length > 1 && !this.innerMultipleSelected) {
        throw new Error('selectRows with multiple indexes only work in multiple-selected mode')
      }
      const [first] = indexes
      if (ensureRowVisible && first !== undefined) this.ensureRowVisible(first)
      const selectable = forceSelect ? indexes : this.selectableOf(indexes)
      if (forceSelect) for (const index of indexes) this.forceSelectedItems.add(index)
      this.changeSelection(selection => {
        // Where one row is allowed, the new one replaces the old. An empty list therefore clears
        // the selection here, but changes nothing where several are allowed.
        if (!this.innerMultipleSelected) selection.clear()
        for (const index of selectable) selection.add(index)
      })
    },
    deselectRows(indexes, { forceSelect = false } = {}) {
      // Without `forceSelect`, unselectable rows in the list stay selected.
      const removable = forceSelect ? indexes : this.selectableOf(indexes)
      if (forceSelect) for (const index of indexes) this.forceSelectedItems.delete(index)
      this.changeSelection(selection => {
        for (const index of removable) selection.delete(index)
      })
    },
    selectAll() {
      if (!this.innerMultipleSelected) return
      this.clearSelection()
      this.selectRows(this.getRangeOfAll())
    },
    clearSelectedRows() {
      this.clearSelection()
      $emit(this, 'rowclear')
    },
    selectCategory({ key, items }) {
      if (!this.innerMultipleSelected) return
      this.changeSelection(selection => {
        // Goes by place alone, without asking whether the row is selectable, and adds nothing to
        // `forceSelectedItems`.
        for (const place of items.keys()) selection.add(categoryIndex(key, place))
      })
    },
    unselectCategory({ key, items }) {
      if (!this.innerMultipleSelected) return
      this.changeSelection(selection => {
        for (const place of items.keys()) selection.delete(categoryIndex(key, place))
      })
    },
    selectPrevRow() {
      this.selectRowBeside(-1)
    },
    selectNextRow() {
      this.selectRowBeside(1)
    },
    selectRowBeside(step) {
      const found = new Set(this.getAllRange({ filter: this.filtered }))
      // Places are counted among all rows, since the anchor itself may have been filtered away. If
      // 0, 3 and 5 are left and the anchor is 4, the next row is 5 and the previous one 3.
      const all = this.getAllRange()
      // Without an anchor this is -1: a step forward then finds the first row left by the filter,
      // a step back finds none.
      const anchor = all.indexOf(this.lastSelectIndex)
      const target =
        step === 1
          ? all.find((index, place) => place > anchor && found.has(index))
          : all.findLast((index, place) => place < anchor && found.has(index))
      if (target !== undefined) this.selectRow(target)
    },

    isRowSelected(index) {
      // Reading the property still makes a render depend on it, so a replaced set is noticed; the
      // raw set only spares the tracking of single indexes.
      return toRaw(this.selectIndexes).has(index)
    },
    isRowSelectable(index) {
      return !this.rowInfoOf(this.rawRow(index))?.unselectable
    },
    selectableOf(indexes) {
      const find = this.rowFinder()
      const { rowInfo } = this.fieldInfo
      return indexes.filter(index => !rowInfoOf(find(index), rowInfo)?.unselectable)
    },
    isRowUnselectable({ index }) {
      return !this.isRowSelectable(index)
    },
    isRowForceSelected(index) {
      // Worked out from the row's settings, not from `forceSelectedItems`, so an unselectable row
      // that came in with its category counts too.
      return !this.isRowSelectable(index) && this.isRowSelected(index)
    },
    isMultipleSelected() {
      return this.innerMultipleSelected
    },
    indexOfItem({ index }) {
      return index
    },
    changeSelection(change) {
      // On the raw set: a reactive one would report every single row.
      const selection = new Set(toRaw(this.selectIndexes))
      change(selection)
      // Assigned even if `change` did nothing: `selectRow` relies on this to wake the watcher.
      this.selectIndexes = selection
    },
    selectedRows() {
      const find = this.rowFinder()
      // Indexes without a row are dropped, so the result may be smaller than the selection.
      return new Set([...toRaw(this.selectIndexes)].flatMap(index => find(index) ?? []))
    },
    getPayload() {
      const indexes = [...toRaw(this.selectIndexes)]
      // The shape depends on whether several rows may be selected, not on how many are. In the
      // single form, `index` and `row` are both undefined when nothing is selected.
      if (this.innerMultipleSelected) return { indexes, rows: this.getRows(indexes) }
      const [index] = indexes
      return { index, row: index === undefined ? undefined : this.getRow(index) }
    },
  },
})
