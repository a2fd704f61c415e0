/*
 * Offers sizes and highlight colours to the style sheets as CSS custom properties.
 */
import { type ComputedRef, computed } from 'vue'
import { useHighlightStore } from '../stores/highlight.ts'
import { barRoom, headerHeight, useViewStore } from '../stores/view.ts'

/** What styles need to know of the stores. */
export function useViewCssVars(): ComputedRef<Record<string, string>> {
  const view = useViewStore()
  const highlight = useHighlightStore()
  // The stores are read inside the computed, so that it can follow their changes; headerHeight and
  // barRoom come from the module instead.
  return computed(() => ({
    '--view-header-height': `${headerHeight}px`,
    '--view-bar-room': `${barRoom}px`,
    '--view-fit-top': `${view.fitTop}px`,
    '--view-top-interval': `${view.topInterval}px`,
    '--om-highlight-color': highlight.getColor('default') ?? '',
    '--om-highlight-color-media': highlight.getColor('media') ?? '',
  }))
}
