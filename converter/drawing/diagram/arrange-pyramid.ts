import { sortBy, sum } from 'es-toolkit'
import { shareUnit } from '../units.ts'
import { wholeTextOf } from './diagram-text.ts'
import { fitTogether, insideRound } from './fit-diagram-text.ts'
import { type Arrange, headLabel, type Place, type PlacedShape, scaled } from './placed-shape.ts'
import * as proportions from './proportions.ts'

/** Boxes below each other on a triangle. */
export const pyramid: Arrange = ({ points }, room) => {
  const side = Math.min(room.height, room.width)
  // Some authors have moved the boxes past each other.
  const sorted = sortBy(
    points.map((point, at) => ({ point, at: at + (point.shapes[0]?.drop ?? 0) })),
    ['at'],
  ).map(({ point }) => point)
  const heights = sorted.map(({ shapes }) => shapes[0]?.height ?? 1)
  const widest = Math.max(...sorted.map(({ shapes }) => shapes[0]?.width ?? 1))
  const width = Math.min(room.width, proportions.pyramid.box * side * widest)
  const triangleLeft = Math.max(0, (room.width - Math.max(side, side / 2 + width)) / 2)
  const left = Math.min(triangleLeft + side / 2, room.width - width)
  // Boxes that were made larger take up more of the triangle.
  const all = heights.some(height => height > 1) ? side : proportions.pyramid.boxes * side
  const unit = all / (sum(heights) + proportions.pyramid.gap * (points.length - 1))
  let top = (room.height - all) / 2
  const places = heights.map((height): Place => {
    const place = { left, top, width, height: height * unit }
    top += (height + proportions.pyramid.gap) * unit
    return place
  })
  const sizes = fitTogether(sorted.map((point, at) => insideRound(wholeTextOf(point), places[at]!)))
  const triangle = { left: triangleLeft, top: (room.height - side) / 2, width: side, height: side }
  return [
    { place: triangle, preset: 'triangle', label: 'node1' },
    ...sorted.map((point, at) => ({
      place: places[at]!,
      preset: 'roundRect',
      label: headLabel(point, 'fgAcc1'),
      point,
      text: wholeTextOf(point),
      size: sizes[at]!,
    })),
  ]
}

/** the part of the topmost slice, a triangle itself, that has room for words */
const apex = { across: 0.8, down: 0.6 }

/** A triangle in slices, one for each text. It stands on its point where the layout says so. */
export const slices: Arrange = ({ points, layout }, room) => {
  const count = points.length
  const isUpsideDown = layout === 'pyramid3'
  const height = room.height / count
  /** px that a slice is narrower at its upper end than at its lower one, on each side */
  const slope = room.width / count / 2
  const drawn = points.map((_, at): Place => {
    const width = 2 * slope * (isUpsideDown ? count - at : at + 1)
    return { left: (room.width - width) / 2, top: at * height, width, height }
  })
  const written = drawn.map((place, at): Place => {
    const isPoint = at === (isUpsideDown ? count - 1 : 0)
    if (!isPoint) return scaled(place, 1 - slope / place.width, 1)
    const { left, top, width, height } = scaled(place, apex.across, apex.down)
    const shift = ((1 - apex.down) / 2) * place.height
    return { left, top: isUpsideDown ? top - shift : top + shift, width, height }
  })
  const sizes = fitTogether(
    points.map((point, at) => ({ text: wholeTextOf(point), ...written[at]! })),
  )
  return [
    ...points.map((point, at): PlacedShape => {
      const adj = Math.round((shareUnit * slope) / Math.min(drawn[at]!.width, height))
      const shape = {
        place: drawn[at]!,
        preset: 'trapezoid',
        adjust: { adj },
        deg: isUpsideDown ? 180 : 0,
      }
      return { ...shape, label: headLabel(point), point }
    }),
    ...points.map((point, at): PlacedShape => {
      const text = wholeTextOf(point)
      return {
        place: written[at]!,
        preset: 'rect',
        label: headLabel(point),
        isBare: true,
        text,
        size: sizes[at]!,
      }
    }),
  ]
}
