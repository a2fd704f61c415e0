import type { ItemRange } from '#kit/core/scrollbar/window-range.ts'

/** The rows of a category that are drawn: from `start` up to, and without, `end` */
export interface DrawnRows {
  readonly start: number
  readonly end: number
}

export const nothingDrawn: DrawnRows = { start: 0, end: 0 }

/**
 * The rows of each category that are in a range of the scrolling table. Its places are counted as if
 * the first category had no title, and those of the others were rows. So what is drawn is one row off
 * the view, which does no harm: some rows on either side of the view are drawn as well.
 */
export function drawnRowsIn(rowCounts: readonly number[], range: ItemRange): DrawnRows[] {
  let begin = 0
  return rowCounts.map(count => {
    const place = begin
    begin += count + 1
    const isInside = range.start <= place + count && range.end >= place
    if (!isInside) return nothingDrawn
    const start = Math.max(range.start - place, 0)
    return { start, end: Math.min(range.end - place + 1, count) }
  })
}
