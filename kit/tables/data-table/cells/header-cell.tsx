import { defineComponent, type PropType, type VNode, withDirectives } from 'vue'
import { Checkbox } from '#kit/controls/choice/checkbox.tsx'
import { Whitetip } from '#kit/controls/info/whitetip.tsx'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { isPressByKey } from '#kit/core/dom/click-by-key.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TableColumn } from '../table-types.ts'
import './table-icons.ts'

const sortStates = { ASC: 'ascending', DESC: 'descending' } as const

/** The head of a column: its title, how it sorts the table, or a checkbox for all rows. */
export const TableHeaderCell = defineComponent({
  name: 'TableHeaderCell',
  mixins: [stringKey, useConfigConsumer('tableHeaderCell', 'HeaderCell')],
  props: {
    columnKey: { type: [String, Number] as PropType<string | number>, default: uuid },
    column: { type: Object as PropType<TableColumn>, default: () => ({}) },
    /** Automation id */
    cellId: String,
    tooltip: { type: String, default: undefined },
    /** Place in its row of the header */
    cindex: { type: Number, default: -1 },
    /** The name of the column's slots */
    slotName: String,
    isActionDisabled: Boolean,
    /** Only leaves out the sorter's icon: `sort` is emitted all the same, and the table refuses it. */
    disableSort: Boolean,
    /** The table is sorted by this column. */
    sorting: Boolean,
    /** More properties for the sorter's icon */
    sortIcon: { type: Object, default: () => ({}) },
  },
  emits: eventNames('action-change', 'sort'),
  methods: {
    sort(): void {
      $emit(this, 'sort')
    },
    sortByKey(event: KeyboardEvent): void {
      if (!isPressByKey(event)) return
      event.preventDefault()
      this.sort()
    },
    renderSorter(order: string | undefined): VNode | undefined {
      if (this.disableSort) return undefined
      const icon = {
        name: order === 'ASC' ? 'data-table-sort-up' : 'data-table-sort-down',
        class: 'v-table-column-sorter',
        svgIconSet: 'set16',
        ...this.getHeaderCellConfigValue('sortIcon'),
      }
      return <Icon {...icon} />
    },
    renderTitle(): VNode | undefined {
      const { title } = this.column
      return title ? <span class="cell-title">{title}</span> : undefined
    },
    renderTip(): VNode | undefined {
      const { tip } = this.column
      if (!tip) return undefined
      const slot = this.$slots[`${this.slotName}.tip`]
      const attributes = {
        size: 'small' as const,
        content: typeof tip === 'string' ? tip : (false as const),
        // A click on the tip must not sort the table.
        onClick: (event: MouseEvent) => event.stopPropagation(),
      }
      return <Whitetip {...attributes}>{slot && { default: slot }}</Whitetip>
    },
    renderAction(): VNode {
      const { column, cellId } = this
      // Radio buttons have none that would be for all rows.
      const isBox = column.action !== 'radio'
      const cell = { class: 'action-cell cell', onClick: this.sort }
      return (
        <div {...cell}>
          {isBox && [
            <Checkbox
              modelValue={column.enableState === true}
              indeterminate={column.enableIndeterminate === true}
              disabled={this.isActionDisabled}
              stopPropagation
              ariaLabel={column.title || this._i18n('common', 'selected')}
              activeFormItem={false}
              orliId={cellId && `${cellId}-head-action`}
              onChange={() => $emit(this, 'action-change')}
            />,
            this.renderTitle(),
            this.renderSorter(column.sort || undefined),
          ]}
          {this.renderTip()}
        </div>
      )
    },
    renderHead(): VNode {
      const { column, cindex, $slots, slotName } = this
      const slot = $slots.th ?? $slots[`${slotName}.th`]
      // Where the table isn't sorted by this column, the order that a click would give it
      const order = this.sorting ? column.sort || undefined : (column.defaultSortOrder ?? 'ASC')
      const cell = { class: 'head-cell cell', onClick: this.sort }
      return (
        <div {...cell}>
          {slot?.({ title: column.title, column, cindex }) ?? this.renderTitle()}
          {this.renderSorter(order)}
          {this.renderTip()}
        </div>
      )
    },
  },
  render() {
    const { column, columnKey, cindex } = this
    const hasAction = column.action && column.headerAction !== 'none'
    const cell = {
      name: String(columnKey),
      role: 'columnheader',
      tabindex: -1,
      'aria-sort': column.sort ? sortStates[column.sort] : 'none',
      'aria-colindex': cindex + 1,
      'orli-id': this.cellId,
      onKeydown: this.sortByKey,
    } as const
    return withDirectives(
      <th {...cell}>
        <div class="inner-cell">{hasAction ? this.renderAction() : this.renderHead()}</div>
      </th>,
      [[tooltip, this.tooltip ?? false]],
    )
  },
})
