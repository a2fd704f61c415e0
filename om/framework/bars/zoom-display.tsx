import { defineComponent } from 'vue'

/** The button between the zoom buttons: it fits the page or resets the zoom, and says which. */
export const ZoomDisplay = defineComponent({
  name: 'ZoomDisplay',
  props: {
    text: { type: String, required: true },
    tooltip: { type: String, required: true },
    disabled: Boolean,
  },
  emits: { click: (_event: MouseEvent) => true },
  setup(props, { emit }) {
    return () => (
      <button
        type="button"
        class="fbar-btn fbar-display"
        title={props.tooltip}
        disabled={props.disabled}
        onClick={event => emit('click', event)}
      >
        {props.text}
      </button>
    )
  },
})
