/*
 * Draws a pressable icon on the kit's button and passes the click on as its own event. Attributes
 * that aren't props fall through to the button and win over those set here, so a parent can give
 * an `aria-label` without a tooltip.
 */
import { defineComponent, type PropType } from 'vue'
import type { Alignment } from '#kit/core/align/use-align.ts'
import { Button } from '#kit/core/button/button.tsx'
import { Icon } from '#kit/core/icon/icon.tsx'
import './icon-styles.css'

/** A bare icon that can be pressed. Content of its slot opens below it as a dropdown. */
export const OMIconButton = defineComponent({
  name: 'OMIconButton',
  props: {
    icon: { type: String, required: true },
    disabled: { type: Boolean, default: false },
    alignment: { type: [String, Object] as PropType<Alignment>, default: undefined },
    /** also what a screen reader says */
    tooltip: { type: String, default: undefined },
  },
  emits: { click: (_event: MouseEvent) => true },
  setup(props, { emit, slots }) {
    // A function because the button takes it as a slot; `icon` and `disabled` are read anew
    // whenever it is drawn.
    const icon = () => (
      <Icon name={props.icon} svgIconSet="om-icon" useOrliId={false} disabled={props.disabled} />
    )
    // The `dropdown` key is left out entirely when the slot is empty.
    return () => (
      <Button
        orliId="icon-button"
        display="icon"
        type="styleless"
        disabled={props.disabled}
        alignment={props.alignment}
        tooltip={props.tooltip ?? false}
        aria-label={props.tooltip}
        onClick={(event: MouseEvent) => emit('click', event)}
      >
        {slots.default ? { icon, dropdown: slots.default } : { icon }}
      </Button>
    )
  },
})
