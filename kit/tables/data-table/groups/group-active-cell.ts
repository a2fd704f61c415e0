/*
 * Keeps one active cell in a grouped table and moves it with the arrow keys. `activeIndexes`
 * counts a row among those of its category that show, whereas the table's own methods take an
 * index made of the category and the entry's place in it; the methods translate between the two. A
 * key press finds the cell beside, makes it the tab stop, clicks its row or clears the selection
 * in the header, and then moves the focus.
 */
import { defineComponent } from 'vue'
import { gridStep } from '#kit/core/dom/arrow-step.ts'
import { focusWithoutScroll } from '#kit/core/dom/elements.ts'
import { isArrowKey } from '#kit/core/dom/keys.ts'
import { isTyping } from '#kit/core/dom/typing.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { categoryIndex, parseCategoryIndex } from '../rows/categories.ts'
import type { RowIndex } from '../table-types.ts'
import { cellBeside, type GroupCell } from './cell-beside.ts'
import { groupRows } from './group-rows.ts'

/** Adds to `groupRows` what `activeCell` does for other tables: moves through the cells by key. */
export const groupActiveCell = defineComponent({
  mixins: [groupRows],
  data: () => ({ activeIndexes: { category: undefined, row: -1, col: 0 } as GroupCell }),
  methods: {
    getCell({ category, row, col }: GroupCell): HTMLElement | undefined {
      const { table } = this
      if (category === undefined) return table.headOfColumn(col)
      const entry = this.rowsOf(category)[row]
      return entry && table.getCell(categoryIndex(category, entry.index), col)
    },
    getActiveCell(): HTMLElement | undefined {
      return this.getCell(this.activeIndexes)
    },
    /** The index of the row with the active cell; -1 is the header. */
    activeRow(): RowIndex {
      const { category = '', row } = this.activeIndexes
      const entry = this.rowsOf(category)[row]
      // In the header `row` is -1, which finds no entry.
      return entry ? categoryIndex(category, entry.index) : -1
    },
    activateCell(index: RowIndex, col: number): void {
      const { key, place } = parseCategoryIndex(index)
      // Gives -1 for a row that doesn't show, and then `getCell` finds no element.
      const row = this.rowsOf(key).findIndex(entry => entry.index === place)
      this.setActiveCell({ category: index === -1 ? undefined : key, row, col })
    },
    setActiveCell(cell: GroupCell): void {
      this.activeIndexes = cell
      this.table.moveTabStop(this.getCell(cell))
    },
    selectCellByKeydown(event: KeyboardEvent): void {
      if (!isArrowKey(event) || isTyping(event.target)) return
      event.preventDefault()
      const { table } = this
      const categories = this.currentCategories.map(({ key }, place) => ({
        key,
        rowCount: this.rowCounts[place] ?? 0,
      }))
      const target = cellBeside(this.activeIndexes, gridStep(event, this.$el), categories)
      // `cellBeside` doesn't check columns, so a step past either side ends here and the active
      // cell stays.
      if (!target || target.col < 0 || target.col >= table.activeColumns.length) return
      this.setActiveCell(target)
      const index = this.activeRow()
      if (index === -1) table.clearSelectedRows()
      else {
        const { result, payload } = table.clickRow(index, event)
        if (result) $emit(table, 'on-rowclick', payload)
      }
      this.focusActiveCell()
    },
    focusActiveCell(): boolean {
      const cell = this.getActiveCell()
      focusWithoutScroll(cell)
      // False also where the cell exists but didn't take the focus.
      return cell !== undefined && document.activeElement === cell
    },
  },
})
