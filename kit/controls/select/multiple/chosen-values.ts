import { defineComponent, type PropType } from 'vue'
import { isList } from '#common/is-list.ts'
import { isRecord } from '#common/is-record.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { BaseSelect } from '../base-select.ts'
import { isGroupHeader, type SelectOption } from '../select-option.ts'

/**
 * A select whose value lists the values of the chosen options. A label that was typed, or found by a search,
 * stands there as a record of its own. Only the owner changes the value: this asks for a new one.
 */
export const ChosenValuesSelect = defineComponent({
  extends: BaseSelect,
  props: {
    modelValue: { type: Array as PropType<readonly unknown[]>, default: () => [] },
  },
  emits: eventNames('item-removed'),
  computed: {
    /** Values of options, and labels that are records of their own */
    entries(): readonly unknown[] {
      return isList(this.modelValue) ? this.modelValue : []
    },
    valueArray(): readonly unknown[] {
      return this.entries.map(this.valueOf)
    },
    chosenValues(): ReadonlySet<unknown> {
      return new Set(this.valueArray)
    },
    selectedOptions(): readonly SelectOption[] {
      return this.entries.map(entry =>
        isRecord(entry)
          ? entry
          : { type: 'normal', ...(this.getOptionByValue(entry) ?? this.strayOption(entry)) },
      )
    },
  },
  methods: {
    valueOf(entry: unknown): unknown {
      return isRecord(entry) ? entry[this.valueField] : entry
    },
    /** For a value without an option: its label shows the value, so that it can be removed. */
    strayOption(value: unknown): SelectOption {
      const areOptionsToCome = this.options === null || this.loading
      return { [this.valueField]: value, [this.displayField]: areOptionsToCome ? '' : value }
    },
    isOptionSelected(option: SelectOption): boolean {
      return !isGroupHeader(option) && this.chosenValues.has(option[this.valueField])
    },
    setValue(value: readonly unknown[]): void {
      $emit(this, 'update:model-value', value)
    },
    /** The value with an entry in the place of the target, or at the end; without one it is removed. */
    getNewValue(entry: unknown, targetOption?: SelectOption): unknown[] {
      const value = [...this.entries]
      const added = entry === undefined ? [] : [entry]
      const position = targetOption ? this.valueArray.indexOf(targetOption[this.valueField]) : -1
      value.splice(position === -1 ? value.length : position, position === -1 ? 0 : 1, ...added)
      return value
    },
    removeSelect(position: number): void {
      this.setValue(this.entries.filter((_, i) => i !== position))
    },
    onItemRemoved(values: readonly unknown[], rest: readonly SelectOption[]): void {
      const removed = new Set(values)
      this.setValue(this.entries.filter(entry => !removed.has(this.valueOf(entry))))
      $emit(this, 'item-removed', values, rest)
    },
  },
})
