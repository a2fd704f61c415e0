import { type Axis, otherAxis } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'

/** A block of cells, and where it moves; without a place its cells are emptied. */
export interface RangeMovement {
  readonly srcRange: SheetRange
  readonly dstRange?: SheetRange
}

/** Cells that come or go: where they begin along the axis, and how many of them */
interface Shift {
  readonly index: number
  readonly amount: number
}

/** Cells of the same columns (or rows) that the same shifts concern */
interface Stripe {
  readonly from: number
  readonly to: number
  readonly shifts: readonly Shift[]
}

/** `along` has the first and last line along the axis, `side` those across it. */
export function makeRange(axis: Axis, along: [number, number], side: [number, number]): SheetRange {
  const [top, bottom] = axis === 'row' ? along : side
  const [left, right] = axis === 'row' ? side : along
  return new SheetRange(top, left, bottom, right)
}

export function spanOf(range: SheetRange, axis: Axis): [from: number, to: number] {
  return [range.getTopLeftCorner()[axis], range.getBottomRightCorner()[axis]]
}

function cutStripes(axis: Axis, ranges: readonly SheetRange[]): Stripe[] {
  const shifts = ranges.map(range => {
    const [index, end] = spanOf(range, axis)
    const [from, to] = spanOf(range, otherAxis(axis))
    return { index, amount: end - index + 1, from, to }
  })
  const cuts = [...new Set(shifts.flatMap(({ from, to }) => [from, to + 1]))].sort((a, b) => a - b)
  return cuts.slice(0, -1).flatMap((from, at) => {
    const active = shifts
      .filter(shift => shift.from <= from && from <= shift.to)
      .sort((a, b) => a.index - b.index)
    return active.length > 0 ? [{ from, to: (cuts[at + 1] ?? from) - 1, shifts: active }] : []
  })
}

/**
 * Each block behind an insertion moves by all that come before it. `size` is the number of lines that the sheet
 * has along the axis.
 */
export function getRangeMovementsOnInsertion(
  axis: Axis,
  ranges: readonly SheetRange[],
  size: number,
): RangeMovement[] {
  return cutStripes(axis, ranges).flatMap(({ from, to, shifts }) => {
    let distance = 0
    return shifts.map(({ index, amount }, at) => {
      distance += amount
      const end = (shifts[at + 1]?.index ?? size) - 1
      return {
        srcRange: makeRange(axis, [index, end], [from, to]),
        dstRange: makeRange(axis, [index + distance, end + distance], [from, to]),
      }
    })
  })
}

/** The blocks behind removed cells take their place. Cells that nothing moves to are emptied. */
export function getRangeMovementsOnRemoval(
  axis: Axis,
  ranges: readonly SheetRange[],
  size: number,
): RangeMovement[] {
  return cutStripes(axis, ranges).flatMap(({ from, to, shifts }) => {
    let distance = 0
    /** The last line that something has moved to */
    let reached = -1
    const moved: RangeMovement[] = []
    for (const [at, { index, amount }] of shifts.entries()) {
      distance += amount
      const start = index + amount
      const end = (shifts[at + 1]?.index ?? size) - 1
      if (end < start) continue
      reached = end - distance
      moved.push({
        srcRange: makeRange(axis, [start, end], [from, to]),
        dstRange: makeRange(axis, [start - distance, reached], [from, to]),
      })
    }
    const emptied = shifts.flatMap(({ index, amount }): RangeMovement[] => {
      const start = Math.max(index, reached + 1)
      const end = index + amount - 1
      return start <= end ? [{ srcRange: makeRange(axis, [start, end], [from, to]) }] : []
    })
    return [...moved, ...emptied]
  })
}
