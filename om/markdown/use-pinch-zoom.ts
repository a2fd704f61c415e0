import { type Ref, watch } from 'vue'
import { loadLatePart } from '#common/waiting/load-patiently.ts'
import type { ScrollWrapperInstance } from '#om/framework/components/scroll-wrapper.tsx'
import { useMarkdownZoomStore } from './markdown-store.ts'
import type { ZoomHeldText } from './use-reading-place.ts'
import { widestLine } from './widest-line.ts'

/** Two fingers zoom the text. The code for it loads after the first text, which needn't wait for it. */
export function usePinchZoom(
  content: Ref<HTMLElement | null>,
  contentHeight: Ref<number>,
  wrapper: Ref<ScrollWrapperInstance | null>,
  holdTextAt: (y: number) => ZoomHeldText,
): void {
  const zoom = useMarkdownZoomStore()
  const bind = async () => {
    try {
      const { bindPinchZoom } = await loadLatePart(() => import('#om/framework/input/pinch.ts'))
      const scrollEl = wrapper.value?.scrollable.scrollEl
      // The view was closed in the meantime.
      if (!scrollEl) return
      bindPinchZoom(scrollEl, {
        getRatio: () => zoom.ratio,
        hold: ({ y }) => {
          const zoomHeld = holdTextAt(y)
          return (ratio, center) => {
            zoomHeld(center.y, () => zoom.setZoomRatio(ratio))
            // A text is never pulled beyond its end.
            return false
          }
        },
        // At this ratio lines are as long as they may be: still smaller letters would bring no more words into them.
        getLeastRatio: () => Math.min(1, (zoom.ratio * content.value!.clientWidth) / widestLine),
      })
    } catch (error) {
      console.warn("Two fingers can't zoom the text.", error)
    }
  }
  watch(contentHeight, bind, { once: true })
}
