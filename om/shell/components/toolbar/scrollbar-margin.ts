import { nextTick, onMounted, type Ref, type ShallowRef, shallowRef, watch } from 'vue'
import { isChromeItself } from '#common/browser.ts'
import { useViewStore } from '../../stores/view.ts'
import { measureScrollbarSize } from './scrollbar-size.ts'

/** px that the toolbar needn't keep clear of a scroll bar in Chrome */
const spareInChrome = 2

/** px that keep the toolbar's end clear of the document's scroll bar. Measured once the viewer shows. */
export function useScrollbarMargin(body: Readonly<Ref<HTMLElement | null>>): ShallowRef<number> {
  const view = useViewStore()
  const margin = shallowRef(0)
  const measure = (): void => {
    const { width } = measureScrollbarSize(body.value!)
    margin.value = isChromeItself() ? Math.max(0, width - spareInChrome) : width
  }
  onMounted(() => {
    if (view.visibility) return measure()
    watch(
      () => view.visibility,
      () => nextTick(measure),
      { once: true },
    )
  })
  return margin
}
