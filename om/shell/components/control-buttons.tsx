import { defineComponent, inject } from 'vue'
import { useControlStore } from '../stores/control.ts'
import { eventBusKey } from '../viewer/event-bus.ts'
import { OMControlButton } from './control-button.tsx'

/** The ways to the previous and the next item. Their names are the keys that do the same. */
export const OMControlButtons = defineComponent({
  name: 'OMControlButtons',
  setup() {
    const bus = inject(eventBusKey)!
    const control = useControlStore()
    return () => [
      <OMControlButton
        key="prev"
        class="prev-btn"
        icon="btn-icn-back"
        aria-label="←"
        visible={control.hasPrev}
        onClick={() => bus.emit('prev')}
      />,
      <OMControlButton
        key="next"
        class="next-btn"
        icon="btn-icn-next"
        aria-label="→"
        visible={control.hasNext}
        onClick={() => bus.emit('next')}
      />,
    ]
  },
})
