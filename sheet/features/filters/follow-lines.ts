import type { FilterMove, FilterRemoval } from '../../model/plugin/filter-records.ts'
import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { FilterArea } from './filter-area.ts'

/** Rows or columns were put into the sheet. */
export function followInsertion(area: FilterArea, axis: Axis, index: number, count: number): void {
  const { range } = area
  if (!range || index > range.to[axis] || count <= 0) return
  if (index <= range.from[axis]) range.shift(axis, count)
  else {
    area.insertLines(axis, index - range.from[axis], count)
    range.to[axis] += count
  }
  area.events.emit('rangeChange')
}

/** Rows or columns were taken out of the sheet. */
export function followRemoval(area: FilterArea, axis: Axis, index: number, count: number): void {
  const { range } = area
  if (!range || index > range.to[axis] || count <= 0) return
  const start = range.from[axis]
  if (index + count <= start) range.shift(axis, -count)
  else {
    const first = Math.max(index, start)
    const above = first - index
    const inside = Math.min(index + count - 1, range.to[axis]) - first + 1
    if (inside === range.getSize(axis)) {
      area.setRange(null)
      return
    }
    area.removeLines(axis, first - start, inside)
    range.to[axis] -= above + inside
    range.from[axis] -= above
  }
  area.events.emit('rangeChange')
}

/**
 * Rows or columns are about to change places. Gives what an undo needs, if that takes any out of
 * the filter.
 */
export function followMove(
  area: FilterArea,
  axis: Axis,
  sections: MoveSections,
): FilterMove | undefined {
  const range = area.requireRange()
  const start = range.from[axis]
  const end = range.to[axis]
  const [first, second] = sections.sec
  const part = range.move(axis, sections)
  if (!part) {
    // No line comes into the filter or leaves it. Those inside may have changed places.
    if (start < first.start && second.end < end) {
      area.swapLines(axis, first.start - start, first.amount, second.amount)
    }
    return undefined
  }

  const amount = part.getSize(axis)
  // `part` has the lines that came into the filter, from before its start or behind its end, or that left it. It
  // names them by their old places.
  if (part.to[axis] < start) {
    area.insertLines(axis, second.end - start + 1, amount)
    return undefined
  }
  if (part.from[axis] > end) {
    area.insertLines(axis, first.start - start, amount)
    return undefined
  }
  const index = part.from[axis] - start
  const filters = axis === 'col' ? area.listConditions(index, amount) : undefined
  area.removeLines(axis, index, amount)
  const shift = start - range.from[axis]
  return { filterId: area.id, index, amount, shift, ...(filters && { filters }) }
}

export function undoMove(
  area: FilterArea,
  axis: Axis,
  { index, amount, shift, filters }: FilterMove,
): void {
  const range = area.requireRange().shift(axis, shift)
  if (amount === 0) return
  range.to[axis] += amount
  area.events.emit('rangeChange')
  area.insertLines(axis, index, amount)
  if (axis === 'col') area.storeConditions(index, filters)
}

/** What a removal of rows that is about to come will take. */
export function describeRemovedRows(
  area: FilterArea,
  index: number,
  count: number,
): FilterRemoval | null {
  const removed = findRemovedPart(area, 'row', index, count)
  if (!removed) return null
  const isWhole = removed.getHeight() === area.requireRange().getHeight()
  return {
    ...describeRemoval(area, 'row', index, count, removed),
    ...(isWhole && { filters: [...area.conditions] }),
  }
}

export function describeRemovedCols(
  area: FilterArea,
  index: number,
  count: number,
): FilterRemoval | null {
  const removed = findRemovedPart(area, 'col', index, count)
  if (!removed) return null
  const offset = removed.from.col - area.requireRange().from.col
  return {
    ...describeRemoval(area, 'col', index, count, removed),
    filters: area.listConditions(offset, removed.getWidth()),
  }
}

/** Takes back rows that were removed and now exist again at the index. */
export function restoreRows(
  area: FilterArea,
  { range, filters }: FilterRemoval,
  index: number,
): void {
  const restored = SheetRange.fromArray([...range]).shift('row', index)
  if (area.range) {
    rejoin(area, 'row', restored)
    return
  }
  area.setRange(restored)
  area.storeConditions(0, filters)
}

export function restoreCols(
  area: FilterArea,
  { range, filters }: FilterRemoval,
  index: number,
): void {
  const restored = SheetRange.fromArray([...range]).shift('col', index)
  if (!area.range) area.setRange(restored)
  else if (!rejoin(area, 'col', restored)) return
  area.storeConditions(restored.from.col - area.requireRange().from.col, filters)
}

function findRemovedPart(
  area: FilterArea,
  axis: Axis,
  index: number,
  count: number,
): SheetRange | null {
  if (!area.range || count <= 0) return null
  const removed = area.range.clone()
  removed.from[axis] = Math.max(removed.from[axis], index)
  removed.to[axis] = Math.min(removed.to[axis], index + count - 1)
  return removed.from[axis] <= removed.to[axis] ? removed : null
}

function describeRemoval(
  area: FilterArea,
  axis: Axis,
  index: number,
  count: number,
  removed: SheetRange,
): FilterRemoval {
  const range = removed.clone().shift(axis, -index).toArray()
  return { filterId: area.id, range, index, amount: count, dim: axis }
}

/** False where the lines neither touch the filter nor lie in it. */
function rejoin(area: FilterArea, axis: Axis, restored: SheetRange): boolean {
  const range = area.requireRange()
  if (restored.to[axis] + 1 === range.from[axis]) {
    area.insertLines(axis, 0, restored.getSize(axis))
    range.from[axis] = restored.from[axis]
  } else if (restored.from[axis] === range.to[axis] + 1) {
    area.insertLines(axis, range.getSize(axis), restored.getSize(axis))
    range.to[axis] = restored.to[axis]
  } else {
    // Lines that came back inside have joined already.
    return range.from[axis] <= restored.from[axis] && restored.to[axis] <= range.to[axis]
  }
  area.events.emit('rangeChange')
  return true
}
