/*
 * Gives the shapes of a diagram their places, labels and text sizes, from its tree of points, the
 * name of its layout and its category. `placeDiagram` picks an arrangement from two tables and
 * hands it the plan and the size of the frame. An arrangement derives its boxes from that size and
 * the points, and looks for the largest text that fits by trying sizes against the measures of
 * diagram-text.ts. It returns shapes as if the diagram ran to the right; mirroring comes last, in
 * one place. No state outlives a call.
 */
import { sum } from 'es-toolkit'
import {
  type DiagramText,
  fitsShape,
  headingOf,
  heightOf,
  itemsOf,
  largestSize,
  wholeTextOf,
} from './diagram-text.ts'
import type { Box } from './figure.ts'
import type { DiagramPlan, DiagramPoint } from './read-diagram.ts'

export type Place = Pick<Box, 'left' | 'top' | 'width' | 'height'>

/** A shape of a diagram, in px of its frame. */
export interface PlacedShape {
  readonly place: Place
  /** as office files name its outline */
  readonly preset: string
  readonly adjust?: Readonly<Record<string, number>>
  /** clockwise */
  readonly deg?: number
  /**
   * Flips the outline itself. `place` and `deg` are mirrored already where this is set.
   */
  readonly isMirrored?: boolean
  /** the name of its colours and effects in the diagram's style */
  readonly label: string
  /** It is a mere text, which lies on other shapes. */
  readonly isBare?: boolean
  /** what it shows, if anything */
  readonly point?: DiagramPoint
  readonly text?: DiagramText
  /** pt */
  readonly size?: number
}

type Room = Pick<Box, 'width' | 'height'>
/**
 * Later shapes of the result lie over earlier ones, so sheets and lines come before what stands on
 * them.
 */
type Arrange = (plan: DiagramPlan, room: Room) => PlacedShape[]

/** By the name of the layout, else by its kind. Others are blocks. */
const layouts: readonly (readonly [RegExp, Arrange])[] = [
  [/^vList[56]$|^chevron2$/, headedRows],
  [/^vList2$/, (plan, room) => stack(plan, room, false)],
  [/^list1$/, (plan, room) => stack(plan, room, true)],
  [/^hList\d*$|^lProcess\d*$/, headedColumns],
  [/^chevron1$|^hChevron3$/, chevrons],
  [/^hierarchy4$/, tiers],
]

/**
 * Asked after `layouts`, by the plan's `category`. Both tables name functions from further down,
 * which works because `function` declarations are hoisted; a const arrow would be read here before
 * it is set.
 */
const kinds: ReadonlyMap<string, Arrange> = new Map([
  ['hierarchy', levels],
  ['process', steps],
  ['cycle', cycle],
])

/**
 * The name of the layout wins over the category: `hierarchy4` gets `tiers` even where its category
 * is 'hierarchy', which alone would give `levels`.
 */
export function placeDiagram(plan: DiagramPlan, room: Room): PlacedShape[] {
  const known = layouts.find(([name]) => name.test(plan.layout))?.[1]
  const shapes = (known ?? kinds.get(plan.category) ?? blocks)(plan, room)
  if (!plan.runsLeft) return shapes
  return shapes.map(shape => {
    const { place, deg = 0 } = shape
    // The distance from the left edge becomes that from the right one. In 500 px of room a box at
    // 50 with a width of 120 moves to 330 and ends at 450.
    const left = room.width - place.left - place.width
    // A mirrored turn runs the other way, hence `-deg`.
    return { ...shape, place: { ...place, left }, deg: -deg, isMirrored: true }
  })
}

const headLabel = ({ shapes }: DiagramPoint, usual = 'node1') => shapes[0]?.label ?? usual

/** of the sheet with what is below a heading */
const sheetLabel = ({ shapes }: DiagramPoint, usual: string) =>
  (shapes.length > 1 && shapes.at(-1)?.label) || usual

/** Texts in the same place of their shapes are equally large. */
function commonSize(texts: readonly (readonly [DiagramText, number, number])[]): number {
  // A size passes if all the texts fit at it, so the text that is tightest in its shape decides
  // for the others. An empty list passes at any size.
  return largestSize(size =>
    texts.every(([text, width, height]) => fitsShape(text, size, width, height)),
  )
}

/** between rows, in heights of a heading */
const gapInRows = 0.05

