/*
 * Draws a hierarchy in rows, as boxes joined by lines or as tiers that span what belongs to them.
 * Both divide the width by the number of leaves and the height by the number of levels, then walk
 * the tree from the top down. A point gets as many columns as it has leaves, so branches can't run
 * into each other. Letter sizes follow once the boxes are known.
 */
import { sum } from 'es-toolkit'
import { headingOf } from './diagram-text.ts'
import { fitTogether, insideRound } from './fit-diagram-text.ts'
import {
  type Arrange,
  headLabel,
  lineLabel,
  type Place,
  type PlacedShape,
  roundBox,
} from './placed-shape.ts'
import * as proportions from './proportions.ts'
import type { DiagramPoint } from './read-diagram.ts'

/** Each text stands below the one that it belongs to, with lines between them. */
export const levels: Arrange = ({ points }, room) => {
  const across = room.width / countLeaves(points)
  const rows = countLevels(points)
  const down = room.height / rows
  const width = across / (1 + proportions.levels.gap)
  // Several rows need a gap for the lines between them. When the boxes keep their full form, this
  // gap is at least as large as the one between columns; a single row needs none.
  const height = Math.min(
    rows > 1 ? down / (1 + proportions.levels.gap / proportions.levels.height) : down,
    proportions.levels.height * width,
  )
  const boxes: PlacedShape[] = []
  const lines: Place[] = []
  // Fills `boxes` and `lines` on its way and returns the centres of its row, which the caller
  // needs to draw lines down to them.
  const placeRow = (row: readonly DiagramPoint[], left: number, top: number): number[] => {
    let start = left
    return row.map(point => {
      const wide = countLeaves([point]) * across
      const center = start + wide / 2
      boxes.push({
        place: { left: center - width / 2, top, width, height },
        preset: 'rect',
        label: headLabel(point),
        point,
        text: headingOf(point),
      })
      const next = top + down
      // Must run before `start` moves on, as the points below begin at the left edge of their
      // parent's columns.
      const below = placeRow(point.points, start, next)
      lines.push(...linesBetween({ center, bottom: top + height }, { centers: below, top: next }))
      start += wide
      return center
    })
  }
  // The last row has no gap below it, so it counts with the height of its boxes only.
  const used = down * (rows - 1) + height
  placeRow(points, 0, (room.height - used) / 2)
  const sizes = fitTogether(boxes.map(({ text }) => ({ text: text!, width, height })))
  return [
    ...lines.map(place => ({ place, preset: 'line', label: lineLabel })),
    ...boxes.map((box, at) => ({ ...box, size: sizes[at]! })),
  ]
}

/** From a box down to half the way, across, and from there down to each box of the next row. */
function linesBetween(
  { center, bottom }: { readonly center: number; readonly bottom: number },
  { centers, top }: { readonly centers: readonly number[]; readonly top: number },
): Place[] {
  if (centers.length === 0) return []
  const middle = (bottom + top) / 2
  const [first, last] = [Math.min(center, ...centers), Math.max(center, ...centers)]
  // One line down, one across and one for each box below: three boxes make five lines.
  return [
    { left: center, top: bottom, width: 0, height: middle - bottom },
    { left: first, top: middle, width: last - first, height: 0 },
    ...centers.map(left => ({ left, top: middle, width: 0, height: top - middle })),
  ]
}

/** Each text stands over all those that belong to it. */
export const tiers: Arrange = ({ points }, room) => {
  const gap = proportions.tiers.gap * room.width
  // Each column includes the gap after it. Adding one gap to the room lets the last column end at
  // its edge: four columns less a gap are exactly the room's width.
  const across = (room.width + gap) / countLeaves(points)
  const down = (room.height + gap) / countLevels(points)
  const placeRow = (row: readonly DiagramPoint[], left: number, top: number): PlacedShape[] => {
    let start = left
    return row.flatMap(point => {
      const wide = countLeaves([point]) * across
      const place = {
        left: start,
        top,
        width: Math.max(0, wide - gap),
        height: Math.max(0, down - gap),
      }
      start += wide
      const shape = { ...roundBox, label: headLabel(point), place, point, text: headingOf(point) }
      // `start` already points to the next sibling here, so the row below begins at `place.left`.
      return [shape, ...placeRow(point.points, place.left, top + down)]
    })
  }
  const shapes = placeRow(points, 0, 0)
  const sizes = new Map<PlacedShape, number>()
  // Tops can be compared exactly, because each branch reaches a level by the same additions.
  // Letters are thus fitted per tier, not for the whole diagram.
  for (const top of new Set(shapes.map(({ place }) => place.top))) {
    const row = shapes.filter(({ place }) => place.top === top)
    const fitting = fitTogether(row.map(({ text, place }) => insideRound(text!, place)))
    for (const [at, shape] of row.entries()) sizes.set(shape, fitting[at]!)
  }
  return shapes.map(shape => ({ ...shape, size: sizes.get(shape)! }))
}

/**
 * A point with nothing below counts as one leaf, any other as the sum of its branches.
 */
const countLeaves = (points: readonly DiagramPoint[]): number =>
  sum(points.map(({ points: below }) => Math.max(1, countLeaves(below))))

const countLevels = (points: readonly DiagramPoint[]): number =>
  points.reduce((most, { points: below }) => Math.max(most, 1 + countLevels(below)), 0)
