import type { DrawingSource } from '../../drawing/drawing-source.ts'
import { readVmlPicture } from '../../drawing/vml/read-vml-picture.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { localChild } from '../../xml/local-name.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { drawControl } from './draw-control.ts'
import type { Position } from './position.ts'
import type { SheetPaint } from './sheet-paint.ts'

/** Check boxes, buttons and the like, as the file's own program drew them last, or else plainly. */
export function readControlPictures(
  shapes: XmlElement,
  source: DrawingSource & { readonly images: DrawnImages; readonly paint: SheetPaint },
): { readonly type: 'img'; readonly path: string; readonly pos: Position }[] {
  return childrenNamed(shapes, 'v:shape').flatMap(shape => {
    const data = localChild(shape, 'ClientData')
    const pos = data && readPosition(data)
    if (!pos) return []
    const picture = readVmlPicture(childElement(shape, 'v:imagedata'), source)
    const isAffordable = !picture && source.paint.addControl(shape, pos)
    const drawing = isAffordable ? drawControl(shape, data) : undefined
    const path = picture?.name ?? (drawing && source.images.nameOfDrawing(drawing))
    return path === undefined ? [] : [{ type: 'img', path, pos }]
  })
}

/** Rows or px: larger numbers come from damaged files. */
const largestNumber = 1e6

/** Column and px in it, row and px in it: of the upper left corner, then of the lower right one. */
function readPosition(data: XmlElement): Position | undefined {
  const anchor = localChild(data, 'Anchor')
  const numbers = anchor ? ownText(anchor).split(',').map(Number) : []
  if (numbers.length !== 8 || !numbers.every(number => number >= 0 && number < largestNumber)) {
    return undefined
  }
  const corner = (at: number) => ({
    col: numbers[at]!,
    colOffset: numbers[at + 1]!,
    row: numbers[at + 2]!,
    rowOffset: numbers[at + 3]!,
  })
  return { type: 2, from: corner(0), to: corner(4) }
}
