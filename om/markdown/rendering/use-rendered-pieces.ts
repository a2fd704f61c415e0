import { type Ref, shallowRef, watch } from 'vue'
import { useViewStore } from '#om/shell/stores/view.ts'
import { useMarkdownStore } from '../markdown-store.ts'
import { showPieces } from './show-pieces.ts'
import type { HeldPlace } from './source-place.ts'

/**
 * Keeps the block filled with the text. `holdPlace` tells where the reader is, who needn't wait until it is rendered.
 * Gives whether all of it is there, rendered.
 */
export function useRenderedPieces(
  block: Ref<HTMLElement | null>,
  holdPlace: () => HeldPlace | null,
): Ref<boolean> {
  const store = useMarkdownStore()
  const view = useViewStore()
  const complete = shallowRef(false)
  watch(
    [() => store.html, block] as const,
    async ([html, element], _old, onCleanup) => {
      const showing = new AbortController()
      onCleanup(() => showing.abort())
      complete.value = false
      if (!element) return
      // The block itself has no width yet: a file is hidden until it counts as shown.
      const width = element.clientWidth || view.width
      const place = html.length > 0 ? holdPlace() : null
      await showPieces(element, html, { width, place, signal: showing.signal })
      if (!showing.signal.aborted) complete.value = store.isRendered
    },
    { flush: 'post' },
  )
  return complete
}
