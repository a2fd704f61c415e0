/*
 * Wraps a single select and gives options that have a `datePicker` a row with a calendar. A
 * finished range comes back through the callback put into the option; the select then emits the
 * range, emits the option's value and closes the list. Other options pass through unchanged.
 */
import { defineComponent, markRaw, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { SelectOption } from '../select/select-option.ts'
import { SingleSelect } from '../select/single-select.tsx'
import { DateRangeOption } from './date-range-option.tsx'

/**
 * Options may be made reactive by Vue; the mark keeps it from wrapping the component definition
 * inside them.
 */
const rangeRow = markRaw(DateRangeOption)

/** A select some of whose options are ranges that the person picks in a calendar. */
export const DateSelect = defineComponent({
  name: 'DateSelect',
  inheritAttrs: false,
  props: {
    modelValue: String,
    options: { type: Array as PropType<readonly SelectOption[] | null>, default: () => [] },
  },
  emits: eventNames('date-picker-value-change', 'update:model-value'),
  computed: {
    innerOptions(): readonly SelectOption[] {
      // The prop's default covers only undefined, so null is turned into an empty list here.
      return (this.options ?? []).map(option =>
        option.datePicker
          ? {
              ...option,
              useComponent: rangeRow,
              onDatePickerValueChange: this.onDatePickerValueChange,
            }
          : option,
      )
    },
  },
  methods: {
    /** For the template's listeners alone: handlers subscribed by `$on` don't get what the select tells. */
    emitValue(value: unknown): void {
      this.$.emit('update:model-value', value)
    },
    onDatePickerValueChange(value: unknown, range: readonly Date[]): void {
      $emit(this, 'date-picker-value-change', value, range)
      this.emitValue(value)
      ;(this.$refs.select as InstanceType<typeof SingleSelect>).closeDropdown()
    },
  },
  render() {
    const select = {
      ...this.$attrs,
      modelValue: this.modelValue,
      'onUpdate:modelValue': this.emitValue,
      options: this.innerOptions,
    }
    return <SingleSelect ref="select" {...select} />
  },
})
