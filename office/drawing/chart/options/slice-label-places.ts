import { clamp, sum } from 'es-toolkit'
import { breakLines, getTextWidth } from './measure-lines.ts'
import type { TextOptions } from './text-style.ts'

export interface LabelledSlice {
  readonly size: number
  readonly label: string
}

export interface PieShape {
  /** px */
  readonly radius: number
  /** degrees from the top, clockwise */
  readonly firstAngle: number
  readonly isBackwards: boolean
}

/** px from a slice to a label beside the pie: outwards, then to the side */
export const labelLine = { length: 8, length2: 6 } as const
/** px between that line and its label, and again beside the label */
export const labelGap = 5

/** Of the radius: labels end a little before the edge. */
const reach = 0.94

/** Of the radius: longer lines of labels inside a pie are broken between words. */
const longestLine = 0.8

export function breakSliceLabel(label: string, style: TextOptions, radius: number): string {
  const width = longestLine * radius
  if (getTextWidth(label, style) <= width) return label
  const widths = label.split(/\s/).map(word => getTextWidth(word, style))
  // A word that is too long stays whole.
  return breakLines(
    label,
    style,
    widths.reduce((most, one) => Math.max(most, one), width),
  ).join('\n')
}

/**
 * Where labels stand inside a pie, at the edge of their slices: px from the middle of each, and undefined
 * for slices without the room, unless all labels stay inside.
 */
export function placeSliceLabels(
  slices: readonly LabelledSlice[],
  style: TextOptions,
  shape: PieShape,
  staysInside = false,
): ([x: number, y: number] | undefined)[] {
  const { radius } = shape
  const middle = radius / 2
  const directions = findDirections(slices, shape)
  return slices.map(({ label }, at) => {
    const { x, y, turn } = directions[at]!
    const lines = label.split('\n')
    const width = lines.reduce((most, line) => Math.max(most, getTextWidth(line, style)), 0)
    const height = lines.length * style.fontSize
    const outwards = (Math.abs(x) * width + Math.abs(y) * height) / 2
    const across = (Math.abs(y) * width - Math.abs(x) * height) / 2
    // Its outermost corner touches the edge.
    const edge = (reach * radius) ** 2 - across ** 2
    const distance = Math.sqrt(Math.max(0, edge)) - outwards
    const corners = [-0.5, 0.5].flatMap(h => [-0.5, 0.5].map(v => [h * width, v * height] as const))
    const isInside =
      edge >= 0 &&
      corners.every(([right, down]) => {
        const ahead = distance + right * x + down * y
        return Math.atan2(Math.abs(right * y - down * x), ahead) <= turn / 2
      })
    if (!isInside && !staysInside) return undefined
    const offset = Math.max(0, distance) - middle
    return [x * offset, y * offset]
  })
}

export interface OuterLabel {
  readonly text: string
  readonly line: {
    /** Nobody needs a line to a slice that the label touches. */
    readonly show: boolean
    /** px outwards */
    readonly length: number
    /** px to the side */
    readonly length2: number
  }
}

/** px between a slice and a label that stands right beside it */
export const closeBy = 2
/** Of the room at a side of the pie's middle. */
const longestWholeWord = 0.6
/** px that such a label may begin beside its slice's middle */
const mostAside = 16

/**
 * Labels beside a pie, broken between words where they would leave the chart. They stand so far aside that no corner
 * lies on the pie, with a line to their slice where it isn't next to them. `room` is px from its middle to either side.
 */
export function placeOuterLabels(
  slices: readonly LabelledSlice[],
  style: TextOptions,
  shape: PieShape,
  room: number,
): OuterLabel[] {
  const widthOf = (pieces: readonly string[]) =>
    pieces.reduce((most, piece) => Math.max(most, getTextWidth(piece, style)), 0)
  const directions = findDirections(slices, shape)
  const breakAt = (at: number, length: number, least: number) => {
    const { label } = slices[at]!
    const { x, y } = directions[at]!
    const distance = shape.radius + length
    const aside = Math.abs(x) * distance
    const free = room - aside - 2 * labelGap
    /** How far the line has to run for a label of so many lines. */
    const passPie = (count: number) => {
      // The corner that is nearest to the height of the middle, where the pie is widest.
      const corner = Math.max(0, Math.abs(y) * distance - (count * style.fontSize) / 2)
      const edge = Math.sqrt(Math.max(0, shape.radius ** 2 - corner ** 2))
      return Math.max(least, edge - aside)
    }
    const count = breakLines(label, style, free - least).length
    // A longer line leaves less room, but no word is torn for it.
    const word = widthOf(label.split(/\s/))
    const broken = clamp(free - passPie(count), word, free - least)
    // Beside a pie with a place of its own, words would rather cover the legend than be torn.
    const width = word <= room * longestWholeWord ? Math.max(broken, word) : broken
    const lines = breakLines(label, style, width).map(line => line.trimEnd())
    const most = Math.max(least, free - widthOf(lines))
    return { lines, height: distance * y, length2: Math.min(passPie(lines.length), most) }
  }
  const near = slices.map((_, at) => breakAt(at, closeBy, 0))
  // The library moves labels that would cover each other.
  const isCrowded = (at: number) =>
    near.some((other, place) => {
      const own = near[at]!
      const lines = (own.lines.length + other.lines.length) / 2
      const isBeside = directions[at]!.x < 0 === directions[place]!.x < 0
      return (
        at !== place && isBeside && Math.abs(own.height - other.height) < lines * style.fontSize
      )
    })
  return near.map((own, at) => {
    if (own.length2 <= mostAside && !isCrowded(at)) {
      const line = { show: false, length: closeBy, length2: own.length2 }
      return { text: own.lines.join('\n'), line }
    }
    const { lines, length2 } = breakAt(at, labelLine.length, labelLine.length2)
    return { text: lines.join('\n'), line: { show: true, length: labelLine.length, length2 } }
  })
}

/** The middle of each slice as a direction from that of the pie, and how wide the slice is, in radians. */
function findDirections(
  slices: readonly LabelledSlice[],
  { firstAngle, isBackwards }: PieShape,
): { readonly x: number; readonly y: number; readonly turn: number }[] {
  const whole = sum(slices.map(({ size }) => size)) || 1
  let end = 0
  return slices.map(({ size }) => {
    const turn = (size / whole) * 2 * Math.PI
    end += turn
    const angle = (firstAngle / 180) * Math.PI + (isBackwards ? -1 : 1) * (end - turn / 2)
    return { x: Math.sin(angle), y: -Math.cos(angle), turn }
  })
}
