import { defineComponent, onBeforeUnmount, type PropType, shallowRef, watch } from 'vue'
import type { GridInstance } from '../grid-instance.ts'

/** The element in which a grid lives. The grid comes and goes with it. */
export const HotWrapper = defineComponent({
  name: 'HotWrapper',
  props: {
    hotCreator: {
      type: Function as PropType<(element: HTMLElement) => GridInstance>,
      required: true,
    },
  },
  setup(props, { expose }) {
    const root = shallowRef<HTMLElement | null>(null)
    // Not reactive inside: the grid changes with every frame.
    const hot = shallowRef<GridInstance | null>(null)
    const replace = (grid: GridInstance | null): void => {
      hot.value?.destroy()
      hot.value = grid
    }
    watch(root, element => replace(element && props.hotCreator(element)), { flush: 'post' })
    onBeforeUnmount(() => replace(null))
    expose({ hot })
    return () => <div ref={root} class="orli-o-sh-grid" />
  },
})
