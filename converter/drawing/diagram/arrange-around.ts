/*
 * Arranges a diagram's points around a common middle, either as overlapping circles or as
 * satellites joined to a central circle by lines. Both work in diameters of one circle first and
 * scale to the room once the extent of the whole figure is known. Plans that don't suit a ring go
 * to `blocks` unchanged. Text sizes come back from `fitTogether` by index, so the order of texts
 * must match that of the places.
 */
import { fullTurn } from '../box.ts'
import { blocks } from './arrange-blocks.ts'
import { headingOf, wholeTextOf } from './diagram-text.ts'
import { fitTogether } from './fit-diagram-text.ts'
import {
  type Arrange,
  headLabel,
  lineLabel,
  type Place,
  type PlacedShape,
  type Room,
} from './placed-shape.ts'
import { innerEllipse, overlapping, satellites } from './proportions.ts'

/** Where more circles overlap, their common middle hides the words. */
const mostOverlapping = 4

/** Circles that share their middle, each with its words in its outer part. */
export const circles: Arrange = (plan, room) => {
  const { points } = plan
  const count = points.length
  if (count < 2 || count > mostOverlapping) return blocks(plan, room)
  const { distance, words } = overlapping
  // Two circles stand left and right, the first on the left; with three or four, the first is at
  // the top.
  const start = count === 2 ? Math.PI : -Math.PI / 2
  // The centres of the circles, in diameters of one.
  const spots = directions(count, start).map(({ x, y }) => ({ x: x * distance, y: y * distance }))
  // Centres reach half a diameter less than the circles on each side, hence the 1 added to both
  // extents.
  const [left, top] = [Math.min(...spots.map(({ x }) => x)), Math.min(...spots.map(({ y }) => y))]
  const across = Math.max(...spots.map(({ x }) => x)) - left + 1
  const down = Math.max(...spots.map(({ y }) => y)) - top + 1
  const size = Math.min(room.width / across, room.height / down)
  // The shared middle isn't always the middle of the room. Three circles have their centres at
  // heights -1, 0.5 and 0.5 times `distance`, so it moves down by a quarter of `distance * size`
  // to centre the whole figure.
  const middle = {
    x: room.width / 2 - (left + across / 2 - 0.5) * size,
    y: room.height / 2 - (top + down / 2 - 0.5) * size,
  }
  // `share` stretches the way from the shared middle: 1 gives the circles themselves,
  // `words.further` the boxes of their words.
  const placeAt = (share: number, { width, height }: Room) =>
    spots.map(({ x, y }): Place => {
      const [wide, high] = [width * size, height * size]
      return {
        left: middle.x + x * share * size - wide / 2,
        top: middle.y + y * share * size - high / 2,
        width: wide,
        height: high,
      }
    })
  const drawn = placeAt(1, { width: 1, height: 1 })
  const written = placeAt(words.further, words)
  const texts = points.map(wholeTextOf)
  const sizes = fitTogether(texts.map((text, at) => ({ text, ...written[at]! })))
  return [
    ...points.map((point, at): PlacedShape => {
      return { place: drawn[at]!, preset: 'ellipse', label: headLabel(point, 'vennNode1'), point }
    }),
    ...texts.map((text, at): PlacedShape => {
      return {
        place: written[at]!,
        preset: 'rect',
        label: 'revTx',
        isBare: true,
        text,
        size: sizes[at]!,
      }
    }),
  ]
}

/** What is below the only heading stands in circles around it, with lines to it. */
export const hub: Arrange = (plan, room) => {
  const [heading, ...others] = plan.points
  if (!heading || others.length > 0 || heading.points.length < 2) return blocks(plan, room)
  const around = heading.points
  const { distance, gap } = satellites
  // In diameters of a circle: far enough from the middle for all of them to stand side by side.
  const ring = Math.max(distance, (1 + gap) / 2 / Math.sin(Math.PI / around.length))
  const size = Math.min(room.width, room.height) / (2 * ring + 1)
  const spots = directions(around.length, -Math.PI / 2)
  const placeOf = (x: number, y: number): Place => ({
    left: room.width / 2 + (x * ring - 0.5) * size,
    top: room.height / 2 + (y * ring - 0.5) * size,
    width: size,
    height: size,
  })
  const texts = [headingOf(heading), ...around.map(wholeTextOf)]
  const inner = innerEllipse * size
  const sizes = fitTogether(texts.map(text => ({ text, width: inner, height: inner })))
  // From centre to centre less half a circle at both ends, so a line runs from edge to edge.
  const length = (ring - 1) * size
  return [
    ...spots.map(({ x, y, deg }): PlacedShape => {
      // The line is placed level around the point halfway to the satellite, and `deg` gives its
      // direction.
      const [left, top] = [(x * ring * size) / 2, (y * ring * size) / 2]
      const place = {
        left: room.width / 2 + left - length / 2,
        top: room.height / 2 + top,
        width: length,
        height: 0,
      }
      return { place, preset: 'line', deg, label: lineLabel }
    }),
    ...[heading, ...around].map((point, at): PlacedShape => {
      // The heading comes first, so its index is -1 here and it falls back to the middle; the
      // others are shifted by one against `spots`.
      const { x, y } = spots[at - 1] ?? { x: 0, y: 0 }
      const label = headLabel(point)
      return {
        place: placeOf(x, y),
        preset: 'ellipse',
        label,
        point,
        text: texts[at]!,
        size: sizes[at]!,
      }
    }),
  ]
}

/** Clockwise, evenly around a middle */
const directions = (count: number, start: number) =>
  Array.from({ length: count }, (_, at) => {
    // As y grows downwards, growing angles run clockwise: four from -90° stand at the top, right,
    // bottom and left.
    const angle = start + (2 * Math.PI * at) / count
    return { x: Math.cos(angle), y: Math.sin(angle), deg: fullTurn((angle * 180) / Math.PI) }
  })
