import { wholeTextOf } from './diagram-text.ts'
import { fitTogether, insideRound } from './fit-diagram-text.ts'
import {
  type Arrange,
  arrowLabel,
  headLabel,
  type Place,
  type PlacedShape,
  roundBox,
} from './placed-shape.ts'
import * as proportions from './proportions.ts'

/** Steps stand below each other in a frame that is higher than so many of its widths, and side by side in all others. */
const highForm = 1.2
/** The width of boxes below each other, in heights of one: they have room for longer lines than boxes side by side. */
const widthInColumn = 2.4
/** pt, as the definition of the layout has it. Before the texts of boxes side by side get smaller, the boxes grow higher. */
const smallText = 18
/** the greatest height of such boxes, in widths of one */
const tallestBox = 1.6

/** Boxes with arrows from each to the next, below each other in a high frame. */
export const steps: Arrange = ({ points }, room) => {
  const isHigh = room.height > highForm * room.width
  const [length, across] = isHigh ? [room.height, room.width] : [room.width, room.height]
  const step = length / (points.length + proportions.steps.gap * (points.length - 1))
  const usual = Math.min(across, (isHigh ? widthInColumn : proportions.steps.height) * step)
  const sized = (depth: number) => {
    const [width, height] = isHigh ? [depth, step] : [step, depth]
    return fitTogether(points.map(point => insideRound(wholeTextOf(point), { width, height })))
  }
  const depth =
    !isHigh && Math.min(...sized(usual)) < smallText ? Math.min(across, tallestBox * step) : usual
  const sizes = sized(depth)
  const placeAt = (start: number, long: number, deep: number): Place => {
    const middle = (across - deep) / 2
    return isHigh
      ? { left: middle, top: start, width: deep, height: long }
      : { left: start, top: middle, width: long, height: deep }
  }
  return points.flatMap((point, at): PlacedShape[] => {
    const start = at * (1 + proportions.steps.gap) * step
    const text = wholeTextOf(point)
    const place = placeAt(start, step, depth)
    const box = { ...roundBox, place, label: headLabel(point), point, text, size: sizes[at]! }
    if (at === points.length - 1) return [box]
    const arrow = placeAt(
      start + (1 + proportions.steps.arrowFrom) * step,
      proportions.steps.arrowLength * step,
      Math.min(proportions.steps.arrowThickness * step, depth),
    )
    return [box, { place: arrow, preset: isHigh ? 'downArrow' : 'rightArrow', label: arrowLabel }]
  })
}
