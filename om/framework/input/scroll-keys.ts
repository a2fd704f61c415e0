import { useViewStore } from '#om/shell/stores/view.ts'
import type { Scrollable } from '../components/scrollable.ts'
import type { KeyBindings } from './key-map.ts'

/** px that an arrow key scrolls by */
const lineStep = 40

/** The keys that scroll what is shown; they do nothing while there is nothing to scroll. */
export function scrollKeyBindings(getScrollable: () => Scrollable | null | undefined): KeyBindings {
  const toStart = () => getScrollable()?.scrollTo(0, 0)
  const toEnd = () => getScrollable()?.scrollTo(0, Number.POSITIVE_INFINITY)
  return {
    Up: () => getScrollable()?.scrollBy(0, -lineStep),
    Down: () => getScrollable()?.scrollBy(0, lineStep),
    PageUp: () => getScrollable()?.scrollBy(0, -useViewStore().height),
    PageDown: () => getScrollable()?.scrollBy(0, useViewStore().height),
    Home: toStart,
    End: toEnd,
    'Mod-Home': toStart,
    'Mod-End': toEnd,
  }
}
