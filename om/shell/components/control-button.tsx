import { defineComponent } from 'vue'
import { OMIconButton } from './icon-button.tsx'
import './control-button.css'

/** One of the two buttons beside the document. Its place stays taken while it isn't visible. */
export const OMControlButton = defineComponent({
  name: 'OMControlButton',
  props: {
    icon: { type: String, required: true },
    visible: { type: Boolean, default: false },
  },
  emits: { click: (_event: MouseEvent) => true },
  setup(props, { emit }) {
    return () => (
      <OMIconButton
        class={['cbtn', { hidden: !props.visible }]}
        icon={props.icon}
        disabled={!props.visible}
        onClick={event => emit('click', event)}
      />
    )
  },
})
