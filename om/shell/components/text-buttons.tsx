import { defineComponent } from 'vue'
import { Button } from '#kit/core/button/button.tsx'

/** A filled button with a text. */
export const OMSquareButton = defineComponent({
  name: 'OMSquareButton',
  emits: { click: (_event: MouseEvent) => true },
  setup(_props, { emit, slots }) {
    return () => (
      <Button
        orliId="square-button"
        class="btn"
        onClick={(event: MouseEvent) => emit('click', event)}
      >
        {{ default: slots.default }}
      </Button>
    )
  },
})

/** A button of which only the outline and the text show. */
export const OMGhostButton = defineComponent({
  name: 'OMGhostButton',
  emits: { click: (_event: MouseEvent) => true },
  setup(_props, { emit, slots }) {
    return () => (
      <Button
        orliId="ghost-button"
        class="btn"
        type="footbar-border"
        onClick={(event: MouseEvent) => emit('click', event)}
      >
        {{ default: slots.default }}
      </Button>
    )
  },
})
