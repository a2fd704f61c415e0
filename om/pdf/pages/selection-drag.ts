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
 * A press beside the texts begins to mark at the nearest one, and with Shift it marks up to there. The browser would
 * take another line, as the texts don't follow each other in the layout. So such a selection is led from here until the
 * button is up, and so is one that begins on a link, which lies over its words.
 */
export function markFromNearestText(view: HTMLElement, getScrollable: () => Scrollable): void {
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
        ? findPlaceBelow(link, event)
        : !target.closest(textPiece) && findNearestText(target, event)
    const place = isFree && findStart()
    if (!selection || !place) return
    event.preventDefault()
    // As the browser would: the keys go to the document again.
    view.closest<HTMLElement>('[tabindex]')?.focus({ preventScroll: true })
    if (event.shiftKey && selection.anchorNode) selection.extend(place.node, place.offset)
    else selection.collapse(place.node, place.offset)
    leadSelection(selection, getScrollable().scrollEl!, event)
    if (link) followUnlessMarking(selection)
  })
}

/** The press that marks words of a link ends with a click on it, too. */
function followUnlessMarking(selection: Selection): void {
  const stop = (event: Event): void => {
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  const end = (): void => {
    if (selection.isCollapsed) return
    window.addEventListener('click', stop, { capture: true })
    setTimeout(() => window.removeEventListener('click', stop, { capture: true }))
  }
  window.addEventListener('mouseup', end, { once: true })
}

/** ms between two steps of scrolling, each as long as the mouse is beyond the view: about as fast as the browser */
const stepTime = 50

function leadSelection(selection: Selection, scrollEl: HTMLElement, press: MouseEvent): void {
  const { left, right, top, bottom } = scrollEl.getBoundingClientRect()
  let { clientX: x, clientY: y } = press
  const follow = (): void => {
    const place = findPlace(clamp(x, left, right - 1), clamp(y, top, bottom - 1))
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

  const end = new AbortController()
  const { signal } = end
  signal.addEventListener('abort', () => clearInterval(timer))
  const move = (event: MouseEvent): void => {
    // The button may have come up where the page doesn't hear of it.
    if (!(event.buttons & 1)) end.abort()
    else {
      x = event.clientX
      y = event.clientY
      follow()
    }
  }
  window.addEventListener('mousemove', move, { signal })
  window.addEventListener('mouseup', () => end.abort(), { signal })
}

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most))

const textPiece = 'span[role=presentation]'

interface TextPlace {
  readonly node: Node
  readonly offset: number
}

/** Null off the texts' pages. */
function findPlace(clientX: number, clientY: number): TextPlace | null {
  const element = document.elementFromPoint(clientX, clientY)
  const range = element?.closest(textPiece) && document.caretRangeFromPoint?.(clientX, clientY)
  if (range) return { node: range.startContainer, offset: range.startOffset }
  return element && findNearestText(element, { clientX, clientY })
}

/** While a text is marked, links let the pointer through. */
function findPlaceBelow(link: Element, { clientX, clientY }: MouseEvent): TextPlace | null {
  const layer = link.closest('.orli-om-pdf-page')?.querySelector('.textLayer')
  layer?.classList.add('selecting')
  const place = layer ? findPlace(clientX, clientY) : null
  layer?.classList.remove('selecting')
  return place
}

/** Any text in the same line is nearer than one in another. */
const lineWeight = 10_000

function findNearestText(
  element: Element,
  { clientX: x, clientY: y }: Pick<MouseEvent, 'clientX' | 'clientY'>,
): TextPlace | null {
  let nearest: TextPlace | null = null
  let least = Infinity
  const layer = element.closest('.textLayer')
  for (const piece of layer?.querySelectorAll<HTMLElement>(textPiece) ?? []) {
    const { left, right, top, bottom } = piece.getBoundingClientRect()
    const across = Math.max(left - x, 0, x - right)
    const down = Math.max(top - y, 0, y - bottom)
    const distance = down * lineWeight + across
    if (distance >= least) continue
    least = distance
    // The place comes after the text, for somebody who reads.
    const isAfter = y > bottom || (y >= top && x > left === (piece.dir !== 'rtl'))
    // Counts children, which are several where something is found in the text.
    nearest = { node: piece, offset: isAfter ? piece.childNodes.length : 0 }
  }
  return nearest
}
