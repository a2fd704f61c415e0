/*
 * Sets one arrow per point in a single row and puts the texts below the headings underneath. Arrow
 * measurements come first, as the height they leave limits the texts, and the tallest text then
 * decides how far the whole group moves down.
 */
import { headingOf, itemsOf } from './diagram-text.ts'
import { fitTogether, heightOf } from './fit-diagram-text.ts'
import { type Arrange, headLabel, type PlacedShape } from './placed-shape.ts'
import * as proportions from './proportions.ts'

/** Arrows that follow each other, with what is below each under it. */
export const chevrons: Arrange = ({ points, layout }, room) => {
  // Three arrows share the room as 3 widths and 2 gaps.
  const width = room.width / (points.length + proportions.chevrons.gap * (points.length - 1))
  const itemsWidth = proportions.chevrons.items * width
  const hasItems = points.some(point => point.points.length)
  // With any items, arrows take at most half of the height, so the texts keep at least the other
  // half.
  const height = Math.min(
    proportions.chevrons.height * width,
    hasItems ? room.height / 2 : room.height,
  )
  // The notch and the point of an arrow each take half of its height.
  const sizes = fitTogether(
    points.map(point => ({ text: headingOf(point), width: width - height, height })),
  )
  const rest = room.height - height
  const itemSizes = fitTogether(
    points.map(point => ({ text: itemsOf(point), width: itemsWidth, height: rest })),
  )
  const items = Math.max(
    ...points.map((point, at) =>
      hasItems ? heightOf(itemsOf(point), itemSizes[at]!, itemsWidth) : 0,
    ),
  )
  // Arrows and the tallest text are centred together; a text taller than `rest` leaves the arrows
  // at the top edge.
  const top = Math.max(0, (rest - items) / 2)
  return points.flatMap((point, at): PlacedShape[] => {
    const left = at * (1 + proportions.chevrons.gap) * width
    const arrow: PlacedShape = {
      place: { left, top, width, height },
      preset: layout === 'hChevron3' && at === 0 ? 'homePlate' : 'chevron',
      label: headLabel(point),
      point,
      text: headingOf(point),
      size: sizes[at]!,
    }
    if (!point.points.length) return [arrow]
    // Each text box gets the same height, cut off at the bottom of the room.
    const place = { left, top: top + height, width: itemsWidth, height: Math.min(items, rest) }
    const text = itemsOf(point, 't')
    return [
      arrow,
      { place, preset: 'rect', label: 'revTx', isBare: true, text, size: itemSizes[at]! },
    ]
  })
}
