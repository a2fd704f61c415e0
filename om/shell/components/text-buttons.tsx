import { defineComponent } from 'vue'
import { Button } from '#kit/core/button/button.tsx'

const textButton = (name: string, orliId: string, type?: 'footbar-border') =>
  defineComponent({
    name,
    emits: { click: (_event: MouseEvent) => true },
    setup(_props, { emit, slots }) {
      return () => (
        <Button
          orliId={orliId}
          class="btn"
          type={type}
          onClick={(event: MouseEvent) => emit('click', event)}
        >
          {{ default: slots.default }}
        </Button>
      )
    },
  })

/** A filled button with a text. */
export const OMSquareButton = textButton('OMSquareButton', 'square-button')

/** A button of which only the outline and the text show. */
export const OMGhostButton = textButton('OMGhostButton', 'ghost-button', 'footbar-border')
