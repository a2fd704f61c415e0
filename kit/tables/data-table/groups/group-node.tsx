import {
  defineComponent,
  type PropType,
  reactive,
  type Slots,
  type StyleValue,
  type VNode,
  withDirectives,
} from 'vue'
import { Checkbox } from '#kit/controls/choice/checkbox.tsx'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { gridStep } from '#kit/core/dom/arrow-step.ts'
import { focusWithoutScroll } from '#kit/core/dom/elements.ts'
import { isArrowKey } from '#kit/core/dom/keys.ts'
import { isTyping } from '#kit/core/dom/typing.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { BodyRow } from '../body/body-row.tsx'
import { ColGroup } from '../body/col-group.tsx'
import { categoryIndex, parseCategoryIndex } from '../rows/categories.ts'
import { isCellHidden, isControlDisabled } from '../rows/row-options.ts'
import type { DataTableHost } from '../table-host.ts'
import type { Category, GroupInfo, RowEntry, RowIndex, TableColumn } from '../table-types.ts'
import { cellBeside, type GroupCell } from './cell-beside.ts'
import { type DrawnRows, nothingDrawn, rowsInWindow } from './group-window.ts'
import '../cells/table-icons.ts'
import './group-node.css'

/** Shows the rows of a table in categories, each below a title that folds it away. */
export const GroupNode = defineComponent({
  name: 'GroupNode',
  props: {
    table: { type: Object as PropType<DataTableHost>, required: true },
    categories: { type: Array as PropType<readonly Category[]>, default: () => [] },
    groupInfo: { type: Object as PropType<GroupInfo>, required: true },
    tableSlots: { type: Object as PropType<Slots>, required: true },
  },
  emits: eventNames('category-action'),
  data: () => ({
    /** By category key; remembered while a category has no rows */
    categoryExpandRecord: new Map<string, boolean>(),
    /** What is drawn of each category while the table scrolls virtually */
    visibleItems: new Map<string, DrawnRows>(),
    activeIndexes: { category: undefined, row: -1, col: 0 } as GroupCell,
  }),
  computed: {
    /** In the order that the owner or the sorting wants */
    orderedCategories(): Category[] {
      const { table, groupInfo } = this
      const isSortedByBox =
        groupInfo.actionField !== undefined &&
        table.sortColumn?.field === groupInfo.actionField &&
        Boolean(table.sortColumn.sort)
      const sign = table.sortColumn?.sort === 'DESC' ? -1 : 1
      const compare = isSortedByBox
        ? (a: Category, b: Category) => sign * (rankOfBox(a) - rankOfBox(b))
        : groupInfo.sortCategoryFn
      return [...this.categories].sort(compare)
    },
    currentCategories(): Category[] {
      return this.orderedCategories.filter(this.isCategoryFilter)
    },
    /** Of the `currentCategories`; folded ones draw none. */
    rowCounts(): readonly number[] {
      return this.currentCategories.map(category =>
        this.isExpanded(category) ? this.rowsOf(category.key).length : 0,
      )
    },
    actionColumn(): TableColumn | undefined {
      const { table, groupInfo } = this
      return table.getColumnByField(groupInfo.actionField) ?? table.selectionActionColumn
    },
  },
  watch: {
    categories: {
      immediate: true,
      handler() {
        const column = this.table.getColumnByField(this.groupInfo.actionField)
        if (column) this.table.setCategoriesEnableState(column)
      },
    },
  },
  created() {
    const { table } = this
    this.$watch(
      () => [table.visibleStart, table.visibleEnd, this.rowCounts] as const,
      ([start, end]) => this.updateCategoryVisibleItems(start, end),
      { immediate: true },
    )
  },
  methods: {
    /** Whether the category has rows that pass the table's filter. */
    isCategoryFilter({ key }: Category): boolean {
      return this.table.shownCategoryRows.has(key)
    },
    /** Draws the rows in a window of the table, both ends included. */
    updateCategoryVisibleItems(start: number, end: number): void {
      if (!this.table.virtualScroll) return
      const drawn = rowsInWindow(this.rowCounts, { start, end })
      this.visibleItems = new Map(
        this.currentCategories.map(({ key }, place) => [key, drawn[place] ?? nothingDrawn]),
      )
    },
    /** Room for all rows of the category, drawn or not */
    getVirtualGroupStyle(category: Category): StyleValue {
      const { virtualScroll, virtualRowHeight } = this.table
      if (!virtualScroll) return undefined
      const count = this.isExpanded(category) ? this.rowsOf(category.key).length : 0
      return { height: `${count * Number(virtualRowHeight)}px` }
    },
    /** Brings the drawn rows to their place in that room. */
    getTableOffsetStyle({ key }: Category): StyleValue {
      const drawn = this.visibleItems.get(key)
      if (!drawn) return undefined
      return { transform: `translateY(${drawn.start * Number(this.table.virtualRowHeight)}px)` }
    },
    getVisibleItems(category: Category): readonly RowEntry[] {
      const drawn = this.visibleItems.get(category.key)
      const rows = this.rowsOf(category.key)
      return drawn ? rows.slice(drawn.start, drawn.end) : rows
    },
    isExpanded({ key }: Category): boolean {
      return this.categoryExpandRecord.get(key) ?? this.groupInfo.defaultExpand
    },
    toggleCategory(category: Category): void {
      if (!this.groupInfo.expandable) return
      this.categoryExpandRecord.set(category.key, !this.isExpanded(category))
      this.table.renderVisibleItems({ checkScrollSticky: false, autoFocus: false })
    },
    /** Turns the last full state of the box around, also while it shows "some". */
    categoryAction(category: Category): void {
      const { table, actionColumn: column } = this
      if (!column) return
      const state = !category.enableState
      category.enableState = state
      category.enableIndeterminate = false
      const { actionField } = this.groupInfo
      const isSelection = table.isSelectionModeColumn(column)
      if (isSelection && state) table.selectCategory(category)
      else if (isSelection) table.unselectCategory(category)
      // Selection is kept by the table, not in a member of the rows.
      if (actionField !== undefined && !(isSelection && column.field === actionField)) {
        const control = table.controlColumn(column)
        for (const row of category.items) {
          if (isControlDisabled(row, control) || isCellHidden(row, column.field)) continue
          Reflect.set(reactive(row), actionField, state)
        }
      }
      table.setHeadState(column)
      $emit(this, 'category-action', { column, category, enableState: state })
    },

    getCell({ category, row, col }: GroupCell): HTMLElement | undefined {
      const { table } = this
      if (category === undefined) return table.headOfColumn(col)
      const entry = this.rowsOf(category)[row]
      return entry && table.getCell(categoryIndex(category, entry.index), col)
    },
    rowsOf(key: string): readonly RowEntry[] {
      return this.table.shownCategoryRows.get(key) ?? []
    },
    getActiveCell(): HTMLElement | undefined {
      return this.getCell(this.activeIndexes)
    },
    /** Its index; -1 is the header. */
    activeRow(): RowIndex {
      const { category = '', row } = this.activeIndexes
      const entry = this.rowsOf(category)[row]
      return entry ? categoryIndex(category, entry.index) : -1
    },
    activateCell(index: RowIndex, col: number): void {
      const { key, place } = parseCategoryIndex(index)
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
      if (!target || target.col < 0 || target.col >= table.activeColumns.length) return
      this.setActiveCell(target)
      const entry = target.category && this.rowsOf(target.category)[target.row]
      if (!entry) table.clearSelectedRows()
      else {
        const index = categoryIndex(target.category ?? '', entry.index)
        const { result, payload } = table.clickRow(index, event)
        if (result) $emit(table, 'on-rowclick', payload)
      }
      this.focusActiveCell()
    },
    focusActiveCell(): boolean {
      const cell = this.getActiveCell()
      focusWithoutScroll(cell)
      return cell !== undefined && document.activeElement === cell
    },

    renderTitle(category: Category): VNode {
      const { groupInfo, $slots, tableSlots } = this
      const isExpanded = this.isExpanded(category)
      const toggle = (event: Event) => {
        event.stopPropagation()
        this.toggleCategory(category)
      }
      const title = {
        class: [
          'v-table-group-node-group-title',
          { 'with-border': groupInfo.titleBorder, expandable: groupInfo.expandable },
        ],
        onClick: toggle,
      }
      const arrow = {
        name: isExpanded ? 'data-table-chevron-up' : 'data-table-chevron-down',
        svgIconSet: 'set31',
        class: 'arrow group-expand-icon',
        'aria-expanded': isExpanded,
        orliId: partId(this, `group-${category.key}-arrow`),
        ...iconAsButton(category.key, toggle),
      }
      const slot = $slots['group-title'] ?? tableSlots['group-title']
      return (
        <div {...title}>
          {groupInfo.expandable && <Icon {...arrow} />}
          {groupInfo.action === 'enable' && (
            <Checkbox
              modelValue={category.enableState}
              indeterminate={category.enableIndeterminate}
              stopPropagation
              ariaLabel={category.key}
              activeFormItem={false}
              orliId={partId(this, 'group-checkbox')}
              onChange={() => this.categoryAction(category)}
            />
          )}
          <span class="content">{slot?.({ category, ...category }) ?? category.key}</span>
        </div>
      )
    },
    renderRows(category: Category): VNode {
      const { table, tableSlots } = this
      return (
        <div
          class="v-table-group-node-table-wrapper"
          style={this.getVirtualGroupStyle(category)}
          orli-id={table.elementId(`gn-group-${category.key}-slideUpDown`)}
        >
          <table
            class="v-table-group-node-table"
            role="none"
            style={this.getTableOffsetStyle(category)}
            onMouseleave={table.onMouseLeave}
          >
            <ColGroup
              columns={table.activeColumns}
              columnIdField={table.fieldInfo.columnKey}
              colsData={table.colsData}
              followHeadColGroup
            />
            <tbody role="none">
              {this.getVisibleItems(category).map(({ index: place, item }) => {
                const index = categoryIndex(category.key, place)
                return (
                  <BodyRow
                    key={index}
                    {...{ table, row: item, index, place, category, tableSlots }}
                  />
                )
              })}
            </tbody>
          </table>
        </div>
      )
    },
    renderCategory(category: Category): VNode {
      const rows = () => [this.isExpanded(category) && this.renderRows(category)]
      return (
        <div key={category.key} class="v-table-group-node-group">
          {this.renderTitle(category)}
          <SlideUpDownTransition>{{ default: rows }}</SlideUpDownTransition>
        </div>
      )
    },
  },
  render() {
    const classes = ['v-table-group-node-ct', { expandable: this.groupInfo.expandable }]
    return withDirectives(
      <div class={classes}>{this.currentCategories.map(this.renderCategory)}</div>,
      [[orliId]],
    )
  },
})

/** A box that is neither on nor off stands between the others. */
function rankOfBox({ enableState, enableIndeterminate }: Category): number {
  return enableIndeterminate ? 1 : enableState ? 2 : 0
}
