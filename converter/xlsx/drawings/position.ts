import type { Size } from '#common/size.ts'
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { DrawnArea } from '../../drawing/picture/drawn-area.ts'
import { readPx } from '../../drawing/read-values.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import { ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { SheetGrid } from './sheet-grid.ts'

/** A corner of a drawing: a cell, and px from its own corner. */
export interface Corner {
  readonly row: number
  readonly col: number
  readonly rowOffset: number
  readonly colOffset: number
}

/** Where a drawing stands, in px: on the sheet (0), from a cell on (1), or between two cells (2). */
export type Position =
  | {
      readonly type: 0
      readonly top: number
      readonly left: number
      readonly width: number
      readonly height: number
    }
  | { readonly type: 1; readonly from: Corner; readonly width: number; readonly height: number }
  | { readonly type: 2; readonly from: Corner; readonly to: Corner }

export function readPosition(anchor: XmlElement): Position | undefined {
  const from = readCorner(localChild(anchor, 'from'))
  const to = readCorner(localChild(anchor, 'to'))
  const extent = localChild(anchor, 'ext')?.attributes
  const size = { width: readPx(extent?.cx), height: readPx(extent?.cy) }
  switch (localName(anchor)) {
    case 'twoCellAnchor':
      return from && to && { type: 2, from, to }
    case 'oneCellAnchor':
      return from && { type: 1, from, ...size }
    case 'absoluteAnchor': {
      const place = localChild(anchor, 'pos')?.attributes
      return { type: 0, top: readPx(place?.y), left: readPx(place?.x), ...size }
    }
    default:
      return undefined
  }
}

function readCorner(corner: XmlElement | undefined): Corner | undefined {
  if (!corner) return undefined
  const text = (name: string) => {
    const element = localChild(corner, name)
    return element && ownText(element)
  }
  return {
    row: Math.max(0, Math.min(Number(text('row')) || 0, sheetLimits.rows - 1)),
    col: Math.max(0, Math.min(Number(text('col')) || 0, sheetLimits.cols - 1)),
    rowOffset: readPx(text('rowOff')),
    colOffset: readPx(text('colOff')),
  }
}

type SizeOfLine = (line: number) => number | undefined

/** Lines that are gone through one by one: more than any picture of a drawing reaches beyond its frame. */
const mostLines = 1000

/** px */
export function sizeOf(pos: Position, grid: SheetGrid): Size {
  if (pos.type !== 2) return { width: pos.width, height: pos.height }
  const { from, to } = pos
  const width = grid.widthBetween(from.col, to.col) + to.colOffset - from.colOffset
  const height = grid.heightBetween(from.row, to.row) + to.rowOffset - from.rowOffset
  return { width: Math.max(width, 0), height: Math.max(height, 0) }
}

/** Whether all its rows or columns are hidden. A shape without height, such as a line, can be seen in other rows. */
export function isFolded(pos: Position, grid: SheetGrid): boolean {
  if (pos.type !== 2) return false
  const { width, height } = sizeOf(pos, grid)
  const { row, col } = pos.from
  return (height === 0 && grid.heightOf(row) === 0) || (width === 0 && grid.widthOf(col) === 0)
}

/** The place of a drawing whose `area` reaches beyond its `frame`, as that of turned shapes and thick lines does. */
export function widen(
  pos: Position,
  { frame, area }: { readonly frame: DrawnArea; readonly area: DrawnArea },
  grid: SheetGrid,
): Position {
  const left = area.left - frame.left
  const top = area.top - frame.top
  const right = area.right - frame.right
  const bottom = area.bottom - frame.bottom
  if (pos.type === 2) {
    return {
      type: 2,
      from: shift(pos.from, left, top, grid),
      to: shift(pos.to, right, bottom, grid),
    }
  }
  const size = { width: pos.width + right - left, height: pos.height + bottom - top }
  if (pos.type === 1) return { type: 1, from: shift(pos.from, left, top, grid), ...size }
  return { type: 0, left: pos.left + left, top: pos.top + top, ...size }
}

function shift(corner: Corner, right: number, down: number, grid: SheetGrid): Corner {
  const [col, colOffset] = settle(corner.col, corner.colOffset + right, at => grid.widthOf(at))
  const [row, rowOffset] = settle(corner.row, corner.rowOffset + down, at => grid.heightOf(at))
  return { row, col, rowOffset, colOffset }
}

/** The place that lies `distance` px after the start of the row or column `from`, told from the line that it is in. */
export function settle(
  from: number,
  distance: number,
  sizeOfLine: SizeOfLine,
): readonly [line: number, offset: number] {
  let [line, offset] = [from, distance]
  while (line < from + mostLines) {
    const size = sizeOfLine(line)
    if (size === undefined || offset <= size) break
    offset -= size
    line += 1
  }
  return [line, offset]
}
