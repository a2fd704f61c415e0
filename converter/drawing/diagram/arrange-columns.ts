/*
 * Builds columns whose headings share one height and whose sheets share another, with a single
 * letter size for both. The size is searched first, since both heights depend on it, and the
 * shapes are then placed with the heights at that size.
 */
import { pxFromPt } from '#common/css-units.ts'
import { type DiagramText, headingOf, itemsOf } from './diagram-text.ts'
import { findLargestSize, fitsShape, heightOf } from './fit-diagram-text.ts'
import { type Arrange, headLabel, type PlacedShape, sheetLabel } from './placed-shape.ts'
import * as proportions from './proportions.ts'

/** Headings side by side, each over a sheet with what is below it. */
export const headedColumns: Arrange = ({ points }, room) => {
  const width = room.width / (points.length + proportions.headedColumns.gap * (points.length - 1))
  // The tallest text sets the height for its whole row, so that the sheets start and end level.
  // The air grows with the letters.
  const heights = (size: number) => {
    const air = pxFromPt(proportions.headedColumns.air * size)
    const tallest = (texts: readonly DiagramText[]) =>
      Math.max(...texts.map(text => heightOf(text, size, width))) + air
    return {
      head: tallest(points.map(point => headingOf(point))),
      body: tallest(points.map(point => itemsOf(point))),
    }
  }
  // A size passes if each text fits its column by itself and the tallest heading and the tallest
  // body together fit the room's height.
  const size = findLargestSize(one => {
    // The headings come first: in narrow columns hardly any size fits them, and the heights of all texts take long.
    const fits = (text: DiagramText) => fitsShape(text, one, width, room.height)
    if (!points.every(point => fits(headingOf(point)))) return false
    if (!points.every(point => fits(itemsOf(point)))) return false
    const { head, body } = heights(one)
    return head + body <= room.height
  })
  const { head, body } = heights(size)
  // Starts at the top edge if even the chosen size is too tall.
  const top = Math.max(0, (room.height - head - body) / 2)
  return points.flatMap((point, at): PlacedShape[] => {
    const left = at * (1 + proportions.headedColumns.gap) * width
    const heading = { left, top, width, height: head }
    const sheet = { left, top: top + head, width, height: body }
    // A column with nothing below its heading still gets a sheet, with `point` undefined.
    return [
      {
        place: sheet,
        preset: 'rect',
        label: sheetLabel(point, 'alignAccFollowNode1'),
        point: point.points[0],
        text: itemsOf(point, 't'),
        size,
      },
      {
        place: heading,
        preset: 'rect',
        label: headLabel(point, 'alignNode1'),
        point,
        text: headingOf(point),
        size,
      },
    ]
  })
}
