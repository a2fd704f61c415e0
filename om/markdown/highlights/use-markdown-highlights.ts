/*
 * Keeps rectangles over the highlighted parts of a Markdown sheet. New records are located in a
 * worker, which yields spans of elements; the spans are then measured in the sheet. Spans outlive
 * a change of layout and rectangles do not, so zooming or a new height only measures again,
 * without the worker.
 */
import { nextTick, type Ref, shallowRef, watch } from 'vue'
import type { ScrollWrapperInstance } from '#om/framework/components/scroll-wrapper.tsx'
import { useHighlightStore } from '#om/shell/stores/highlight.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { useMarkdownStore, useMarkdownZoomStore } from '../markdown-store.ts'
import { locateInWorker } from '../rendering/worker-requests.ts'
import { type HighlightRect, highlightRects, openDetailsAround } from './highlight-rects.ts'
import type { HighlightSpan } from './locate-highlights.ts'
import { isMarkdownHighlight } from './markdown-highlight.ts'

interface HighlightedView {
  readonly sheet: Ref<HTMLElement | null>
  readonly wrapper: Ref<ScrollWrapperInstance | null>
  /** whether the whole text is in the sheet */
  readonly complete: Ref<boolean>
  readonly contentSize: { readonly height: Ref<number> }
}

/** The rectangles over the host's highlights. New highlights scroll to the first of them. */
export function useMarkdownHighlights({ sheet, wrapper, complete, contentSize }: HighlightedView): {
  readonly rects: Ref<readonly HighlightRect[]>
  redraw(): void
} {
  const store = useMarkdownStore()
  const highlightStore = useHighlightStore()
  const zoom = useMarkdownZoomStore()
  const spans = shallowRef<readonly HighlightSpan[]>([])
  const rects = shallowRef<readonly HighlightRect[]>([])

  const draw = (): void => {
    // With no spans there is still one drawing to do if old rectangles are left, which empties
    // them.
    if (spans.value.length === 0 && rects.value.length === 0) return
    rects.value = sheet.value ? highlightRects(sheet.value, spans.value) : []
  }

  // The source is false until the whole text is in the sheet, which counts as no highlights.
  watch(
    () => complete.value && highlightStore.getTypeHighlights(ItemType.MARKDOWN),
    async (records, _old, onCleanup) => {
      const locating = new AbortController()
      // Runs when newer records come or the watcher stops, so that a late answer cannot draw over
      // a newer one.
      onCleanup(() => locating.abort())
      const highlights = (records || []).filter(isMarkdownHighlight)
      try {
        spans.value = highlights.length
          ? await locateInWorker(store.text, highlights, locating.signal)
          : []
      } catch (error) {
        // The file has been left meanwhile.
        if (locating.signal.aborted) return
        throw error
      }
      // Lets Vue bring the sheet up to date before it is measured. The records may change during
      // this wait too, hence the second look at the signal.
      await nextTick()
      if (locating.signal.aborted) return
      // Has to come before the drawing: what a closed `<details>` hides has no rectangles, and
      // there would be nothing to scroll to.
      if (sheet.value) openDetailsAround(sheet.value, spans.value)
      draw()
      const first = rects.value[0]
      if (first) wrapper.value?.scrollable.scrollTo(null, first.top)
    },
  )

  // What is laid out later, such as a picture that has loaded, moves all that is below it.
  watch([() => zoom.ratio, contentSize.height], draw, { flush: 'post' })

  return { rects, redraw: draw }
}
