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

/**
 * A click with Shift marks the text up to there. Beside the texts the browser would stop some lines before it, for
 * the same reason as above: this has the nearest text marked.
 */
export function markUpToClicks(view: HTMLElement): void {
  view.addEventListener('mousedown', event => {
    if (!event.shiftKey || event.button !== 0) return
    const target = event.target as Element
    const layer = target.closest('.textLayer')
    const selection = document.getSelection()
    if (!layer || !selection?.anchorNode || target.closest(textPiece)) return
    const nearest = findNearestText(layer, event)
    if (!nearest) return
    event.preventDefault()
    selection.extend(nearest.text, nearest.isBefore ? nearest.text.childNodes.length : 0)
  })
}

const textPiece = 'span[role=presentation]'

interface NearText {
  readonly text: Element
  /** The place comes after the text, for somebody who reads. */
  readonly isBefore: boolean
}

/** In the same line, if there is one. */
function findNearestText(layer: Element, place: MouseEvent): NearText | null {
  const { clientX: x, clientY: y } = place
  let nearest: NearText | null = null
  let least = Infinity
  for (const text of layer.querySelectorAll(textPiece)) {
    const { left, right, top, bottom } = text.getBoundingClientRect()
    const across = Math.max(left - x, 0, x - right)
    const down = Math.max(top - y, 0, y - bottom)
    const distance = down * 10_000 + across
    if (distance >= least) continue
    least = distance
    nearest = { text, isBefore: y > bottom || (y >= top && x > left) }
  }
  return nearest
}
