import type {
  FilterMove,
  FilterRemoval,
  FilterUndo,
  FormerFilter,
} from '../../model/plugin/filter-records.ts'
import { type Axis, type Corners, otherAxis } from '../../range/coord.ts'
import { createMoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { FilterArea } from './filter-area.ts'
import { describeRemovedCols, describeRemovedRows, followMove } from './follow-lines.ts'

/**
 * Cells were moved within the sheet. Gives what an undo needs, if that changed the filter. `keepMovingPart` is set
 * where they moved up, or to the left, into the place of cells that were removed.
 */
export function followMovedCells(
  area: FilterArea,
  source: Readonly<Corners>,
  target: Readonly<Corners>,
  keepMovingPart: boolean,
): FilterUndo | null {
  const range = area.requireRange()
  const former = describeFormer(area)
  const moved = SheetRange.fromRange(source)
  if (moved.includesRange(range)) {
    range.shift('row', target.from.row - source.from.row)
    range.shift('col', target.from.col - source.from.col)
    area.events.emit('rangeChange')
    return former
  }
  const axis = getMoveAxis(source, target)
  if (!axis) return null
  const loss = keepMovingPart
    ? giveWay(area, axis, source, target)
    : followEdge(area, axis, moved, target.from[axis])
  return loss ?? (isAs(area, former) ? null : former)
}

/** Cells were removed, and others took their place. Gives what an undo needs, if the filter lost lines. */
export function followRemovedCells(
  area: FilterArea,
  { from, to }: Readonly<Corners>,
): FilterRemoval | null {
  const range = area.requireRange()
  const removed = SheetRange.fromRange({ from, to })
  // Removed between the ends of the filter, cells give way to others, and the filter keeps its size.
  const takesRows = includesSide(removed, range, 'top') || includesSide(removed, range, 'bottom')
  const takesCols = includesSide(removed, range, 'left') || includesSide(removed, range, 'right')
  if (!takesRows && !takesCols) return null
  const axis = takesRows ? 'row' : 'col'
  const describe = takesRows ? describeRemovedRows : describeRemovedCols
  const removal = describe(area, from[axis], removed.getSize(axis))

  const first = Math.max(from[axis], range.from[axis])
  const covered = Math.min(to[axis], range.to[axis]) - first + 1
  if (covered === range.getSize(axis)) {
    area.setRange(null)
    return removal
  }
  const takesStart = removed.includes(range.from)
  area.removeLines(axis, first - range.from[axis], covered)
  if (takesStart) range.from[axis] = to[axis] + 1
  else range.to[axis] = from[axis] - 1
  area.events.emit('rangeChange')
  return removal
}

/** Where cells moved straight up, down or aside: along which axis. */
export function getMoveAxis(source: Readonly<Corners>, target: Readonly<Corners>): Axis | null {
  if (source.from.col === target.from.col && source.to.col === target.to.col) return 'row'
  if (source.from.row === target.from.row && source.to.row === target.to.row) return 'col'
  return null
}

export function restoreFormer(area: FilterArea, { former, filters }: FormerFilter): void {
  area.setRange(SheetRange.fromArray([...former]))
  area.storeConditions(0, filters)
}

/** Brings back the lines that the filter lost to cells which were moved over them. */
export function restoreOverrun(
  area: FilterArea,
  { range, dim, index, amount, filters = [] }: FilterRemoval,
): void {
  const former = SheetRange.fromArray([...range])
  if (area.range) {
    const size = area.range.getSize(dim)
    const growth = former.getSize(dim) - size
    area.range.from[dim] = former.from[dim]
    area.range.to[dim] = former.to[dim]
    // Lines that the filter lost or got by anything else are taken to be its last ones.
    if (growth > 0) {
      area.insertLines(dim, index, amount)
      area.insertLines(dim, size + amount, growth - amount)
    } else {
      area.removeLines(dim, size + growth, -growth)
    }
  } else {
    area.range = former
    area.conditions = []
    area.insertLines('row', 0, former.getHeight())
    area.insertLines('col', 0, former.getWidth())
  }
  if (dim === 'col') area.storeConditions(index, filters.slice(0, amount))
  else area.storeConditions(0, filters)
  area.events.emit('rangeChange')
}

/** The whole filter, as if all of its columns were about to go. */
export function describeWhole(area: FilterArea): FilterRemoval {
  const range = area.requireRange()
  return {
    filterId: area.id,
    range: range.toArray(),
    index: 0,
    amount: range.getWidth(),
    dim: 'col',
    filters: [...area.conditions],
  }
}

function describeFormer(area: FilterArea): FormerFilter {
  const former = area.requireRange().toArray()
  return { filterId: area.id, former, filters: [...area.conditions] }
}

function isAs(area: FilterArea, { former, filters }: FormerFilter): boolean {
  const isInPlace = area.range?.isEqual(SheetRange.fromArray([...former])) ?? false
  return isInPlace && filters.every((condition, at) => condition === area.conditions[at])
}

/**
 * Cells closed a gap. Where they did so over the whole breadth of the filter, it loses the lines that were removed
 * there.
 */
function giveWay(
  area: FilterArea,
  axis: Axis,
  source: Readonly<Corners>,
  target: Readonly<Corners>,
): FilterRemoval | null {
  const range = area.requireRange()
  const across = otherAxis(axis)
  const isCovered =
    target.from[axis] <= range.to[axis] &&
    target.from[across] <= range.from[across] &&
    range.to[across] <= target.to[across]
  return isCovered ? removeOverrun(area, axis, target.from[axis], source.from[axis] - 1) : null
}

/** The rest of the filter moves up with the cells that moved over its lines from `first` to `last`. */
function removeOverrun(area: FilterArea, axis: Axis, first: number, last: number): FilterRemoval {
  const range = area.requireRange()
  const start = range.from[axis]
  const end = range.to[axis]
  const count = last + 1 - first
  const firstInside = Math.max(start, first)
  const amount = Math.max(Math.min(last, end) + 1 - firstInside, 0)
  const index = firstInside - start
  const filters = axis === 'col' ? area.listConditions(index, amount) : undefined
  const removal = { filterId: area.id, range: range.toArray(), index, amount, dim: axis }
  const allConditions = [...area.conditions]
  area.removeLines(axis, index, amount)

  if (last < start) range.shift(axis, -count)
  else if (last < end) {
    // Its end moved up, and its start too where that lay below the first of the lines.
    range.from[axis] = Math.min(start, first)
    range.to[axis] -= count
  } else if (first > start) {
    // It lost its end.
    range.to[axis] = first - 1
  } else {
    area.range = null
    // Where all columns went, `filters` has all conditions already.
    if (axis === 'row') return { ...removal, filters: allConditions }
  }
  return filters ? { ...removal, filters } : removal
}

/** Where cells with an edge of the filter are moved, its lines follow as in a move of whole rows or columns. */
function followEdge(
  area: FilterArea,
  axis: Axis,
  moved: SheetRange,
  /** The line that the first of the moved ones comes to */
  target: number,
): FilterMove | undefined {
  const range = area.requireRange()
  // Not with the top row: that is the header, which stays where it is.
  const takesEdge =
    axis === 'row'
      ? includesSide(moved, range, 'bottom')
      : includesSide(moved, range, 'left') || includesSide(moved, range, 'right')
  const start = moved.from[axis]
  if (!takesEdge || start === target) return undefined
  const size = moved.getSize(axis)
  const sections =
    target < start
      ? createMoveSections(target, start - target, size, true)
      : createMoveSections(start, size, target - start, false)
  return followMove(area, axis, sections)
}

/** Whether the block has both corners of that side of the filter. */
function includesSide(
  block: SheetRange,
  range: SheetRange,
  side: 'top' | 'right' | 'bottom' | 'left',
): boolean {
  const corners = {
    top: [range.getTopLeftCorner(), range.getTopRightCorner()],
    right: [range.getTopRightCorner(), range.getBottomRightCorner()],
    bottom: [range.getBottomLeftCorner(), range.getBottomRightCorner()],
    left: [range.getTopLeftCorner(), range.getBottomLeftCorner()],
  }
  return corners[side].every(corner => block.includes(corner))
}
