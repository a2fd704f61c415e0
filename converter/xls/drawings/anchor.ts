import type { ArtBox } from '../../art/shape.ts'
import type { BinaryView } from '../../container/binary-view.ts'
import { emuPerPx } from '../../drawing/units.ts'
import { cornerElement } from '../../xlsx/drawings/corner-element.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { CellGrid } from './cell-grid.ts'

/** Places inside of cells are told in these shares of the cell's width and height. */
const widthParts = 1024
const heightParts = 256

interface Corner {
  readonly col: number
  readonly row: number
  /** px in the cell */
  readonly x: number
  readonly y: number
}

/** The cells between which a drawing stands. */
export interface Anchor {
  readonly from: Corner
  readonly to: Corner
}

/**
 * `place` has two bytes that tell how the drawing moves with its cells, and then two corners, each a column, the place
 * in it, a row and the place in that.
 */
export function readAnchor(place: BinaryView, grid: CellGrid): Anchor {
  const corner = (at: number): Corner => {
    const [col, row] = [place.u16(at), place.u16(at + 4)]
    return {
      col,
      row,
      x: grid.columns.sizeOf(col) * Math.min(1, place.u16(at + 2) / widthParts),
      y: grid.rows.sizeOf(row) * Math.min(1, place.u16(at + 6) / heightParts),
    }
  }
  return { from: corner(2), to: corner(10) }
}

/** In EMU on the sheet. */
export function boxOfAnchor({ from, to }: Anchor, { columns, rows }: CellGrid): ArtBox {
  const across = ({ col, x }: Corner) => Math.round((columns.startOf(col) + x) * emuPerPx)
  const down = ({ row, y }: Corner) => Math.round((rows.startOf(row) + y) * emuPerPx)
  const [left, top] = [across(from), down(from)]
  return {
    left,
    top,
    width: Math.max(0, across(to) - left),
    height: Math.max(0, down(to) - top),
  }
}

export function anchorElement({ from, to }: Anchor, shape: XmlElement): XmlElement {
  const offset = ({ x, y }: Corner) => ({ x: x * emuPerPx, y: y * emuPerPx })
  return makeElement('xdr:twoCellAnchor', {}, [
    cornerElement('xdr:from', from, offset(from)),
    cornerElement('xdr:to', to, offset(to)),
    shape,
  ])
}
