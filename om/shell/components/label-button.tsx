/*
 * Draws a text as a styleless button and passes its click on. `active` changes only the look, so a
 * parent that needs the state announced adds an attribute such as `aria-current`, which falls
 * through to the button.
 */
import { defineComponent } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import './label-button.css'

export const OMLabelButton = defineComponent({
  name: 'OMLabelButton',
  props: {
    text: { type: String, required: true },
    active: { type: Boolean, default: false },
    disabled: { type: Boolean, default: false },
    tooltip: { type: String, default: undefined },
  },
  emits: { click: (_event: MouseEvent) => true },
  // The text is read inside the slot, so a changed `text` is drawn anew.
  setup(props, { emit }) {
    return () => (
      <Button
        orliId="label-button"
        type="styleless"
        class={['label', { 'label-active': props.active, 'label-disabled': props.disabled }]}
        disabled={props.disabled}
        tooltip={props.tooltip ?? false}
        onClick={(event: MouseEvent) => emit('click', event)}
      >
        {{ default: () => props.text }}
      </Button>
    )
  },
})
