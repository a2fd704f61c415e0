import { offsetAttribute } from './offset-segment.ts'

/** Where somebody reads. It outlasts the elements that stand there. */
export interface HeldPlace {
  /** in the source */
  readonly offset: number
  /** To be called when the elements have changed. */
  return(): void
}

/** What begins a line of its own. */
export const textBlocks = `p, li, tr, pre, h1, h2, h3, h4, h5, h6, div[${offsetAttribute}]`

/** Elements that say which part of the source they came from. */
export const placed = `[${offsetAttribute}]`

/** Offsets of the first character that the element came from, and of the one after its last: both 0 where nothing says so. */
export function sourceRange(element: Element | undefined): {
  readonly start: number
  readonly end: number
} {
  const [first, last] = element?.getAttribute(offsetAttribute)?.split('-').map(Number) ?? []
  return { start: first ?? 0, end: (last ?? -1) + 1 }
}

/**
 * The place in the source that the element shows at the height `y`, in px of the screen. Exact for an element that holds
 * nothing but text; otherwise worked out from `share`, the part of its height above `y`.
 */
export function sourceOffsetAt(element: Element, y: number, share: number): number {
  const { start, end } = sourceRange(element)
  const [text] = element.childNodes
  const isPlain = text instanceof Text && element.childNodes.length === 1
  return start + (isPlain ? firstCharacterBelow(text, y) : share * (end - start))
}

/**
 * The first element in this one that came from further down in the source. Where a file begins a box in its own markup,
 * such as `<div dir="rtl">`, and goes on in Markdown, only the tag is the box's place.
 */
export function firstFromBehind(element: Element): Element | null {
  const inner = element.querySelector(placed)
  return inner && sourceRange(inner).start >= sourceRange(element).end ? inner : null
}

/** The blocks in an element, but for boxes that hold what came from behind them: each further piece has these again. */
export function blocksWithPlace(element: Element): Element[] {
  return [...element.querySelectorAll(textBlocks)].filter(block => !firstFromBehind(block))
}

/** The innermost block that came from the place in the source, or else the last one before it. */
export function blockFrom(content: Element, offset: number): Element | undefined {
  const blocks = blocksWithPlace(content)
  return blocks.findLast(block => block.matches(placed) && sourceRange(block).start <= offset)
}

function firstCharacterBelow(text: Text, y: number): number {
  const range = document.createRange()
  let low = 0
  let high = text.length
  while (low < high) {
    const middle = (low + high) >> 1
    range.setStart(text, middle)
    range.setEnd(text, middle + 1)
    if (range.getBoundingClientRect().bottom > y) high = middle
    else low = middle + 1
  }
  return low
}
