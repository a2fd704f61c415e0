import { defineComponent, type VNodeChild } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import { markedRow, SelectBaseOption } from './base-option.tsx'
import '#kit/core/field/choice-icon.css'

/** A row with a checkbox, for lists of which several options are chosen. */
export const SelectCheckOption = defineComponent({
  name: 'SelectCheckOption',
  extends: SelectBaseOption,
  emits: eventNames('toggle'),
  computed: {
    kindClass(): ClassValue {
      // choice-icon.css draws the box by "v-checkbox-wrapper" and the state beside it.
      return ['check', 'v-checkbox-wrapper', { checked: this.isSelected, active: this.activated }]
    },
  },
  methods: {
    onClick(event: MouseEvent): void {
      this.toggle()
      $emit(this, 'toggle', event)
    },
    renderContent(): VNodeChild {
      return [
        <Icon name="checkbox-icon" class="v-checkbox-icon" sprite />,
        this.renderOptionIcon(),
        this.renderText(),
        this.renderSuffix(),
      ]
    },
  },
  render() {
    return this.renderRow({ ...markedRow, 'aria-checked': this.isSelected ?? false })
  },
})
