import { type Ref, shallowRef, watch } from 'vue'
import { useViewStore } from '#om/shell/stores/view.ts'
import { useMarkdownStore } from '../markdown-store.ts'
import { showPieces } from './show-pieces.ts'

/** Keeps the block filled with the text. Gives whether all of it is there, rendered. */
export function useRenderedPieces(block: Ref<HTMLElement | null>): Ref<boolean> {
  const store = useMarkdownStore()
  const view = useViewStore()
  const complete = shallowRef(false)
  let shown: readonly string[] = []
  watch(
    [() => store.html, block] as const,
    async ([html, element], _old, onCleanup) => {
      const showing = new AbortController()
      onCleanup(() => showing.abort())
      complete.value = false
      if (!element) return
      const keptCount = countKept(shown, html)
      shown = html
      // The block itself has no width yet: a file is hidden until it counts as shown.
      const width = element.clientWidth || view.width
      await showPieces(element, html, { keptCount, width, signal: showing.signal })
      if (!showing.signal.aborted) complete.value = store.isRendered
    },
    { flush: 'post' },
  )
  return complete
}

/** The pieces of a text's top are the first of the whole, too. */
function countKept(shown: readonly string[], html: readonly string[]): number {
  const changed = html.findIndex((markup, index) => markup !== shown[index])
  return changed < 0 ? html.length : changed
}
