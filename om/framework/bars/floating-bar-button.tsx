import { defineComponent } from 'vue'
import { BarIcon, type BarIconName } from './bar-icon.tsx'

/** An icon button of the floating bar. */
export const FloatingBarButton = defineComponent({
  name: 'FloatingBarButton',
  props: {
    icon: { type: String as () => BarIconName, required: true },
    tooltip: { type: String, required: true },
    /** The tool in use. Left out, the button is no tool. */
    active: { type: Boolean, default: undefined },
    disabled: Boolean,
  },
  emits: { click: (_event: MouseEvent) => true },
  setup(props, { emit }) {
    return () => (
      <button
        type="button"
        class={['fbar-btn', { 'fbar-btn-active': props.active }]}
        title={props.tooltip}
        aria-label={props.tooltip}
        aria-pressed={props.active}
        disabled={props.disabled}
        onClick={event => emit('click', event)}
      >
        <BarIcon name={props.icon} />
      </button>
    )
  },
})
