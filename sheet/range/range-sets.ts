import { partitionPoint } from '#common/partition-point.ts'
import type { Axis } from './coord.ts'
import type { RangeArray } from './range-place.ts'
import { SegmentTree } from './segment-tree.ts'
import { SheetRange } from './sheet-range.ts'
import { joinSpans } from './span.ts'

/**
 * Rectangles that cover the same cells, each once. Goes over the columns from left to right, while `tree` knows which rows
 * are covered there.
 */
export function unionRanges(rects: readonly Readonly<RangeArray>[]): RangeArray[] {
  const events = rects
    .flatMap(([r1, c1, r2, c2]) => {
      const rows: [number, number] = [r1, r2 + 1]
      return [
        { col: c1, rows, delta: 1 },
        { col: c2 + 1, rows, delta: -1 },
      ]
    })
    .sort((a, b) => a.col - b.col)
  const borders = new Set(events.flatMap(event => event.rows))
  const tree = new SegmentTree([...borders].sort((a, b) => a - b))

  const output: RangeArray[] = []
  /** By their rows: those that the next columns may widen. */
  let open = new Map<string, RangeArray>()
  let previous = events[0]?.col ?? 0
  for (const { col, rows, delta } of events) {
    if (col !== previous) {
      const widened = new Map<string, RangeArray>()
      for (const [top, end] of tree.query()) {
        const key = `${top},${end}`
        const left = open.get(key)?.[1] ?? previous
        open.delete(key)
        widened.set(key, [top, left, end - 1, col - 1])
      }
      output.push(...open.values())
      open = widened
      previous = col
    }
    tree.update(rows, delta)
  }
  output.push(...open.values())
  return output
}

/** What of the ranges lies outside the cut, and what inside. All must begin at their top left corners. */
export function subtractRange(
  ranges: readonly SheetRange[],
  cut: SheetRange,
): { newRanges: SheetRange[]; removeRanges: SheetRange[] } {
  const newRanges: SheetRange[] = []
  const removeRanges: SheetRange[] = []
  for (const range of ranges) {
    const rest = range.clone()
    if (!rest.overlaps(cut)) {
      newRanges.push(rest)
      continue
    }
    const { from, to } = rest
    if (from.row < cut.from.row) {
      newRanges.push(new SheetRange(from.row, from.col, cut.from.row - 1, to.col))
      from.row = cut.from.row
    }
    if (to.row > cut.to.row) {
      newRanges.push(new SheetRange(cut.to.row + 1, from.col, to.row, to.col))
      to.row = cut.to.row
    }
    if (from.col < cut.from.col) {
      newRanges.push(new SheetRange(from.row, from.col, to.row, cut.from.col - 1))
      from.col = cut.from.col
    }
    if (to.col > cut.to.col) {
      newRanges.push(new SheetRange(from.row, cut.to.col + 1, to.row, to.col))
      to.col = cut.to.col
    }
    removeRanges.push(rest)
  }
  return { newRanges, removeRanges }
}

/** What of the ranges lies outside all of the cuts. */
export function subtractRanges(
  ranges: readonly SheetRange[],
  cuts: readonly SheetRange[],
): readonly SheetRange[] {
  let rest = ranges.map(range => range.clone().normalize())
  for (const cut of cuts) rest = subtractRange(rest, cut.clone().normalize()).newRanges
  return rest
}

/**
 * Joins whole rows (or columns) that touch, and cuts them out of the ranges of cells. All must begin at their top left
 * corners.
 */
export function separateDimensionRanges(
  dimRanges: readonly SheetRange[],
  axis: Axis,
  cellRanges: readonly SheetRange[],
): { dimRanges: SheetRange[]; cellRanges: SheetRange[] } {
  if (dimRanges.length === 0) return { dimRanges: [], cellRanges: [...cellRanges] }
  const merged = mergeLines(dimRanges, axis)
  return {
    dimRanges: merged,
    cellRanges: cellRanges.flatMap(range => cutLines(range, axis, merged)),
  }
}

/** All reach as far across the sheet, so any of them can stand for the others. */
function mergeLines(ranges: readonly SheetRange[], axis: Axis): SheetRange[] {
  return joinSpans(ranges.map(({ from, to }) => ({ from: from[axis], to: to[axis] }))).map(span => {
    const merged = ranges[0]!.clone()
    merged.from[axis] = span.from
    merged.to[axis] = span.to
    return merged
  })
}

/** The parts of the range between the lines, which are in order. */
function cutLines(range: SheetRange, axis: Axis, lines: readonly SheetRange[]): SheetRange[] {
  const parts: SheetRange[] = []
  const end = range.to[axis]
  let start = range.from[axis]
  const addPart = (last: number) => {
    if (start > last) return
    const part = range.clone()
    part.from[axis] = start
    part.to[axis] = last
    parts.push(part)
  }

  const first = partitionPoint(lines, ({ to }) => to[axis] < start)
  for (let at = first; at < lines.length && start <= end; at++) {
    const { from, to } = lines[at]!
    addPart(Math.min(from[axis] - 1, end))
    start = Math.max(start, to[axis] + 1)
  }
  addPart(end)
  return parts
}