/** Each heading stands beside a sheet with what is below it. */
function headedRows({ points }: DiagramPlan, room: Room): PlacedShape[] {
  const heights = points.map(({ shapes: [head, body] }) => {
    return [head?.height ?? 1, 0.8 * (body?.height ?? 1)] as const
  })
  // px for a height of 1. A row is as high as the taller of its two shapes, with gaps between rows
  // alone: three rows without stored sizes take 3 + 2 · 0.05 = 3.1 units, so 100 px for a row in a
  // room of 310.
  const unit =
    room.height / (sum(heights.map(both => Math.max(...both))) + gapInRows * (points.length - 1))
  let top = 0
  const rows = points.map((point, at) => {
    const [head, body] = point.shapes
    const widths = [
      0.36 * room.width * (head?.width ?? 1),
      point.points.length ? 0.64 * room.width * (body?.width ?? 1) : 0,
    ] as const
    // Centres the pair, or a heading alone, whose sheet is 0 wide: in 1000 px a heading of 360
    // starts at 320. A pair wider than the room starts at its left edge.
    const start = Math.max(0, (room.width - sum(widths)) / 2)
    // Some authors have moved the headings to the other side.
    const isSwapped = (head?.shift ?? 0) > 0.5
    const lefts = isSwapped ? [start + widths[1], start] : [start, start + widths[0]]
    const middle = top + (unit * Math.max(...heights[at]!)) / 2
    const placeOf = (part: 0 | 1): Place => {
      const height = unit * heights[at]![part]
      return { left: lefts[part]!, top: middle - height / 2, width: widths[part], height }
    }
    // `2 * middle - top` is the lower edge of the row, since `middle` halves it. `placeOf` is
    // called after this step, so it has to go by `middle` and not by `top`.
    top = 2 * middle - top + gapInRows * unit
    return { point, isSwapped, head: placeOf(0), body: placeOf(1) }
  })
  const headSize = commonSize(
    rows.map(({ point, head }) => [headingOf(point), head.width, head.height]),
  )
  const bodySize = commonSize(
    rows.map(({ point, body }) => [itemsOf(point), body.width, body.height]),
  )
  return rows.flatMap(({ point, head, body, isSwapped }): PlacedShape[] => {
    const heading: PlacedShape = {
      place: head,
      preset: 'roundRect',
      label: headLabel(point),
      point,
      text: headingOf(point),
      size: headSize,
    }
    if (!point.points.length) return [heading]
    // The preset rounds its two upper corners. A turn by 90 brings them to the right, one by 270
    // to the left, so they face away from the heading in both cases. The place has to be the box
    // before that turn, which `turned` gives.
    const sheet: PlacedShape = {
      place: turned(body),
      preset: 'round2SameRect',
      deg: isSwapped ? 270 : 90,
      label: sheetLabel(point, 'alignAccFollowNode1'),
      point: point.points[0],
    }
    // The same area once more without a turn, so that the lines of text stay level.
    const text = { ...sheet, place: body, deg: 0, preset: 'rect', isBare: true }
    return [sheet, heading, { ...text, text: itemsOf(point), size: bodySize }]
  })
}

/** The place that covers this one once it is turned by a quarter. */
const turned = ({ left, top, width, height }: Place): Place => ({
  left: left + (width - height) / 2,
  top: top + (height - width) / 2,
  width: height,
  height: width,
})

/** Headings in bars with what is below them under each; `isFramed` where frames hold that, which begin behind the bars. */
function stack({ points }: DiagramPlan, room: Room, isFramed: boolean): PlacedShape[] {
  const barWidth = isFramed ? 0.7 * room.width : room.width
  const rowsAt = (size: number) => {
    // pt to px: 12 pt are 16 px.
    const em = size / 0.75
    return points.map(point => {
      const heading = heightOf(headingOf(point, 'l'), size, barWidth)
      const items = point.points.length ? heightOf(itemsOf(point), size * 0.8, room.width * 0.9) : 0
      const bar = Math.max(heading + em * 0.6, em * (isFramed ? 2.3 : 1.8))
      // A frame starts at the middle of its bar, so half the bar counts towards it before the
      // items. Without items it still shows 0.8 em below the bar.
      const frame = isFramed ? bar / 2 + Math.max(items + em * 0.4, em * 0.8) : items
      const gap = em * (isFramed ? 0.45 : items ? 0.1 : 0.25)
      // From the top of this bar to that of the next. Framed, at 12 pt, with a bar of the least
      // height and no items: bar 36.8, frame 18.4 + 12.8 = 31.2 and gap 7.2 make 18.4 + 31.2 + 7.2
      // = 56.8 px.
      return { point, bar, items, frame, height: (isFramed ? bar / 2 : bar) + frame + gap }
    })
  }
  const heightAt = (size: number) => sum(rowsAt(size).map(({ height }) => height))
  const size = largestSize(one => heightAt(one) <= room.height)
  let top = Math.max(0, (room.height - heightAt(size)) / 2)
  return rowsAt(size).flatMap(({ point, bar, items, frame, height }) => {
    const barTop = top
    top += height
    const heading: PlacedShape = {
      place: { left: isFramed ? 0.05 * room.width : 0, top: barTop, width: barWidth, height: bar },
      preset: 'roundRect',
      label: headLabel(point),
      point,
      text: headingOf(point, 'l'),
      size,
    }
    const under = isFramed ? barTop + bar / 2 : barTop + bar
    const place = { left: 0, top: under, width: room.width, height: frame }
    const sheet = { place, preset: 'rect', label: sheetLabel(point, 'conFgAcc1') }
    const below: PlacedShape = {
      place: {
        left: room.width * 0.05,
        top: barTop + bar,
        width: room.width * 0.9,
        height: items,
      },
      preset: 'rect',
      label: 'revTx',
      isBare: true,
      text: itemsOf(point, 't'),
      size: size * 0.8,
    }
    return [...(isFramed ? [sheet] : []), heading, ...(items ? [below] : [])]
  })
}

