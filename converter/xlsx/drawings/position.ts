import { localChild, localName } from '../../drawing/names.ts'
import type { DrawnArea } from '../../drawing/picture/draw-figures.ts'
import { readLength } from '../../drawing/read-values.ts'
import { ownText, type XmlElement } from '../../xml/xml-element.ts'

/** A corner of a drawing: a cell, and px from its own corner. */
interface Anchor {
  readonly row: number
  readonly col: number
  readonly rowOffset: number
  readonly colOffset: number
}

/** Where a drawing stands, in px: on the sheet, from a cell on, or between two cells. */
export type Position =
  | { readonly type: 0; top: number; left: number; width: number; height: number }
  | { readonly type: 1; readonly from: Anchor; readonly width: number; readonly height: number }
  | { readonly type: 2; readonly from: Anchor; readonly to: Anchor }

/** Reads an anchor. */
export function readPosition(anchor: XmlElement): Position | undefined {
  const from = readCorner(localChild(anchor, 'from'))
  const to = readCorner(localChild(anchor, 'to'))
  const extent = localChild(anchor, 'ext')?.attributes
  const size = { width: readLength(extent?.cx), height: readLength(extent?.cy) }
  switch (localName(anchor)) {
    case 'twoCellAnchor':
      return from && to && { type: 2, from, to }
    case 'oneCellAnchor':
      return from && { type: 1, from, ...size }
    case 'absoluteAnchor': {
      const place = localChild(anchor, 'pos')?.attributes
      return { type: 0, top: readLength(place?.y), left: readLength(place?.x), ...size }
    }
    default:
      return undefined
  }
}

function readCorner(corner: XmlElement | undefined): Anchor | undefined {
  if (!corner) return undefined
  const text = (name: string) => {
    const element = localChild(corner, name)
    return element && ownText(element)
  }
  return {
    row: Math.max(0, Math.min(Number(text('row')) || 0, 1_048_575)),
    col: Math.max(0, Math.min(Number(text('col')) || 0, 16_383)),
    rowOffset: readLength(text('rowOff')),
    colOffset: readLength(text('colOff')),
  }
}

/** px of a cell that has no size of its own */
const usualCell = { width: 64, height: 20 }

/** In px, as if all cells had their usual size. */
export function roughSize(pos: Position): { width: number; height: number } {
  if (pos.type !== 2) return { width: pos.width, height: pos.height }
  const { from, to } = pos
  const width = (to.col - from.col) * usualCell.width + to.colOffset - from.colOffset
  const height = (to.row - from.row) * usualCell.height + to.rowOffset - from.rowOffset
  return { width: Math.max(usualCell.width, width), height: Math.max(usualCell.height, height) }
}

/** The place of a drawing that reaches beyond its frame, as turned shapes and thick lines do. */
export function widen(pos: Position, frame: DrawnArea, area: DrawnArea): Position {
  const left = area.left - frame.left
  const top = area.top - frame.top
  const right = area.right - frame.right
  const bottom = area.bottom - frame.bottom
  if (pos.type === 2) {
    return { type: 2, from: shift(pos.from, left, top), to: shift(pos.to, right, bottom) }
  }
  const size = { width: pos.width + right - left, height: pos.height + bottom - top }
  if (pos.type === 1) return { type: 1, from: shift(pos.from, left, top), ...size }
  return { type: 0, left: pos.left + left, top: pos.top + top, ...size }
}

const shift = (corner: Anchor, right: number, down: number): Anchor => ({
  ...corner,
  colOffset: corner.colOffset + right,
  rowOffset: corner.rowOffset + down,
})
