/*
 * Lays out texts as full-width rows that fill the room from top to bottom, with the texts one
 * level below each row's heading side by side inside it. Relative heights are turned into px by
 * one common unit, and each row then yields the places for its heading and its items. Headings are
 * fitted as one group over all rows, while items are fitted only with the others of their row.
 */
import { sum } from 'es-toolkit'
import { headingOf, wholeTextOf } from './diagram-text.ts'
import { fitTogether } from './fit-diagram-text.ts'
import { type Arrange, headLabel, type Place, type PlacedShape, scaled } from './placed-shape.ts'
import * as proportions from './proportions.ts'
import type { DiagramPoint } from './read-diagram.ts'

/** Boxes below each other, each but the last of which points to the next, with what is below a text side by side. */
export const segments: Arrange = ({ points }, room) => {
  const last = points.length - 1
  const heights = points.map(({ shapes }, at) => {
    return (at === last ? 1 : proportions.segments.arrow) * (shapes[0]?.height ?? 1)
  })
  // Gaps count in the same unit as rows, one fewer than there are rows, so that rows and gaps
  // together take exactly the room's height.
  const unit = room.height / (sum(heights) + last * proportions.segments.gap)
  let top = 0
  const rows = points.map((point, at) => {
    const height = unit * heights[at]!
    const place = { left: 0, top, width: room.width, height }
    top += height + proportions.segments.gap * unit
    const items = at === last ? proportions.segments.boxItems : proportions.segments.arrowItems
    // An arrow begins where its text ends.
    const body =
      at === last ? 1 : proportions.segments.arrowItems.top + proportions.segments.arrowItems.height
    // A heading with items ends where they start; one without any gets all of the row that can
    // hold text.
    const headShare = point.points.length ? items.top : body
    const itemsPlace = {
      ...place,
      top: place.top + items.top * height,
      height: items.height * height,
    }
    return { point, place, itemsPlace, head: { ...place, height: headShare * height } }
  })
  const sizes = fitTogether(
    rows.map(({ point, head: { width, height } }) => ({ text: headingOf(point), width, height })),
  )
  return rows.flatMap(({ point, place, itemsPlace, head }, at): PlacedShape[] => {
    const label = headLabel(point)
    return [
      { place, preset: at === last ? 'rect' : 'downArrowCallout', label, point },
      ...sideBySide(point.points, itemsPlace),
      // The heading comes last, so that it stays in front of boxes that authors have made higher.
      {
        place: head,
        preset: 'rect',
        label,
        isBare: true,
        text: headingOf(point),
        size: sizes[at]!,
      },
    ]
  })
}

/**
 * Shares the width equally. An author's own height changes the box and the room its text is fitted
 * to, but not the width.
 */
function sideBySide(points: readonly DiagramPoint[], room: Place): PlacedShape[] {
  const width = room.width / points.length
  const places = points.map(({ shapes }, at) =>
    scaled({ ...room, left: room.left + at * width, width }, 1, shapes[0]?.height ?? 1),
  )
  const sizes = fitTogether(
    points.map((point, at) => ({ text: wholeTextOf(point), width, height: places[at]!.height })),
  )
  return points.map((point, at) => ({
    place: places[at]!,
    preset: 'rect',
    label: headLabel(point, 'fgAccFollowNode1'),
    point,
    text: wholeTextOf(point),
    size: sizes[at]!,
  }))
}
