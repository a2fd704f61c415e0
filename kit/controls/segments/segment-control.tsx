import { defineComponent } from 'vue'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { TrapFocus } from '#kit/core/focus/trap-focus.tsx'
import { provide } from '#kit/core/provide.ts'
import '#kit/core/theme.css'
import './segments.css'

/** A row of segments of which one is active. */
export const SegmentControl = defineComponent({
  name: 'SegmentControl',
  mixins: [provide('segment-control')],
  props: { modelValue: { type: String, default: '' } },
  emits: eventNames('update:model-value', 'change'),
  methods: {
    activate(value: string): void {
      $emit(this, 'update:model-value', value)
      $emit(this, 'change', value)
    },
    handleKeydown(event: KeyboardEvent): void {
      const root: HTMLElement = this.$el
      const step = arrowStep(event, root)
      if (!step) return
      event.preventDefault()
      const items = [
        ...root.querySelectorAll<HTMLElement>('.v-segment-item:not(.v-segment-item--disabled)'),
      ]
      const active = items.findIndex(item => item.matches('.v-segment-item--active'))
      if (active < 0) return
      items.at((active + step) % items.length)?.focus()
    },
  },
  render() {
    const root = { class: 'v-segment-control', role: 'radiogroup', onKeydown: this.handleKeydown }
    return <TrapFocus {...root}>{{ default: () => this.$slots.default?.() }}</TrapFocus>
  },
})
