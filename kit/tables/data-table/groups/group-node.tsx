/*
 * Draws the body of a grouped table: for each entry of `currentCategories` a title and, while the
 * category is unfolded, a table with the rows that `getVisibleItems` hands out. The category
 * objects carry the state of their boxes, while folding and order are kept on the component. A
 * change of the title's box runs through `categoryAction`, which updates the category, then the
 * selection or the rows, then the head, and emits last. When `categories` is replaced, box states
 * are set before ranks are noted, because the ranks are read from those states.
 */
import {
  defineComponent,
  type PropType,
  reactive,
  type Slots,
  type VNode,
  withDirectives,
} from 'vue'
import { Checkbox } from '#kit/controls/choice/checkbox.tsx'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { BodyRow } from '../body/body-row.tsx'
import { ColGroup } from '../body/col-group.tsx'
import { categoryIndex } from '../rows/categories.ts'
import { isCellHidden, isControlDisabled } from '../rows/row-options.ts'
import type { Category, TableColumn } from '../table-types.ts'
import { groupActiveCell } from './group-active-cell.ts'
import '../cells/table-icons.ts'
import './group-node.css'

/** Draws the rows of a table in categories, each below a title that folds it away. */
export const GroupNode = defineComponent({
  name: 'GroupNode',
  mixins: [groupActiveCell],
  props: { tableSlots: { type: Object as PropType<Slots>, required: true } },
  emits: eventNames('category-action'),
  computed: {
    // Without a column for `actionField` the box acts on the selection column. If that is missing
    // too, the result is undefined and `categoryAction` does nothing.
    actionColumn(): TableColumn | undefined {
      const { table, groupInfo } = this
      return table.getColumnByField(groupInfo.actionField) ?? table.selectionActionColumn
    },
  },
  watch: {
    categories: {
      immediate: true,
      // Runs at once, so that boxes and ranks exist for the first render. The watcher is shallow:
      // a click on a box changes a member of a category, not the array, and so doesn't reorder the
      // categories under the pointer.
      handler() {
        const column = this.table.getColumnByField(this.groupInfo.actionField)
        if (column) this.table.setCategoriesEnableState(column)
        this.noteRanks()
      },
    },
  },
  methods: {
    /** Turns the last full state of the box around, also while it shows "some". */
    categoryAction(category: Category): void {
      const { table, actionColumn: column } = this
      if (!column) return
      // With rows on, off, off the box shows "some" over a stored false, so the first click turns
      // the whole category on and the second turns it off.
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
          // Rows whose own control is disabled or hidden keep their value, so the box changes no
          // row that the user couldn't change singly.
          if (isControlDisabled(row, control) || isCellHidden(row, column.field)) continue
          // Written through the reactive proxy, so that cells showing this member redraw even if
          // the row was handed in as a plain object.
          Reflect.set(reactive(row), actionField, state)
        }
      }
      // Comes after the loop, when the rows already have their new values. Listeners of the event
      // below therefore find category, rows and head up to date.
      table.setHeadState(column)
      $emit(this, 'category-action', { column, category, enableState: state })
    },

    renderTitle(category: Category): VNode {
      const { groupInfo, $slots, tableSlots } = this
      const isExpanded = this.isExpanded(category)
      // The title and the arrow inside it share this handler. If the event went on from the arrow
      // to the title, the category would be toggled twice and stay as it was.
      const toggle = (event: Event) => {
        event.stopPropagation()
        this.toggleCategory(category)
      }
      // The click handler is set even where groups can't fold, since `toggleCategory` returns
      // early then.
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
      // A slot of this component goes before the table's slot of the same name; if neither yields
      // anything, the key is the title.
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
    // In virtual scrolling the outer box has the height of all rows and the inner table is moved
    // down to the first drawn one. With 100 rows of 30px, of which 49 up to 70 are drawn, that is
    // 3000px and a shift of 1470px.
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
                // `place` comes with the entry and isn't counted in the drawn slice, so a row
                // keeps its key while the window moves. The third row of category "a" is "a:2".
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
    // The rows are a slot function that yields false once the category is folded, so the
    // transition stays mounted and can slide the leaving rows shut.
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
