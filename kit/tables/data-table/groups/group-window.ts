import type { ItemRange } from '#kit/core/scrollbar/window-range.ts'

/** The rows of a category that are drawn: from `start` up to, and without, `end` */
export interface DrawnRows {
  readonly start: number
  readonly end: number
}

export const nothingDrawn: DrawnRows = { start: 0, end: 0 }

/**
 * The rows of each category that are in the window of a scrolling table. The window counts rows, and
 * the title of every category but the first as one. That leaves it one row off the view, which the
 * rows drawn around the view make up for.
 */
export function rowsInWindow(rowCounts: readonly number[], window: ItemRange): DrawnRows[] {
  let begin = 0
  return rowCounts.map(count => {
    const place = begin
    begin += count + 1
    const isInside = window.start <= place + count && window.end >= place
    if (!isInside) return nothingDrawn
    const start = Math.max(window.start - place, 0)
    return { start, end: Math.min(window.end - place + 1, count) }
  })
}
