import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { LineResult } from '#common/text/lines/line-results.ts'

/** Cuts a text element in two; the second one has no place in the page yet. */
export type SplitText = (element: Element, offset: number) => Element | undefined

/** Cuts the texts among the elements where the lines end, each part standing after the one before. */
export function cutTexts(
  elements: Iterable<Element>,
  getItem: (element: Element) => InlineItem | undefined,
  lines: readonly LineResult[],
  split: SplitText,
): void {
  const bounds = findPartBounds(lines)
  for (const element of [...elements]) {
    const item = getItem(element)
    const ofText = item && bounds.get(item)
    if (ofText) cutText(element, ofText, 0, ofText.length - 1, split)
  }
}

/** Where the parts of each text begin, and where the last one ends. */
function findPartBounds(lines: readonly LineResult[]): Map<InlineItem, number[]> {
  const bounds = new Map<InlineItem, number[]>()
  for (const { inlines } of lines) {
    for (const { item, text } of inlines) {
      if (item.type !== 'text') continue
      const known = bounds.get(item)
      if (known) known.push(known.at(-1)! + text.length)
      else bounds.set(item, [0, text.length])
    }
  }
  return bounds
}

/**
 * Cuts an element that has the text from the bound at `first` to that at `last`. The middle comes first: each cut copies
 * the whole text, and line by line that would cost a long paragraph the square of its length.
 */
function cutText(
  element: Element,
  bounds: readonly number[],
  first: number,
  last: number,
  split: SplitText,
): void {
  if (last - first < 2) return
  const middle = Math.ceil((first + last) / 2)
  const rest = split(element, bounds[middle]! - bounds[first]!)
  if (!rest) return
  element.after(rest)
  cutText(element, bounds, first, middle, split)
  cutText(rest, bounds, middle, last, split)
}
