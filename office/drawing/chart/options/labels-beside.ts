import { clamp } from 'es-toolkit'
import { breakLines, getWidest, getWidestWord } from './measure-lines.ts'
import {
  type Direction,
  findDirections,
  type LabelledSlice,
  type PieShape,
} from './slice-label-places.ts'
import type { TextOptions } from './text-options.ts'

/** px from a slice to a label beside the pie: outwards, then to the side */
export const labelLine = { length: 8, length2: 6 } as const
/** px between that line and its label, and again beside the label */
export const labelGap = 5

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
/** Of the room between the pie's middle and the side of the chart: a word up to this width is never torn. */
const longestWholeWord = 0.6
/** px that a label may stand aside from the middle of its slice without a line that leads there */
const mostAside = 16

/**
 * Labels beside a pie, broken between words where they would leave the chart. They stand so far aside that no corner
 * lies on the pie, with a line to their slice where it isn't next to them. `room` is px from its middle to either side.
 */
export function placeLabelsBeside(
  slices: readonly LabelledSlice[],
  style: TextOptions,
  shape: PieShape,
  room: number,
): OuterLabel[] {
  const directions = findDirections(slices, shape)
  const breakAt = (at: number, line: LineLengths) =>
    breakBeside(slices[at]!.label, directions[at]!, line, { style, radius: shape.radius, room })
  const near = slices.map((_, at) => breakAt(at, { length: closeBy, length2: 0 }))
  return near.map((own, at) => {
    // The library moves labels that would cover each other.
    const isCrowded = near.some(other => other !== own && covers(own, other, style.fontSize))
    const isNext = own.length2 <= mostAside && !isCrowded
    const { lines, length2 } = isNext ? own : breakAt(at, labelLine)
    const length = isNext ? closeBy : labelLine.length
    return { text: lines.join('\n'), line: { show: !isNext, length, length2 } }
  })
}

/** px that the line from a slice to its label runs outwards, then to the side */
interface LineLengths {
  readonly length: number
  readonly length2: number
}

interface BrokenLabel {
  readonly lines: readonly string[]
  readonly isLeft: boolean
  /** px from the middle of the pie down to that of the label */
  readonly y: number
  /** px that its line runs to the side */
  readonly length2: number
}

/** `least` is how long the line to the label is at least. */
function breakBeside(
  label: string,
  { x, y }: Direction,
  least: LineLengths,
  { style, radius, room }: { style: TextOptions; radius: number; room: number },
): BrokenLabel {
  const distance = radius + least.length
  const aside = Math.abs(x) * distance
  const free = room - aside - 2 * labelGap
  /** px to the side that take a label of so many lines past the pie */
  const passPie = (count: number) => {
    // The corner that is nearest to the height of the middle, where the pie is widest.
    const corner = Math.max(0, Math.abs(y) * distance - (count * style.fontSize) / 2)
    const edge = Math.sqrt(Math.max(0, radius ** 2 - corner ** 2))
    return Math.max(least.length2, edge - aside)
  }
  const count = breakLines(label, style, free - least.length2).length
  // A longer line leaves less room, but no word is torn for it.
  const word = getWidestWord([label], style)
  const broken = clamp(free - passPie(count), word, free - least.length2)
  // Beside a pie with a place of its own, words would rather cover the legend than be torn.
  const width = word <= room * longestWholeWord ? Math.max(broken, word) : broken
  const lines = breakLines(label, style, width).map(line => line.trimEnd())
  const most = Math.max(least.length2, free - getWidest(lines, style))
  return {
    lines,
    isLeft: x < 0,
    y: distance * y,
    length2: Math.min(passPie(lines.length), most),
  }
}

function covers(one: BrokenLabel, other: BrokenLabel, lineHeight: number): boolean {
  const distance = ((one.lines.length + other.lines.length) / 2) * lineHeight
  return one.isLeft === other.isLeft && Math.abs(one.y - other.y) < distance
}
