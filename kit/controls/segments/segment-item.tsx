/*
 * Draws one radio of a group and connects it with the control it is injected from. The choice is
 * held by the control's modelValue, so an item only asks for it: a click moves the focus, the
 * focus calls activate, and the control emits. The item looks active once the owner has passed the
 * new value back. Without a control around it, it is drawn inactive and out of the Tab order.
 */
import { defineComponent, type PropType, withDirectives } from 'vue'
import { inject, type Provided } from '#kit/core/provide.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import type { SegmentControl } from './segment-control.tsx'

/** One segment of the control around it. */
export const SegmentItem = defineComponent({
  name: 'SegmentItem',
  mixins: [
    inject<'segment-control', Provided<InstanceType<typeof SegmentControl>>>('segment-control'),
  ],
  props: {
    value: { type: String, required: true },
    disabled: Boolean,
    /** Says that something new is there. */
    dot: Boolean,
    tooltip: {
      type: [String, Object, Boolean] as PropType<TooltipValue | boolean>,
      default: false,
    },
  },
  computed: {
    // Values must be unique within a control: two items with the same one would both be active.
    active(): boolean {
      return this['segment-control']?.instance.modelValue === this.value
    },
  },
  // Hands over the component itself, not a copy of its value and disabled state; the same object
  // is handed over again on leaving.
  mounted() {
    this['segment-control']?.register(this)
  },
  beforeUnmount() {
    this['segment-control']?.unregister(this)
  },
  methods: {
    // A disabled item can still receive the focus from a click, so the check is here, where click
    // and focus both pass.
    activate(): void {
      if (!this.disabled) this['segment-control']?.instance.activate(this.value)
    },
    /**
     * The control keeps a press from moving the focus, so the click does, and the focus activates the
     * segment. One that has the focus already is activated here.
     */
    handleClick(): void {
      // Focusing an element that has the focus fires no event. Without this branch, a second click
      // on a segment whose choice was refused would do nothing.
      if (document.activeElement === this.$el) this.activate()
      else this.$el.focus()
    },
  },
  render() {
    const { disabled, active, dot, $slots } = this
    const root = {
      class: [
        'v-segment-item',
        { 'v-segment-item--active': active, 'v-segment-item--disabled': disabled },
      ],
      role: 'radio',
      tabindex: this['segment-control']?.instance.tabStop === this.value ? 0 : -1,
      'aria-checked': active,
      'aria-disabled': disabled,
      onClick: this.handleClick,
      onFocus: this.activate,
    }
    const item = (
      <div {...root}>
        {$slots.icon?.({ disabled })}
        {$slots.default && (
          <span
            class={['v-segment-item__content', { 'v-segment-item__content--disabled': disabled }]}
          >
            {$slots.default()}
          </span>
        )}
        {(dot || $slots.suffix) && (
          <span class="suffix">
            {dot && (
              <span
                class={['v-segment-item__dot', { 'v-segment-item__dot--disabled': disabled }]}
              />
            )}
            {$slots.suffix?.()}
          </span>
        )}
      </div>
    )
    // True has no text to show, so it means the same as false: no tooltip.
    const tip = typeof this.tooltip === 'boolean' ? false : this.tooltip
    return withDirectives(item, [[tooltip, tip]])
  },
})
