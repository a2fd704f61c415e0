import { isFunction, noop } from 'es-toolkit'
import { defineComponent, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import type { DraggableOptions } from '../table-props.ts'
import type { ColumnAction, TableColumn, TableRow } from '../table-types.ts'
import { handleShown, tableCellContent } from './cell-content.tsx'

const value = {
  type: [String, Number, Boolean, Object, Array] as PropType<string | number | boolean | object>,
  default: undefined,
}

export const tableCellProps = {
  column: { type: Object as PropType<TableColumn>, default: () => ({}) },
  value,
  initialValue: value,
  /** The row */
  item: { type: Object as PropType<TableRow>, default: () => ({}) },
  fieldKey: String,
  /** The place of the row, and that of the column */
  index: { type: Number, default: 0 },
  cindex: { type: Number, default: 0 },
  /** The cell unfolds to other content while `expand` is set. */
  expandable: Boolean,
  expand: Boolean,
  /** The slot `expandSlot` draws that content, else the slot "basic-expand-default". */
  hasExpandSlot: Boolean,
  expandSlot: String,
  showExpandIcon: Boolean,
  action: String as PropType<ColumnAction>,
  isActionDisabled: Boolean,
  tooltip: { type: [String, Boolean, Object] as PropType<TooltipValue>, default: undefined },
  /** Accepted from callers, but changes nothing: a slot is used wherever there is one. */
  useFieldSlot: Boolean,
  fieldSlot: String,
  contentFn: Function as PropType<TableColumn['fn']>,
  getHtml: Function as PropType<TableColumn['getHtml']>,
  updateItem: { type: Function as PropType<(value: unknown) => void>, default: noop },
  hidden: Boolean,
  isDraggable: { type: [Boolean, Object] as PropType<boolean | DraggableOptions>, default: false },
}

/** A cell as the data table draws it, for callers with rows of their own */
export const TableCell = defineComponent({
  name: 'TableCell',
  props: tableCellProps,
  emits: eventNames('action-change', 'toggle-expand'),
  render() {
    const { $slots, action, contentFn: fn, getHtml, expandSlot, fieldSlot } = this
    const id = this.$attrs['orli-id']
    const expansion = this.hasExpandSlot && expandSlot ? $slots[expandSlot] : undefined
    const slots = expansion ? { ...$slots, 'basic-expand-default': expansion } : $slots
    const content = tableCellContent(
      {
        column: { ...this.column, action, fn: isFunction(fn) ? fn : undefined, getHtml },
        row: this.item,
        value: this.value,
        initialValue: this.initialValue,
        position: this.cindex,
        isExpandable: this.expandable,
        isExpanded: this.expand,
        hasExpandIcon: this.showExpandIcon,
        isActionDisabled: this.isActionDisabled,
        isHidden: this.hidden,
        tooltip: this.tooltip,
        slotName: fieldSlot,
        handle: handleShown(this.isDraggable),
        rowName: '',
        id: typeof id === 'string' ? id : undefined,
        update: this.updateItem,
        // With the arguments that the control's own event has
        onActionChange: (changed, event, radio) =>
          $emit(this, 'action-change', ...(radio ? [event, radio] : [changed, event])),
        onToggleExpand: () => $emit(this, 'toggle-expand'),
      },
      slots,
    )
    return <td>{content}</td>
  },
})
