import { clamp } from 'es-toolkit'
import type { Scrollable } from '#om/framework/components/scrollable.ts'
import { findNearestText, findPlace, textPiece, throughLinks } from './text-place.ts'

/** Has people mark the words of pages with the mouse wherever a press begins: beside the texts, and on links. */
export function bindSelectionDrag(view: HTMLElement, getScrollable: () => Scrollable): void {
  stopSelectionBesidePages(view, getScrollable)
  // In this order: links let go of the pointer where a press has selected something by then.
  markFromNearestText(view, getScrollable)
  markThroughLinks(view)
}

/** Words are marked across links, too, and a press that marks some follows no link. One that marks nothing does. */
function markThroughLinks(view: HTMLElement): void {
  const { classList } = view
  view.addEventListener('mousedown', () => {
    const follow = () =>
      classList.toggle(throughLinks, document.getSelection()?.isCollapsed === false)
    followPress(follow).addEventListener('abort', () => classList.remove(throughLinks))
  })
}

/** Has `move` hear of the mouse as long as its button is down. The signal tells the end. */
function followPress(move: (event: MouseEvent) => void): AbortSignal {
  const end = new AbortController()
  const { signal } = end
  const onMove = (event: MouseEvent): void => {
    // The button may have come up where the page doesn't hear of it.
    if (event.buttons & 1) move(event)
    else end.abort()
  }
  window.addEventListener('mousemove', onMove, { signal })
  window.addEventListener('mouseup', () => end.abort(), { signal })
  return signal
}

/**
 * A selection that is drawn to the grey beside a page would take in the rest of it: its texts don't follow
 * each other in the layout, so the browser goes to the last one. The library fills the gaps between them
 * with an element at which the selection stops; this makes that element as wide as the view.
 */
function stopSelectionBesidePages(view: HTMLElement, getScrollable: () => Scrollable): void {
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
 * A press beside the texts begins to mark at the nearest one, and with Shift it marks up to there. The browser would
 * take another line, as the texts don't follow each other in the layout. So such a selection is led from here until the
 * button is up, and so is one that begins on a link, which lies over its words.
 */
function markFromNearestText(view: HTMLElement, getScrollable: () => Scrollable): void {
  view.addEventListener('mousedown', event => {
    const selection = document.getSelection()
    const target = event.target as Element
    // The hand tool has the press otherwise, and a second one marks a word.
    const isFree = event.button === 0 && event.detail < 2 && !target.closest('.orli-om-draggable')
    const link = target.closest('.linkAnnotation')
    // Keys have a link open elsewhere.
    if (link && (event.shiftKey || event.ctrlKey || event.metaKey)) return
    const findStart = () =>
      link
        ? findPlace(view, event.clientX, event.clientY)
        : !target.closest(textPiece) && findNearestText(target, event)
    const place = isFree && findStart()
    if (!selection || !place) return
    event.preventDefault()
    // As the browser would: the keys go to the document again.
    view.closest<HTMLElement>('[tabindex]')?.focus({ preventScroll: true })
    if (event.shiftKey && selection.anchorNode) selection.extend(place.node, place.offset)
    else selection.collapse(place.node, place.offset)
    leadSelection(selection, view, getScrollable().scrollEl!, event)
  })
}

/** ms between two steps of scrolling, each as long as the mouse is beyond the view: about as fast as the browser */
const stepTime = 50

function leadSelection(
  selection: Selection,
  view: HTMLElement,
  scrollEl: HTMLElement,
  press: MouseEvent,
): void {
  const { left, right, top, bottom } = scrollEl.getBoundingClientRect()
  let { clientX: x, clientY: y } = press
  const follow = (): void => {
    const place = findPlace(view, clamp(x, left, right - 1), clamp(y, top, bottom - 1))
    // The file may be closed meanwhile, with all that is marked.
    if (place && selection.anchorNode) selection.extend(place.node, place.offset)
  }
  const timer = setInterval(() => {
    const beyondX = x - clamp(x, left, right)
    const beyondY = y - clamp(y, top, bottom)
    if (!beyondX && !beyondY) return
    scrollEl.scrollBy(beyondX, beyondY)
    follow()
  }, stepTime)

  const pressing = followPress(event => {
    x = event.clientX
    y = event.clientY
    follow()
  })
  pressing.addEventListener('abort', () => clearInterval(timer))
}
