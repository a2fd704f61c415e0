import { defineComponent } from 'vue'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { provide } from '#kit/core/provide.ts'
import '#kit/core/theme.css'
import './segments.css'

interface Segment {
  readonly value: string
  readonly disabled: boolean
}

/** A row of segments of which one is active. */
export const SegmentControl = defineComponent({
  name: 'SegmentControl',
  mixins: [provide('segment-control')],
  props: { modelValue: { type: String, default: '' } },
  emits: eventNames('update:model-value', 'change'),
  data: () => ({ segments: [] as readonly Segment[] }),
  computed: {
    /**
     * The one segment that the Tab key reaches. A segment is activated by the focus: if Tab stopped at
     * each of them, passing through would change the choice.
     */
    tabStop(): string | undefined {
      const enabled = this.segments.filter(segment => !segment.disabled)
      return (enabled.find(({ value }) => value === this.modelValue) ?? enabled[0])?.value
    },
  },
  methods: {
    register(segment: Segment): void {
      this.segments = [...this.segments, segment]
    },
    unregister(segment: Segment): void {
      this.segments = this.segments.filter(other => other !== segment)
    },
    activate(value: string): void {
      $emit(this, 'update:model-value', value)
      $emit(this, 'change', value)
    },
    enabledItems(): readonly HTMLElement[] {
      return [...this.$el.querySelectorAll('.v-segment-item:not(.v-segment-item--disabled)')]
    },
    /** When an app focuses the control itself. As any focus does, this one chooses the segment, and is meant to. */
    handleFocus(): void {
      this.enabledItems()[0]?.focus()
    },
    handleKeydown(event: KeyboardEvent): void {
      const step = arrowStep(event, this.$el)
      if (!step) return
      event.preventDefault()
      const items = this.enabledItems()
      // When the owner has refused a choice, the focus is on another segment than the active one.
      const focused = items.findIndex(item => item.contains(event.target as Node))
      const start =
        focused < 0 ? items.findIndex(item => item.matches('.v-segment-item--active')) : focused
      if (start >= 0) items.at((start + step) % items.length)?.focus()
    },
  },
  render() {
    const root = {
      class: 'v-segment-control',
      role: 'radiogroup',
      tabindex: -1,
      onFocus: this.handleFocus,
      // A press between two segments would give the control the focus, and with it choose the first one.
      onMousedown: (event: MouseEvent) => event.preventDefault(),
      onKeydown: this.handleKeydown,
    }
    return <div {...root}>{this.$slots.default?.()}</div>
  },
})
