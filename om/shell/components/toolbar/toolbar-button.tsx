import { defineComponent } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { buttonDisplays } from '#kit/core/button/button-types.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import '../icon-styles.css'

/** A button of the toolbar: an icon with a tooltip, or a text. Content of its slot opens below it as a dropdown. */
export const OMToolbarButton = defineComponent({
  name: 'OMToolbarButton',
  props: {
    /** as a host writes it: "icon", or how the button shows its text */
    type: { type: String, default: 'icon' },
    icon: { type: String, default: '' },
    text: { type: String, default: '' },
    suffix: { type: String, default: undefined },
    disabled: { type: Boolean, default: false },
    alignment: { type: String, default: undefined },
  },
  emits: { click: (_event: MouseEvent) => true },
  setup(props, { emit, slots }) {
    const icon = () => (
      <Icon
        name={props.icon}
        svgIconSet="om-toolbar-icon"
        useOrliId={false}
        disabled={props.disabled}
      />
    )

    return () => {
      const isIcon = props.type === 'icon'
      const type = isIcon ? 'styleless' : slots.default ? 'dropdown' : undefined
      const content = isIcon ? { icon } : { default: () => props.text }
      return (
        <Button
          orliId="toolbar-button"
          class={isIcon ? 'toolbar-icon-btn' : 'toolbar-text-btn'}
          display={buttonDisplays.find(display => display === props.type)}
          type={type}
          suffix={props.suffix}
          disabled={props.disabled}
          alignment={props.alignment}
          tooltip={isIcon && props.text}
          aria-label={isIcon ? props.text : undefined}
          onClick={(event: MouseEvent) => emit('click', event)}
        >
          {slots.default ? { ...content, dropdown: slots.default } : content}
        </Button>
      )
    }
  },
})
