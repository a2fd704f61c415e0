import type { Point } from '#common/point.ts'
import type { PathDefinition } from '#office/drawing/geometry/stored-outline.ts'
import { round } from '../../round.ts'
import type { LineEnd } from '../figure.ts'
import { wholeTurn } from '../units.ts'
import { close, filledPath, lineTo, move } from './line-paths.ts'

/** px by which a line reaches into its head, so that no gap shows between them */
const overlap = 1
/** of the length of a head with a notch: where that begins */
const notch = 0.6

export interface HeadShape {
  readonly paths: readonly PathDefinition[]
  /** px by which the line ends before its tip, as the head covers the rest */
  readonly covered: number
}

interface HeadPlace {
  readonly tip: Point
  /** px along the line */
  readonly length: number
  /** px to either side of it */
  readonly half: number
  /** px */
  readonly lineWidth: number
  /** The point so many px from the tip along the line, and beside it. */
  readonly at: (forth: number, aside: number) => Point
}

/** By the kind of line end */
export const heads: Readonly<Record<LineEnd, (place: HeadPlace) => HeadShape>> = {
  none: () => ({ paths: [], covered: 0 }),
  triangle: ({ tip, length, half, at }) => ({
    paths: closed(tip, at(length, half), at(length, -half)),
    covered: length - overlap,
  }),
  stealth: ({ tip, length, half, at }) => {
    const covered = length * notch
    return { paths: closed(tip, at(length, half), at(covered, 0), at(length, -half)), covered }
  },
  // An area in the shape of both strokes: real strokes would be dashed like the line.
  arrow: ({ length, half, lineWidth, at }) => {
    const arm = Math.hypot(length, half)
    // From the middle of a stroke to its edge, at right angles to the stroke.
    const [forth, aside] = [half, length].map(side => (side / arm) * (lineWidth / 2))
    // Where both strokes meet, their outer edges run on to a point before the tip, and the inner ones to one behind it.
    const point = ((lineWidth / 2) * arm) / half
    const paths = closed(
      at(-point, 0),
      at(length - forth!, half + aside!),
      at(length + forth!, half - aside!),
      at(point, 0),
      at(length + forth!, aside! - half),
      at(length - forth!, -half - aside!),
    )
    return { paths, covered: 0 }
  },
  bar: ({ length, half, at }) => ({
    paths: closed(at(0, half), at(length, half), at(length, -half), at(0, -half)),
    covered: 0,
  }),
  diamond: ({ length, half, at }) => ({
    paths: closed(at(-length / 2, 0), at(0, half), at(length / 2, 0), at(0, -half)),
    covered: 0,
  }),
  oval: ({ tip, half }) => {
    const arcAttrs = { wR: round(half), hR: round(half), stAng: 0, swAng: wholeTurn }
    const start = move({ x: tip.x + half, y: tip.y })
    return {
      paths: [filledPath([start, { action: 'arcTo', arcAttrs }, close])],
      covered: 0,
    }
  },
}

const closed = (first: Point, ...others: readonly Point[]): PathDefinition[] => [
  filledPath([move(first), ...others.map(lineTo), close]),
]
