/*
 * Draws one row of the table, its cells and, in 'advance' mode, a second row below for the
 * unfolded content. What is drawn comes from the table's state, read through computed values, and
 * the handlers pass input back to the table's methods. After each draw the row registers its
 * element under its index, so that the table can find it, and it takes the element back before it
 * goes. Rows within a category share this code but have no drag handle, hover actions or second
 * row.
 */
import { isFunction } from 'es-toolkit'
import {
  type Component,
  defineComponent,
  h,
  normalizeClass,
  type PropType,
  reactive,
  resolveDynamicComponent,
  type Slots,
  type VNode,
  withDirectives,
} from 'vue'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { elementOf } from '#kit/core/render/element-of.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { type HandleShown, handleShown, tableCellContent } from '../cells/cell-content.tsx'
import type { DataTableHost } from '../table-host.ts'
import {
  type Category,
  memberOf,
  type RowIndex,
  type TableColumn,
  type TableRow,
} from '../table-types.ts'

/**
 * A row, with what unfolds below it. It follows its own part of the table's state: a row that is
 * selected or pointed at draws itself and no other.
 */
export const BodyRow = defineComponent({
  name: 'BodyRow',
  props: {
    table: { type: Object as PropType<DataTableHost>, required: true },
    row: { type: Object as PropType<TableRow>, required: true },
    index: { type: [Number, String] as PropType<RowIndex>, required: true },
    /** Among the current rows, or those of the category */
    place: { type: Number, required: true },
    category: Object as PropType<Category>,
    /** Those of the table: the same object until one of them changes */
    tableSlots: { type: Object as PropType<Slots>, required: true },
  },
  // The element last registered. Drawing doesn't read it, so setting it in `updated` causes no
  // further draw.
  data: () => ({ element: undefined as HTMLElement | undefined }),
  computed: {
    /** Reactive, unlike `row`: the cells follow changes of its members. */
    item(): TableRow {
      return reactive(this.row)
    },
    isSelected(): boolean {
      return this.table.isRowSelected(this.index)
    },
    isHovered(): boolean {
      return this.table.hoverIndex === this.index
    },
    isExpanded(): boolean {
      return this.table.isRowExpanded(this.row)
    },
    handle(): HandleShown {
      // Within a category there is no handle, whatever the table's drag setting says.
      return this.category ? 'never' : handleShown(this.table.isDraggable)
    },
    dragClasses(): string {
      const { table, place } = this
      if (this.category || !table.isDraggable) return ''
      // Both methods get the place and not the index; empty answers are dropped, so a row with no
      // part in a drag gives ''.
      return [table.getDraggingClass(place), table.getLandedClass(place)].filter(Boolean).join(' ')
    },
    /** A text and no list, so that the row only draws itself anew when its classes differ */
    rowClasses(): string {
      const { table, index, item, category } = this
      return normalizeClass([
        table.getRowClass(index, item),
        this.dragClasses,
        {
          advance: this.isAdvanced,
          expanded: this.isExpanded,
          'row-hover': this.isHovered,
          'with-border': category && table.mergedGroupInfo.rowBorder,
        },
      ])
    },
    rowName(): string {
      const { table, item } = this
      // The first column with a field and no action names the row, so a leading checkbox column is
      // passed over. The number 0 gives '0', while objects and missing values give ''.
      const column = table.activeColumns.find(({ action, field }) => !action && field)
      const name = memberOf(item, column?.field)
      return typeof name === 'string' || typeof name === 'number' ? String(name) : ''
    },
    isAdvanced(): boolean {
      return this.table.expandType === 'advance' && !this.category
    },
  },
  mounted() {
    // Comes first, so that the element can already be found by its index when `takeRow` runs.
    this.tellElement()
    this.table.takeRow(this.index)
  },
  updated() {
    // An update can bring another index, or another element when the tooltip comes or goes and the
    // key changes, so the row registers again each time.
    this.tellElement()
    if (this.element) this.table.followRow(this.index, this.element)
  },
  beforeUnmount() {
    // Without an element nothing was registered, so there is nothing to take back.
    if (!this.element) return
    this.table.rowElements.delete(this.element)
    this.table.leaveRow(this.element)
  },
  methods: {
    /** The row is an element or a component (`defaultBodyRow`), whose element it is then. */
    tellElement(): void {
      const element = elementOf(this.$refs.row)
      // When no element is found, the one known so far stays registered.
      if (!element) return
      this.element = element
      this.table.rowElements.set(this.index, element)
    },
    cellClasses(column: TableColumn, position: number): ClassValue {
      const { table, item, handle } = this
      const own = table.rowInfoOf(item)?.customClasses
      // Only an object is looked up by column: `{ price: 'bold' }` gives 'bold' to the cell whose
      // slot name is 'price'. A string or a list belongs to the whole row and is handled in
      // `getRowClass`.
      const isByField = typeof own === 'object' && !Array.isArray(own)
      const isLast = position === table.activeColumns.length - 1
      return [
        position === 0 && 'cell-first',
        handle !== 'never' && 'is-draggable',
        handle !== 'never' && !table.isItemDraggable(item) && 'disable-drag',
        column.align && `cell-${column.align}`,
        column.textSelectable && 'text-selectable',
        column.fieldClassName,
        isLast && 'last-td-cell',
        this.hasExpandIcon(column) && 'has-expand-icon',
        isByField && (memberOf(own, table.getFieldSlotName(column)) as ClassValue),
        this.category && position === 0 && isAtStart(column) && 'group-indent',
      ].filter(Boolean) as ClassValue
    },
    hasExpandIcon(column: TableColumn): boolean {
      const { table } = this
      return (
        Boolean(table.expandType) &&
        table.keyOfColumn(column) === table.firstNonActionVisibleColumnId
      )
    },
    renderCell(column: TableColumn, position: number): VNode {
      const { table, item, index } = this
      const columnKey = table.keyOfColumn(column)
      // Built from the keys of row and column, so the id doesn't change when the row gets another
      // index.
      const id = table.elementId(`td-${table.keyOfRow(item)}-${columnKey}`)
      const attributes = {
        key: columnKey,
        class: this.cellClasses(column, position),
        role: 'gridcell',
        tabindex: -1,
        'aria-colindex': position + 1,
        'orli-id': id,
        onFocusin: () => table.activateCell(index, position),
        onClick: (event: MouseEvent) => table.onCellClick(item, column, index, position, event),
        onContextmenu: (event: MouseEvent) =>
          table.onCellContextMenu(item, column, index, position, event),
      }
      return <td {...attributes}>{this.renderContent(column, position, id)}</td>
    },
    renderContent(column: TableColumn, position: number, id: string | undefined) {
      const { table, item, place, category, tableSlots } = this
      const { field } = column
      const slotName = table.getFieldSlotName(column)
      // A selection column has no value in the row: its control shows `isSelected` instead. Other
      // columns get theirs from `getCellValue`, with the category's key where there is one.
      return tableCellContent(
        {
          column,
          row: item,
          value: table.isSelectionModeColumn(column)
            ? this.isSelected
            : table.getCellValue(field, item, place, category?.key),
          // Only slots get it.
          initialValue:
            slotName !== undefined && tableSlots[slotName]
              ? memberOf(table.snapshot?.dataOf(this.row) ?? {}, field)
              : undefined,
          position,
          isExpandable: table.expandType === 'basic',
          isExpanded: this.isExpanded,
          hasExpandIcon: this.hasExpandIcon(column),
          isActionDisabled: table.isActionDisabled(item, column),
          isHidden: table.isActionHidden(item, column),
          tooltip: table.getCellTooltip(column, item),
          slotName,
          handle: this.handle,
          rowName: this.rowName,
          id,
          update: value => {
            // Goes through the reactive `item`, so the change lands in the row object itself and
            // whatever drew that member draws again. A column without a field ignores the update.
            if (field !== undefined) Reflect.set(item, field, value)
          },
          onActionChange: (value, event) =>
            table.itemAction(value, event, place, item, column, category),
          onToggleExpand: () => table.toggleRowExpand(item),
        },
        tableSlots,
      )
    },
    renderHoverActions(): VNode | undefined {
      const { table, item, tableSlots } = this
      const slot = tableSlots['row-hover-action']
      // Without the slot the row gets no additional cell at all.
      if (!slot) return undefined
      // Held either for all rows by the table's setting or for this one by its key, which the slot
      // adds and removes with the two functions below.
      const isHeld =
        table.hoverActionKeepActivate || table.activeHoverActionRows.has(table.keyOfRow(item))
      const activate = table.activateHoverAction(item)
      const deactivate = table.deactivateHoverAction(item)
      return (
        <td key="hover-action" class={['row-hover-action', { 'keep-activate': isHeld }]}>
          {slot({ activate, deactivate, item })}
        </td>
      )
    },
    listeners() {
      // Used for the row and for its expansion alike, so pressing or pointing at the unfolded part
      // counts as doing so on the row above it.
      const { table, index, item } = this
      return {
        onClick: (event: MouseEvent) => table.onRowClick(index, event),
        onDblclick: (event: MouseEvent) => table.rowDblClick(index, item, event),
        onMouseenter: () => table.hoverRow(index),
      }
    },
    renderRow(): VNode {
      const { table, item, place, category } = this
      const kind = rowKind(table.defaultBodyRow)
      const tip = table.getRowTooltip(item)
      const attributes = {
        ref: 'row',
        // An element can't get or lose its directives later.
        key: tip === undefined ? 'row' : 'row-with-tip',
        class: this.rowClasses,
        role: 'row',
        'aria-rowindex': place + 1,
        'aria-selected': table.innerSelectionMode === 'none' ? undefined : this.isSelected,
        'orli-id': table.elementId(`tr-${place}`),
        // By this attribute, dragging finds the row under the pointer (`landRow`).
        index: place,
        ...this.listeners(),
      }
      // A function, because the two kinds of row take their content differently: an element needs
      // its children at once, a component calls its default slot when it draws itself.
      const cells = () => [
        table.activeColumns.map((column, position) => this.renderCell(column, position)),
        category ? undefined : this.renderHoverActions(),
      ]
      // Row components of existing apps know the category by the misspelt name.
      const row =
        typeof kind === 'string'
          ? h(kind, attributes, cells())
          : h(kind, { ...attributes, item, category, categroy: category }, { default: cells })
      // The directive is attached only where there is a tip, which is why the key above has to
      // differ between the two cases.
      return tip === undefined ? row : withDirectives(row, [[tooltip, tip]])
    },
    renderExpansion(): VNode {
      const { table, item, isExpanded, isSelected, tableSlots } = this
      // With 5 active columns and an indent of 1, one empty cell and a content cell spanning 4
      // fill the width of the columns.
      const indent = table.indentExpandCellCount
      const ownSlot = memberOf(item, table.fieldInfo.expandableKey)
      // A row can name its own slot in the member that `expandableKey` points to; if it names
      // none, or one that wasn't given, the default slot is used.
      const slot =
        (typeof ownSlot === 'string' && tableSlots[ownSlot]) || tableSlots['advance-expand-default']
      // Only this content comes and goes. The row and the transition around it stay while closed,
      // so that closing can be animated too.
      const content = () => [
        isExpanded && (
          <div class="expandable-slide-up-down" orli-id={table.elementId('slide-up-down')}>
            {slot?.({ item })}
          </div>
        ),
      ]
      // A separate table row inherits nothing from the one above, so the disabled, selected and
      // hover states are repeated here.
      const row = {
        key: 'expansion',
        class: [
          'expandable-row',
          {
            'row-disabled': table.isItemDisabled(item),
            expanded: isExpanded,
            'row-selected': isSelected,
            'row-hover': this.isHovered,
          },
        ],
        role: 'row',
        // Empty while it is closed
        'aria-hidden': !isExpanded || undefined,
        ...this.listeners(),
      }
      const cell = {
        class: 'expandable-cell',
        role: 'gridcell',
        colspan: table.activeColumns.length - indent,
      }
      return (
        <tr {...row}>
          {Array.from({ length: indent }, (_, i) => (
            <td key={i} class="indent-cell" />
          ))}
          <td key="content" {...cell}>
            <SlideUpDownTransition>{{ default: content }}</SlideUpDownTransition>
          </td>
        </tr>
      )
    },
  },
  render() {
    // With two roots, the component's `$el` is not the row's element; `tellElement` therefore goes
    // by the `row` reference.
    return this.isAdvanced ? [this.renderRow(), this.renderExpansion()] : this.renderRow()
  },
})

/**
 * A column without `align` counts as left-aligned. Action columns are never indented.
 */
function isAtStart({ align = 'left', action }: TableColumn): boolean {
  return align === 'left' && !action
}

function rowKind(given: string | Component | (() => string | Component)): string | Component {
  // A function is called for its answer, on each draw of the row.
  const kind = isFunction(given) ? (given as () => string | Component)() : given
  // A name that is registered becomes its component, and another, such as 'tr', stays a string and
  // is drawn as an element. The lookup works only during rendering, so this must be called from
  // there.
  return typeof kind === 'string' ? (resolveDynamicComponent(kind) as string | Component) : kind
}
