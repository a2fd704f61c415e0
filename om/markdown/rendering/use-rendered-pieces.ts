import { type Ref, shallowRef, watch } from 'vue'
import { useViewStore } from '#om/shell/stores/view.ts'
import { useMarkdownStore } from '../markdown-store.ts'
import type { TextStage } from './render-text.ts'
import { showPieces } from './show-pieces.ts'
import type { HeldPlace } from './source-place.ts'

/**
 * Keeps the block filled with the text. `holdPlace` tells where the reader is, who needn't wait until it is rendered.
 * Gives what of the text is there; null while elements are still made of it.
 */
export function useRenderedPieces(
  block: Ref<HTMLElement | null>,
  holdPlace: () => HeldPlace | null,
): Ref<TextStage | null> {
  const store = useMarkdownStore()
  const view = useViewStore()
  const shown = shallowRef<TextStage | null>(null)
  watch(
    [() => store.html, block] as const,
    async ([html, element], _old, onCleanup) => {
      const showing = new AbortController()
      onCleanup(() => showing.abort())
      shown.value = null
      if (!element) return
      // The block itself has no width yet: a file is hidden until it counts as shown.
      const width = element.clientWidth || view.width
      const place = html.length > 0 ? holdPlace() : null
      const { pictures } = store
      await showPieces(element, html, { pictures, width, place, signal: showing.signal })
      if (!showing.signal.aborted) shown.value = store.stage
    },
    { flush: 'post' },
  )
  return shown
}
