/** Class of the view while its links let the pointer through to the words that they lie over */
export const throughLinks = 'orli-om-pdf-through-links'

/** Matches a piece of text in the layer that the library lays over a page. */
export const textPiece = 'span[role=presentation]'

interface TextPlace {
  readonly node: Node
  readonly offset: number
}

/** The place in the text at a point of the screen, also below a link, or else in the nearest one. Null off the pages. */
export function findPlace(view: HTMLElement, clientX: number, clientY: number): TextPlace | null {
  const { classList } = view
  const isThrough = classList.contains(throughLinks)
  classList.add(throughLinks)
  const element = document.elementFromPoint(clientX, clientY)
  const range = element?.closest(textPiece) && document.caretRangeFromPoint?.(clientX, clientY)
  classList.toggle(throughLinks, isThrough)
  if (range) return { node: range.startContainer, offset: range.startOffset }
  return element && findNearestText(element, { clientX, clientY })
}

/** Any text in the same line is nearer than one in another. */
const lineWeight = 10_000

/** Of the page that the element is on, or null where it has none. */
export function findNearestText(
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
