import { fullTurn } from '../box.ts'
import { blocks } from './arrange-blocks.ts'
import { wholeTextOf } from './diagram-text.ts'
import { fitTogether, insideRound } from './fit-diagram-text.ts'
import {
  type Arrange,
  arrowLabel,
  headLabel,
  type Place,
  type PlacedShape,
  type Room,
} from './placed-shape.ts'
import * as proportions from './proportions.ts'

/** The largest shapes that fit a circle of them. `form` is the height of each, in widths of it. */
function measureCycle(count: number, form: number, room: Room) {
  // The width of a shape in diameters of the circle, which leaves room for an arrow between neighbours.
  const share = Math.sin(Math.PI / count) / proportions.cycle.distance
  const width = Math.min(
    (room.height * share) / (1 + form * share),
    (room.width * share) / (1 + share),
  )
  return { width, radius: width / share / 2 }
}

/** Shapes on a circle, clockwise from its top, with arrows from each to the next. */
export const cycle: Arrange = (plan, room) => {
  const { points, layout } = plan
  if (points.length < 2) return blocks(plan, room)
  const isRound = layout === 'cycle2'
  const form = isRound ? 1 : proportions.cycle.height
  const { width, radius } = measureCycle(points.length, form, room)
  const height = form * width
  const center = { x: room.width / 2, y: room.height / 2 }
  const angleOf = (at: number) => (2 * Math.PI * at) / points.length - Math.PI / 2
  const around = (angle: number, distance: number, size: Room): Place => ({
    left: center.x + distance * Math.cos(angle) - size.width / 2,
    top: center.y + distance * Math.sin(angle) - size.height / 2,
    ...size,
  })
  const sizes = fitTogether(
    points.map(point => {
      const text = wholeTextOf(point)
      if (!isRound) return insideRound(text, { width, height })
      return {
        text,
        width: proportions.innerEllipse * width,
        height: proportions.innerEllipse * height,
      }
    }),
  )
  const arrow = {
    width: proportions.cycle.arrowLength * width,
    height: proportions.cycle.arrowThickness * width,
  }
  return points.flatMap((point, at): PlacedShape[] => {
    const half = angleOf(at + 0.5)
    return [
      {
        place: around(angleOf(at), radius, { width, height }),
        preset: isRound ? 'ellipse' : 'roundRect',
        label: headLabel(point),
        point,
        text: wholeTextOf(point),
        size: sizes[at]!,
      },
      {
        place: around(half, radius * Math.cos(Math.PI / points.length), arrow),
        preset: 'rightArrow',
        deg: fullTurn((half * 180) / Math.PI + 90),
        label: arrowLabel,
      },
    ]
  })
}
