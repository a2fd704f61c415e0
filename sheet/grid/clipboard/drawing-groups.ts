import { isOneCell } from '../../model/cells/merged-cell.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { DrawingRecord } from '../../model/plugin/drawing-record.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { type DrawingBox, DrawingPositionConverter } from '../view/drawing-positions.ts'
import { SheetOffsets } from '../view/sheet-offsets.ts'

interface PlacedDrawing {
  readonly drawing: DrawingRecord
  readonly box: DrawingBox
}

/** What touches each other is one picture to those who see it: a card with its text, or a diagram. */
export interface DrawingGroup {
  /** From the one at the back to the one that covers the others. */
  readonly drawings: readonly PlacedDrawing[]
  readonly box: DrawingBox
  /** The cells that it covers. */
  readonly range: SheetRange
}

/**
 * px that a drawing may reach over the edge of its cell, as people place them by hand. Of small drawings, a
 * quarter may.
 */
const mostExcess = 8
/** px between two that touch: connectors end beside the lines of their boxes */
const smallestGap = 2
/** Each is compared with the others. */
const mostDrawings = 2000

/** The pictures and charts of which the range has more than half, from the top. */
export function groupDrawings(
  sheet: Sheet,
  stacked: readonly DrawingRecord[],
  range: SheetRange,
): DrawingGroup[] {
  const offsets = new SheetOffsets(sheet)
  const converter = new DrawingPositionConverter(offsets)
  const { from, to } = range.clone().normalize()
  const selected: DrawingBox = {
    top: offsets.getRowOffset(from.row),
    left: offsets.getColOffset(from.col),
    bottom: offsets.getRowOffset(to.row + 1),
    right: offsets.getColOffset(to.col + 1),
  }
  const placed = stacked
    .map(drawing => ({ drawing, box: converter.drawingPositionToBBox(drawing.getPosition()) }))
    .filter(({ box }) => areaOf(box) > 0 && areaOf(overlapOf(box, selected)) > areaOf(box) / 2)
    .slice(0, mostDrawings)
  const groupOf = (drawings: readonly PlacedDrawing[]): DrawingGroup => {
    const box = drawings.map(({ box }) => box).reduce(joinBoxes)
    return { drawings, box, range: findCells(sheet, offsets, box) }
  }
  return findTouching(placed)
    .flatMap(drawings => {
      // Photos in the rows of a list may touch those above and below.
      const single = drawings.map(drawing => groupOf([drawing]))
      return haveOwnCells(sheet, single) ? single : groupOf(drawings)
    })
    .sort((one, other) => one.box.top - other.box.top)
}

/** Each list keeps the order. */
function findTouching(placed: readonly PlacedDrawing[]): PlacedDrawing[][] {
  let groups: { readonly members: ReadonlySet<PlacedDrawing>; readonly box: DrawingBox }[] = []
  for (const drawing of placed) {
    let { box } = drawing
    let members = new Set([drawing])
    // The box grows with each group that it takes in, and may then touch others.
    for (let count = -1; count !== members.size; ) {
      count = members.size
      groups = groups.filter(group => {
        if (!isTouching(group.box, box)) return true
        box = joinBoxes(group.box, box)
        members = new Set([...group.members, ...members])
        return false
      })
    }
    groups.push({ members, box })
  }
  return groups.map(({ members }) => placed.filter(drawing => members.has(drawing)))
}

function haveOwnCells(sheet: Sheet, groups: readonly DrawingGroup[]): boolean {
  const cells = new Set(groups.map(({ range }) => range.toArray().join()))
  return cells.size === groups.length && groups.every(({ range }) => isOneCell(sheet, range))
}

/** With all of those that are merged. */
function findCells(sheet: Sheet, offsets: SheetOffsets, box: DrawingBox): SheetRange {
  const { top, left, bottom, right } = box
  const down = Math.min(mostExcess, (bottom - top) / 4)
  const across = Math.min(mostExcess, (right - left) / 4)
  const range = new SheetRange(
    offsets.getRowByOffset(top + down),
    offsets.getColByOffset(left + across),
    offsets.getRowByOffset(bottom - down),
    offsets.getColByOffset(right - across),
  )
  for (const merged of sheet.getMergePlugin()?.getOverlap(range) ?? []) range.expandByRange(merged)
  return range
}

function isTouching(one: DrawingBox, other: DrawingBox): boolean {
  const { top, left, bottom, right } = overlapOf(one, other)
  return bottom - top >= -smallestGap && right - left >= -smallestGap
}

/** Its end lies before its beginning where there is none. */
function overlapOf(one: DrawingBox, other: DrawingBox): DrawingBox {
  return {
    top: Math.max(one.top, other.top),
    left: Math.max(one.left, other.left),
    bottom: Math.min(one.bottom, other.bottom),
    right: Math.min(one.right, other.right),
  }
}

function joinBoxes(one: DrawingBox, other: DrawingBox): DrawingBox {
  return {
    top: Math.min(one.top, other.top),
    left: Math.min(one.left, other.left),
    bottom: Math.max(one.bottom, other.bottom),
    right: Math.max(one.right, other.right),
  }
}

/** In square px. A straight line counts as if it was one px thick. */
function areaOf({ top, left, bottom, right }: DrawingBox): number {
  const [height, width] = [bottom - top, right - left]
  if (height < 0 || width < 0 || height + width === 0) return 0
  return Math.max(height, 1) * Math.max(width, 1)
}
