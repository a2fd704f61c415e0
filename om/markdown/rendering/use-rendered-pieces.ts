import { type Ref, shallowRef, watch } from 'vue'
import { useViewStore } from '#om/shell/stores/view.ts'
import { useMarkdownStore } from '../markdown-store.ts'
import { showPieces } from './show-pieces.ts'

/** Keeps the block filled with the rendered text. Gives whether all of it is there. */
export function useRenderedPieces(block: Ref<HTMLElement | null>): Ref<boolean> {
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
      await showPieces(element, html, element.clientWidth || view.width, showing.signal)
      if (!showing.signal.aborted) complete.value = html.length > 0
    },
    { flush: 'post' },
  )
  return complete
}
