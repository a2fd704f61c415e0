import { defineComponent, nextTick, type PropType } from 'vue'
import { isList } from '#common/is-list.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/instance-id.ts'
import { slugify } from '#kit/core/text/slugify.ts'
import type { RowScroller } from './row-scrollers.ts'
import {
  fieldText,
  isChoice,
  isOption,
  isReachable,
  type OptionEntry,
  type OptionValue,
  type SelectOption,
} from './select-option.ts'

/**
 * The row of a list that keys or the pointer have reached, and that Enter would choose. The component made
 * from it draws the rows, with these ids, in an area that it has as `list`.
 */
export const activeRow = defineComponent({
  mixins: [uuid],
  props: {
    options: { type: Array as PropType<readonly OptionEntry[]>, default: () => [] },
    /** What is chosen: a list for several options */
    value: {
      type: [Array, Number, String, Boolean] as PropType<readonly unknown[] | OptionValue>,
      default: '',
    },
    valueField: { type: String, default: 'value' },
  },
  emits: eventNames('hover-index'),
  data() {
    return {
      /** -1 for none. A list that opens without a choice begins with its first row, for Enter. */
      activeIndex: isList(this.value)
        ? 0
        : Math.max(findValue(this.options, this.valueField, this.value), 0),
    }
  },
  watch: {
    activeIndex: { immediate: true, handler: 'reportActiveIndex' },
  },
  methods: {
    list(): RowScroller | undefined {
      return this.$refs.list as RowScroller | undefined
    },
    rowId(option: SelectOption): string {
      return slugify(`option-${fieldText(option, this.valueField)}-${this.uuid}`)
    },
    async reportActiveIndex(index: number): Promise<void> {
      await nextTick()
      $emit(this, 'hover-index', index)
    },
    /**
     * Goes to the next row in a direction that can be chosen. "none" begins with the row at `from`
     * itself, and leaves no row active where none follows.
     */
    moveActiveIndex(direction: 'up' | 'down' | 'none', from?: number): boolean {
      const start = from ?? this.activeIndex
      const step = direction === 'up' ? -1 : 1
      let index = direction === 'none' ? Math.max(start, 0) : start + step
      while (index >= 0 && index < this.options.length && !isReachable(this.options[index])) {
        index += step
      }
      if (index >= 0 && index < this.options.length) {
        this.setActiveIndex(index)
        return true
      }
      if (direction === 'none') this.clearSelection()
      return false
    },
    setActiveIndex(index: number, { ensureVisible = true } = {}): void {
      if (index < 0 || index >= this.options.length) return
      this.activeIndex = index
      if (ensureVisible) void this.showActiveRow()
    },
    setActiveIndexByValue(value: unknown): void {
      this.activeIndex = findValue(this.options, this.valueField, value)
    },
    getActiveIndex(): number {
      return this.activeIndex < this.options.length ? this.activeIndex : -1
    },
    getActiveOption(): OptionEntry | undefined {
      return this.options[this.activeIndex]
    },
    /** The element id of the active row; "" for none */
    getActiveOptionAria(): string {
      const option = this.getActiveOption()
      return isOption(option) ? this.rowId(option) : ''
    },
    /** No row is active any more. What is chosen stays. */
    clearSelection(): void {
      this.activeIndex = -1
    },
    async showActiveRow(): Promise<void> {
      await nextTick()
      this.list()?.showRow(this.activeIndex, this.getActiveOptionAria())
    },
  },
})

/** -1 without such an option */
function findValue(options: readonly OptionEntry[], valueField: string, value: unknown): number {
  return options.findIndex(entry => isChoice(entry) && entry[valueField] === value)
}