/** Headings side by side, each over a sheet with what is below it. */
function headedColumns({ points }: DiagramPlan, room: Room): PlacedShape[] {
  // Gaps are 0.14 of a column. Three columns in 656 px are 656 / 3.28 = 200 wide and start at 0,
  // 228 and 456.
  const width = room.width / (points.length + 0.14 * (points.length - 1))
  // Columns share one height of headings and one of sheets, set by the tallest text of either
  // kind, so that the sheets begin on one line.
  const heights = (size: number) => {
    const tallest = (texts: readonly DiagramText[]) =>
      Math.max(...texts.map(text => heightOf(text, size, width)))
    const head = tallest(points.map(point => headingOf(point))) + size
    return { head, body: tallest(points.map(point => itemsOf(point))) + size }
  }
  const size = largestSize(one => {
    const { head, body } = heights(one)
    return (
      head + body <= room.height &&
      points.every(point => fitsShape(headingOf(point), one, width, head))
    )
  })
  const { head, body } = heights(size)
  const top = Math.max(0, (room.height - head - body) / 2)
  return points.flatMap((point, at): PlacedShape[] => {
    const left = at * 1.14 * width
    const heading = { left, top, width, height: head }
    const sheet = { left, top: top + head, width, height: body }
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

/** Blocks in rows, the last of them in the middle. */
function blocks({ points }: DiagramPlan, room: Room): PlacedShape[] {
  const widthIn = (columns: number) => {
    const rows = Math.ceil(points.length / columns)
    const across = room.width / (columns + 0.1 * (columns - 1))
    return Math.min(across, room.height / (0.6 * rows + 0.1 * (rows - 1)))
  }
  // Tries one column up to one per point, and keeps the fewest that give the widest blocks, as a
  // tie doesn't replace `best`. Five points in 400 by 300 px give about 88, 150, 125, 93 and 74
  // px, so two columns win.
  const columns = points.reduce(
    (best, _, at) => (widthIn(at + 1) > widthIn(best) ? at + 1 : best),
    1,
  )
  const width = widthIn(columns)
  const rows = Math.ceil(points.length / columns)
  const start = (room.height - width * (0.6 * rows + 0.1 * (rows - 1))) / 2
  const size = commonSize(points.map(point => [wholeTextOf(point), width, 0.6 * width]))
  return points.map((point, at): PlacedShape => {
    const row = Math.floor(at / columns)
    const inRow = Math.min(columns, points.length - row * columns)
    // Rows are centred by the blocks that they really hold. With those five points, full rows
    // start at 42.5 px and the last, with a single block, at 125.
    const margin = (room.width - width * (inRow + 0.1 * (inRow - 1))) / 2
    return {
      place: {
        left: margin + (at % columns) * 1.1 * width,
        top: start + row * 0.7 * width,
        width,
        height: 0.6 * width,
      },
      preset: 'rect',
      label: headLabel(point),
      point,
      text: wholeTextOf(point),
      size,
    }
  })
}

/** Boxes with arrows from each to the next, below each other in a high frame. */
function steps({ points }: DiagramPlan, room: Room): PlacedShape[] {
  const isHigh = room.height > 1.2 * room.width
  const [length, across] = isHigh ? [room.height, room.width] : [room.width, room.height]
  const step = length / (points.length + 0.4 * (points.length - 1))
  const side = isHigh ? Math.min(across, 2.4 * step) : Math.min(across, 0.6 * step)
  const sized = (depth: number) => {
    const [width, height] = isHigh ? [depth, step] : [step, depth]
    return commonSize(points.map(point => [wholeTextOf(point), width, height]))
  }
  // Boxes grow with long texts before these get small.
  const depth = sized(side) < 16 && !isHigh ? Math.min(across, 1.6 * step) : side
  // Searched again, since `depth` may have grown past the `side` that was tried first.
  const size = sized(depth)
  const placeAt = (start: number, long: number, deep: number): Place => {
    const middle = (across - deep) / 2
    return isHigh
      ? { left: middle, top: start, width: deep, height: long }
      : { left: start, top: middle, width: long, height: deep }
  }
  return points.flatMap((point, at): PlacedShape[] => {
    const start = at * 1.4 * step
    const box: PlacedShape = {
      place: placeAt(start, step, depth),
      preset: 'roundRect',
      adjust: { adj: 10000 },
      label: headLabel(point),
      point,
      text: wholeTextOf(point),
      size,
    }
    if (at === points.length - 1) return [box]
    const thick = Math.min(0.25 * step, 0.8 * depth)
    // The gap between boxes is 0.4 of a step, and the arrow takes its middle half: with steps of
    // 200 px it spans 220 to 260, between boxes that end at 200 and start at 280.
    const place = placeAt(start + 1.1 * step, 0.2 * step, thick)
    return [box, { place, preset: isHigh ? 'downArrow' : 'rightArrow', label: 'sibTrans2D1' }]
  })
}

/** Arrows that follow each other, with what is below each under it. */
function chevrons({ points, layout }: DiagramPlan, room: Room): PlacedShape[] {
  const width = room.width / (points.length - 0.1 * (points.length - 1))
  const hasItems = points.some(point => point.points.length)
  const height = Math.min(0.4 * width, room.height * (hasItems ? 0.5 : 1))
  // By default the point and the notch of a chevron take half its height each, so the text gets
  // the width less one height.
  const inner = width - height
  const size = commonSize(points.map(point => [headingOf(point), inner, height]))
  const rest = room.height - height
  const itemSize = commonSize(points.map(point => [itemsOf(point), 0.8 * width, rest]))
  const items = Math.max(
    ...points.map(point => (hasItems ? heightOf(itemsOf(point), itemSize, 0.8 * width) : 0)),
  )
  const top = Math.max(0, (rest - items) / 2)
  return points.flatMap((point, at): PlacedShape[] => {
    const left = at * 0.9 * width
    const arrow: PlacedShape = {
      place: { left, top, width, height },
      preset: layout === 'hChevron3' && at === 0 ? 'homePlate' : 'chevron',
      label: headLabel(point),
      point,
      text: headingOf(point),
      size,
    }
    if (!point.points.length) return [arrow]
    // Cut to `rest`, so that the box ends within the frame. The next column starts at 0.9 of the
    // width, which leaves some space between the texts.
    const place = { left, top: top + height, width: 0.8 * width, height: Math.min(items, rest) }
    const text = itemsOf(point, 't')
    return [arrow, { place, preset: 'rect', label: 'revTx', isBare: true, text, size: itemSize }]
  })
}

/** Shapes on a circle, clockwise from its top, with arrows from each to the next. */
function cycle(plan: DiagramPlan, room: Room): PlacedShape[] {
  const { points, layout } = plan
  // With a single point the sine below is as good as 0, and the shape would shrink to nothing.
  if (points.length < 2) return blocks(plan, room)
  const isRound = layout === 'cycle2'
  const form = isRound ? 1 : 0.65
  // Between two neighbours there is room for an arrow.
  const share = Math.sin(Math.PI / points.length) / 1.35
  // The circle of centres plus one shape has to fit both ways. Its diameter is `width / share`, so
  // the height taken is `width / share + form * width`. Solved for `width`, that is the first
  // term; the second does the same across, where a shape takes its full width.
  const width = Math.min(
    (room.height * share) / (1 + form * share),
    (room.width * share) / (1 + share),
  )
  const height = form * width
  const radius = width / share / 2
  const center = { x: room.width / 2, y: room.height / 2 }
  const angleOf = (at: number) => (2 * Math.PI * at) / points.length - Math.PI / 2
  const around = (angle: number, distance: number, size: Room): Place => ({
    left: center.x + distance * Math.cos(angle) - size.width / 2,
    top: center.y + distance * Math.sin(angle) - size.height / 2,
    ...size,
  })
  const inner = isRound ? 0.75 : 1
  const size = commonSize(
    points.map(point => [wholeTextOf(point), inner * width, inner * height] as const),
  )
  const arrow = { width: 0.24 * width, height: 0.3 * width }
  return points.flatMap((point, at): PlacedShape[] => {
    // The arrow stands midway between two centres, which is nearer to the middle than the circle
    // itself, hence the cosine. It points at a right angle to `half`; 450 is that 90 plus a full
    // turn against negative angles. The first of four shapes has `half` at -45°, so its arrow is
    // turned by 45.
    const half = angleOf(at + 0.5)
    return [
      {
        place: around(angleOf(at), radius, { width, height }),
        preset: isRound ? 'ellipse' : 'roundRect',
        label: headLabel(point),
        point,
        text: wholeTextOf(point),
        size,
      },
      {
        place: around(half, radius * Math.cos(Math.PI / points.length), arrow),
        preset: 'rightArrow',
        deg: ((half * 180) / Math.PI + 450) % 360,
        label: 'sibTrans2D1',
      },
    ]
  })
}

/** Each text stands below the one that it belongs to, with lines between them. */
function levels({ points }: DiagramPlan, room: Room): PlacedShape[] {
  const across = room.width / countLeaves(points)
  const down = room.height / countLevels(points)
  const width = 0.88 * across
  const height = Math.min(down * (countLevels(points) > 1 ? 0.6 : 1), width / 1.8)
  const boxes: PlacedShape[] = []
  const lines: Place[] = []
  // Places a row and, by calling itself, what is below, collecting into `boxes` and `lines`.
  // Returns the centres of the row, to which the caller draws its lines.
  const placeRow = (row: readonly DiagramPoint[], left: number, top: number): number[] => {
    let start = left
    return row.map(point => {
      // A text stands above the middle of its leaves: with three of them, 100 px apart, its centre
      // is at 150 and theirs are at 50, 150 and 250.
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
      const centers = placeRow(point.points, start, next)
      if (centers.length > 0) {
        const middle = (top + height + next) / 2
        const [first, last] = [Math.min(center, ...centers), Math.max(center, ...centers)]
        lines.push(
          { left: center, top: top + height, width: 0, height: middle - top - height },
          { left: first, top: middle, width: last - first, height: 0 },
          ...centers.map(at => ({ left: at, top: middle, width: 0, height: next - middle })),
        )
      }
      start += wide
      return center
    })
  }
  const used = down * (countLevels(points) - 1) + height
  placeRow(points, 0, (room.height - used) / 2)
  const size = commonSize(boxes.map(({ text }) => [text!, width, height]))
  return [
    ...lines.map(place => ({ place, preset: 'line', label: 'parChTrans1D2' })),
    ...boxes.map(box => ({ ...box, size })),
  ]
}

/** Each text stands over all those that belong to it. */
function tiers({ points }: DiagramPlan, room: Room): PlacedShape[] {
  const gap = 0.01 * room.width
  // One gap too many is counted in and taken off again within the places. In 1000 px four leaves
  // get 252.5 - 10 px, and 4 · 242.5 + 3 · 10 is 1000 again.
  const across = (room.width + gap) / countLeaves(points)
  const down = (room.height + gap) / countLevels(points)
  const placeRow = (row: readonly DiagramPoint[], left: number, top: number): PlacedShape[] => {
    let start = left
    return row.flatMap(point => {
      const wide = countLeaves([point]) * across
      const place = { left: start, top, width: wide - gap, height: down - gap }
      start += wide
      const text = headingOf(point)
      const size = commonSize([[text, place.width, place.height]])
      const look = { preset: 'roundRect', adjust: { adj: 10000 }, label: headLabel(point) }
      const shape = { ...look, place, point, text, size }
      // `start` has moved on by now, so the row below begins at `place.left`.
      return [shape, ...placeRow(point.points, place.left, top + down)]
    })
  }
  const shapes = placeRow(points, 0, 0)
  // Texts of a level take the smallest size found among them. Comparing tops exactly works, as a
  // level gets them from the same additions of `down`.
  const sizeIn = (top: number) =>
    Math.min(...shapes.filter(({ place }) => place.top === top).map(({ size }) => size!))
  return shapes.map(shape => ({ ...shape, size: sizeIn(shape.place.top) }))
}

/**
 * A text with nothing below is a leaf itself, hence at least 1 for it. An empty list gives 0,
 * which ends the recursion.
 */
const countLeaves = (points: readonly DiagramPoint[]): number =>
  sum(points.map(({ points: below }) => Math.max(1, countLeaves(below))))

const countLevels = (points: readonly DiagramPoint[]): number =>
  points.reduce((most, { points: below }) => Math.max(most, 1 + countLevels(below)), 0)
