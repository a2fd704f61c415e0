import type { Point } from '#common/point.ts'
import type { BuiltPackage } from '../../container/built-package.ts'
import { cornerElement } from '../../xlsx/drawings/corner-element.ts'
import { type CellPlace, drawingPartOf } from '../../xlsx/sheet-xml.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { boxOnItsSide, isOnItsSide } from '../drawing/place.ts'
import type { ShapeSource } from '../drawing/shape-source.ts'
import { writeShapes } from '../drawing/shape-writer.ts'
import { drawnTextWriter } from '../drawing/text/drawing-text.ts'
import { readEmu } from '../lengths.ts'
import type { Media } from '../media.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { readCellAddress } from './cell-address.ts'
import type { SheetLines } from './sheet-lines.ts'

/** A drawing that belongs to no cell. EMU, from the sheet's corner. */
interface PlacedShape {
  readonly corner: Point
  readonly size: { readonly cx: number; readonly cy: number }
  readonly shape: XmlElement
}

/** The rows and columns that drawings lie over. */
export interface DrawnLines {
  readonly rows: SheetLines
  readonly cols: SheetLines
}

/** The pictures, shapes and charts over the cells of a sheet. */
export class SheetDrawings {
  readonly #sheetPart: string
  readonly #part: string
  readonly #source: ShapeSource
  readonly #anchors: XmlElement[] = []
  /** those that belong to no cell: they lie under the others */
  readonly #onPage: PlacedShape[] = []

  constructor(sheetPart: string, styles: OdfStyles, media: Media) {
    this.#sheetPart = sheetPart
    this.#part = drawingPartOf(sheetPart)
    const parts = media.partsOf(this.#part)
    this.#source = {
      styles,
      parts,
      writeText: drawnTextWriter({ ...parts, fieldText: () => undefined }, styles),
    }
  }

  /** `cell` is the one that the drawing moves with; its place counts from there, or from the sheet's corner. */
  add(element: XmlElement, cell?: CellPlace): void {
    for (const { element: shape, place } of writeShapes(element, this.#source)) {
      // In sheets, a shape that lies on its side has the box that it covers then.
      const { x, y, width, height } = isOnItsSide(place) ? boxOnItsSide(place) : place
      const corner = { x: Math.round(x), y: Math.round(y) }
      const size = { cx: Math.round(width), cy: Math.round(height) }
      if (!cell) {
        this.#onPage.push({ corner, size, shape })
        continue
      }
      const from = cornerElement('xdr:from', cell, corner)
      const end = place.turn === 0 ? readEnd(element) : undefined
      this.#anchors.push(
        end
          ? makeElement('xdr:twoCellAnchor', {}, [from, end, shape])
          : makeElement('xdr:oneCellAnchor', {}, [from, makeElement('xdr:ext', size), shape]),
      )
    }
  }

  addTo(file: BuiltPackage, lines: DrawnLines): void {
    const anchors = [...this.#onPage.map(one => anchorOnPage(one, lines)), ...this.#anchors]
    if (anchors.length === 0) return
    file.add(this.#part, makeElement('xdr:wsDr', {}, anchors))
    file.relate(this.#sheetPart, { type: 'drawing', target: this.#part, external: false })
  }
}

/** Binds the drawing to the cells that its author saw under it, as these may be larger here. */
function anchorOnPage({ corner, size, shape }: PlacedShape, { rows, cols }: DrawnLines) {
  const [row, y] = rows.find(corner.y)
  const [col, x] = cols.find(corner.x)
  const from = cornerElement('xdr:from', { row, col }, { x, y })
  return makeElement('xdr:oneCellAnchor', {}, [from, makeElement('xdr:ext', size), shape])
}

/** Where the drawing ended when the file was saved: "Sheet1.C4" and a place in that cell. */
function readEnd({ attributes }: XmlElement): XmlElement | undefined {
  const cell = readCellAddress(attributes['table:end-cell-address'])
  if (cell.row === undefined || cell.col === undefined) return undefined
  const [x, y] = [readEmu(attributes['table:end-x']) ?? 0, readEmu(attributes['table:end-y']) ?? 0]
  return cornerElement('xdr:to', { row: cell.row, col: cell.col }, { x, y })
}
