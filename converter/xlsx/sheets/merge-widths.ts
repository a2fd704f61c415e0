import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { ColSpanJson } from '../sheet-json.ts'

/** px beside a number */
export const air = 7

/** A column that is as wide as its numbers need, `air` included. */
export interface FittedColumn {
  /** from 1 */
  readonly number: number
  /** px */
  readonly w: number
}

/**
 * The spans, cut where a column gets a width of its own, which keeps what else its span says. Columns outside of all spans
 * get new ones. `spans` and `columns` go from left to right.
 */
export function mergeWidths(
  spans: readonly ColSpanJson[],
  columns: readonly FittedColumn[],
): ColSpanJson[] {
  const merged: ColSpanJson[] = []
  let at = 0
  const takeUpTo = (end: number, take: (column: FittedColumn) => void) => {
    for (; at < columns.length && columns[at]!.number <= end; at++) take(columns[at]!)
  }
  const addAlone = ({ number, w }: FittedColumn) => merged.push({ start: number, end: number, w })
  for (const span of spans) {
    takeUpTo(span.start - 1, addAlone)
    let { start } = span
    takeUpTo(span.end, ({ number, w }) => {
      // A stored width is kept where the digits just fit.
      if (span.w !== undefined && w - air <= span.w) return
      if (number > start) merged.push({ ...span, start, end: number - 1 })
      merged.push({ ...span, start: number, end: number, w })
      start = number + 1
    })
    if (start <= span.end) merged.push({ ...span, start })
  }
  takeUpTo(sheetLimits.cols, addAlone)
  return merged
}
