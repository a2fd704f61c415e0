import { defineComponent, inject, onMounted, shallowRef } from 'vue'
import { bindBackgroundClose } from '../input/background-close.ts'
import { eventBusKey } from '../viewer/event-bus.ts'
import './item-wrapper.css'

/** Holds what an item shows. A click beside it closes the viewer. */
export const OMItemWrapper = defineComponent({
  name: 'OMItemWrapper',
  props: {
    /** whether the content is centred both ways */
    flexCenter: { type: Boolean, default: false },
  },
  setup(props, { slots }) {
    const eventBus = inject(eventBusKey, null)
    const element = shallowRef<HTMLElement | null>(null)
    onMounted(() => bindBackgroundClose(element.value!, eventBus))
    return () => (
      <div ref={element} class={['el', { 'flex-center': props.flexCenter }]}>
        {slots.default?.()}
      </div>
    )
  },
})
