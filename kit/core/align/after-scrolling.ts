import { on } from '../dom/events.ts'
import { raf } from '../dom/frame.ts'

/** Calls back when something has scrolled that moves the anchor, but not the element placed at it. */
export function afterScrolling(
  callback: () => void,
  getPair: () => readonly [anchor: unknown, element: unknown],
): () => void {
  const follow = ({ target }: Event) => {
    const [anchor, element] = getPair()
    if (!(target instanceof Node && anchor instanceof Node && element instanceof Node)) return
    if (target.contains(anchor) && !target.contains(element)) raf(callback)
  }
  return on(window, 'scroll', follow, { capture: true, passive: true })
}
