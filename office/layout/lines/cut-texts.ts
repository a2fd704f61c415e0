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
  const ends = findPartEnds(lines)
  for (const element of [...elements]) {
    const item = getItem(element)
    const itemEnds = item && ends.get(item)
    if (itemEnds) cutText(element, itemEnds, 0, itemEnds.length - 1, 0, split)
  }
}

/** Where the parts of each text end, that of its last part included. */
function findPartEnds(lines: readonly LineResult[]): Map<InlineItem, number[]> {
  const ends = new Map<InlineItem, number[]>()
  for (const { inlines } of lines) {
    for (const { item, text } of inlines) {
      if (item.type !== 'text') continue
      const known = ends.get(item)
      if (known) known.push(known.at(-1)! + text.length)
      else ends.set(item, [text.length])
    }
  }
  return ends
}

/**
 * Cuts the element at the ends from index `first` on, up to that at `last`, where the element itself ends. It begins at
 * `offset` in the text. The middle comes first: each cut copies the whole text, and line by line that would cost a long
 * paragraph the square of its length.
 */
function cutText(
  element: Element,
  ends: readonly number[],
  first: number,
  last: number,
  offset: number,
  split: SplitText,
): void {
  if (first >= last) return
  const middle = Math.floor((first + last) / 2)
  const end = ends[middle]!
  const rest = split(element, end - offset)
  if (!rest) return
  element.after(rest)
  cutText(element, ends, first, middle, offset, split)
  cutText(rest, ends, middle + 1, last, end, split)
}
