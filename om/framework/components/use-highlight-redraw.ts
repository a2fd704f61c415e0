import { watch } from 'vue'
import { type HighlightRecord, useHighlightStore } from '#om/shell/stores/highlight.ts'
import type { ItemType } from '#om/shell/types/item-type.ts'

export interface HighlightOptions {
  /** Leaves the view where it is. */
  readonly skipScroll?: boolean
}

export interface HighlightedComponent {
  /** Null takes the highlights away. */
  updateHighlights(highlights: readonly HighlightRecord[] | null, options?: HighlightOptions): void
}

/** Passes the host's highlights for a type on to the component that draws them. */
export function useHighlightRedraw(
  type: ItemType,
  getComponent: () => HighlightedComponent | null,
): { redrawHighlights(): void } {
  const store = useHighlightStore()
  watch(
    () => store.getTypeHighlights(type),
    highlights => getComponent()?.updateHighlights(highlights),
  )
  return {
    redrawHighlights() {
      getComponent()?.updateHighlights(store.getTypeHighlights(type), { skipScroll: true })
    },
  }
}
