import { sum } from 'es-toolkit'
import { fullTurn } from '../box.ts'
import { blocks } from './arrange-lists.ts'
import { headingOf, itemsOf, wholeTextOf } from './diagram-text.ts'
import { fitTogether, heightOf, insideRound } from './fit-diagram-text.ts'
import {
  type Arrange,
  headLabel,
  type Place,
  type PlacedShape,
  type Room,
  roundBox,
  scaled,
} from './placed-shape.ts'
import * as proportions from './proportions.ts'
import type { DiagramPoint } from './read-diagram.ts'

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
    return [
      box,
      { place: arrow, preset: isHigh ? 'downArrow' : 'rightArrow', label: 'sibTrans2D1' },
    ]
  })
}

/** Boxes below each other, each but the last of which points to the next, with what is below a text side by side. */
export const segments: Arrange = ({ points }, room) => {
  const last = points.length - 1
  const heights = points.map(({ shapes }, at) => {
    return (at === last ? 1 : proportions.segments.arrow) * (shapes[0]?.height ?? 1)
  })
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

function sideBySide(points: readonly DiagramPoint[], room: Place): PlacedShape[] {
  const width = room.width / points.length
  const places = points.map(({ shapes }, at) =>
    scaled({ ...room, left: at * width, width }, 1, shapes[0]?.height ?? 1),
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

/** Arrows that follow each other, with what is below each under it. */
export const chevrons: Arrange = ({ points, layout }, room) => {
  const width = room.width / (points.length + proportions.chevrons.gap * (points.length - 1))
  const itemsWidth = proportions.chevrons.items * width
  const hasItems = points.some(point => point.points.length)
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
    const place = { left, top: top + height, width: itemsWidth, height: Math.min(items, rest) }
    const text = itemsOf(point, 't')
    return [
      arrow,
      { place, preset: 'rect', label: 'revTx', isBare: true, text, size: itemSizes[at]! },
    ]
  })
}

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
        label: 'sibTrans2D1',
      },
    ]
  })
}
