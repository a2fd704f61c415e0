import { defineComponent, inject, onMounted, shallowRef, watch } from 'vue'
import { bindBackgroundClose } from '#om/shell/input/background-close.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { eventBusKey } from '#om/shell/viewer/event-bus.ts'
import { type Scrollable, useScrollable } from './scrollable.ts'
import './scroll-wrapper.css'

/** What a mounted `ScrollWrapper` exposes. */
export interface ScrollWrapperInstance {
  readonly scrollable: Scrollable
}

/** The scrolling element of an item view. A click beside its content closes the viewer. */
export const ScrollWrapper = defineComponent({
  name: 'ScrollWrapper',
  props: {
    disableHorizontal: { type: Boolean, default: false },
  },
  setup(props, { slots, expose }) {
    const element = shallowRef<HTMLElement | null>(null)
    const scrollable = useScrollable(element)
    const eventBus = inject(eventBusKey, null)
    expose({ scrollable })
    onMounted(() => bindBackgroundClose(element.value!, eventBus))

    // The next file starts at its beginning. At once: a hidden element can't scroll, and the browser
    // brings its old position back when it shows again.
    const item = useItemStore()
    watch(
      () => item.itemId,
      () => scrollable.scrollTo(0, 0),
      { flush: 'sync' },
    )

    return () => (
      <div
        ref={element}
        class={['el', scrollable.classes, { 'hidden-overflow-x': props.disableHorizontal }]}
      >
        {slots.default?.()}
      </div>
    )
  },
})
