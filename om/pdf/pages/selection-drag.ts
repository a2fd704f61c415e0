import type { Scrollable } from '#om/framework/components/scrollable.ts'

/**
 * A selection that is drawn to the grey beside a page would take in the rest of it: its texts don't follow
 * each other in the layout, so the browser goes to the last one. The library fills the gaps between them
 * with an element at which the selection stops; this makes that element as wide as the view.
 */
export function stopSelectionBesidePages(view: HTMLElement, getScrollable: () => Scrollable): void {
  view.addEventListener('mousedown', () => {
    const { scrollEl } = getScrollable()
    const { left, width } = scrollEl!.getBoundingClientRect()
    const right = left + Math.min(width, scrollEl!.clientWidth)
    for (const end of view.querySelectorAll<HTMLElement>('.endOfContent')) {
      const page = end.parentElement!.getBoundingClientRect()
      // The element counts in page units.
      const scale = page.width / end.parentElement!.offsetWidth
      end.style.setProperty('--grey-before', `${Math.max(0, page.left - left) / scale}px`)
      end.style.setProperty('--grey-after', `${Math.max(0, right - page.right) / scale}px`)
    }
  })
}
