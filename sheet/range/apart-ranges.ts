import { partitionPoint } from '#common/partition-point.ts'
import { SheetRange } from './sheet-range.ts'

/** Leaves out each range that shares a cell with one that begins above it, or to its left in the same row. */
export function keepApart(ranges: readonly SheetRange[]): SheetRange[] {
  const sorted = ranges
    .map(range => SheetRange.fromArray(range.toArray()))
    .sort((a, b) => a.from.row - b.from.row || a.from.col - b.from.col)
  /**
   * The lowest ranges so far, from left to right, no two of them in one column. A range gives way to the next one below
   * it: as all that follow begin no higher than that one, none can meet the first any more.
   */
  const lowest: SheetRange[] = []
  return sorted.filter(range => {
    const { from, to } = range
    const start = partitionPoint(lowest, other => other.to.col < from.col)
    let end = start
    while (end < lowest.length && lowest[end]!.from.col <= to.col) {
      if (lowest[end]!.to.row >= from.row) return false
      end++
    }
    lowest.splice(start, end - start, range)
    return true
  })
}
