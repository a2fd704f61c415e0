/*
 * A button for the floating bars: it wraps the shared icon button and adds the look and the
 * pressed state of a tool.
 */
import { defineComponent } from 'vue'
import { OMIconButton } from '#om/shell/components/icon-button.tsx'

/**
 * Vue turns an absent Boolean prop into false. The default of undefined prevents that for active,
 * so aria-pressed is left out on buttons that aren't tools.
 */
export const FloatingBarButton = defineComponent({
  name: 'FloatingBarButton',
  props: {
    icon: { type: String, required: true },
    tooltip: { type: String, required: true },
    /** Whether this tool is in use. Absent for buttons that aren't tools. */
    active: { type: Boolean, default: undefined },
    disabled: Boolean,
  },
  emits: { click: (_event: MouseEvent) => true },
  setup(props, { emit }) {
    return () => (
      <OMIconButton
        class={['fbar-btn', { 'fbar-btn-active': props.active }]}
        icon={props.icon}
        tooltip={props.tooltip}
        disabled={props.disabled}
        aria-pressed={props.active}
        onClick={event => emit('click', event)}
      />
    )
  },
})
