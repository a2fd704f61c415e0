import type { Matrix } from '#common/matrix.ts'
import type { Size } from '#common/size.ts'
import {
  type FilledForm,
  isRound,
  type LetterForm,
  type RoundForm,
  type Spot,
} from './letter-forms.ts'

/** A line of letters in px, at the size in which they were measured */
export interface LetterLine {
  readonly letters: readonly Letter[]
  readonly width: number
  /** from the baseline to the top of the highest letter */
  readonly ascent: number
  /** from the baseline to the end of the lowest letter */
  readonly descent: number
}

export interface Letter {
  readonly text: string
  /** from the beginning of the line */
  readonly left: number
  readonly width: number
}

export interface LetterSizes {
  /** px from line to line, at the size in which the letters were measured */
  readonly distance: number
  /** how many times as large as measured letters are that keep their size; undefined for those that fill their line */
  readonly scale?: number
  /** the share of the room left by a shorter line that stands before it: a half when undefined */
  readonly before?: number
}

/** A letter, and the matrix, as SVG writes it, that moves its left foot from 0 to its place in the box. */
export interface PlacedLetter {
  readonly letter: Letter
  readonly matrix: Matrix
}

/** Each letter leans, is stretched and turned as a whole. That looks nearly the same as if its strokes were bent. */
export function bendLetters(
  lines: readonly LetterLine[],
  form: LetterForm,
  box: Size,
  sizes: LetterSizes,
): PlacedLetter[] {
  if (!isRound(form)) return fillForm(lines, form, box, sizes)
  return form.isSplit && lines.length > 1
    ? standInRing(lines, form, box, sizes)
    : standAround(lines, form, box, sizes)
}

/** The lines share the height of the form, and the widest one is as long as its edges. */
function fillForm(
  lines: readonly LetterLine[],
  { top, bottom }: FilledForm,
  { width, height }: Size,
  { distance, before = 0.5 }: LetterSizes,
): PlacedLetter[] {
  const widest = Math.max(...lines.map(line => line.width))
  const first = lines[0]!
  const tall = first.ascent + (lines.length - 1) * distance + lines.at(-1)!.descent
  /**
   * px of a point in the form: both numbers are shares, of its edges' length and of the way from the upper to the lower one
   */
  const between = (along: number, down: number): Spot => {
    const [above, below] = [top(along), bottom(along)]
    return [
      (above[0] + (below[0] - above[0]) * down) * width,
      (above[1] + (below[1] - above[1]) * down) * height,
    ]
  }
  return lines.flatMap((line, index) => {
    const start = (widest - line.width) * before
    const baseline = (first.ascent + index * distance) / tall
    // Letters follow their baseline, and are as wide as their middle: what is narrower above is wider below.
    const waist = baseline - line.ascent / tall / 2
    return line.letters.map((letter): PlacedLetter => {
      const [from, to] = [start + letter.left, start + letter.left + letter.width]
      const reach = (down: number) =>
        distanceTo(between(from / widest, down), between(to / widest, down))
      const [x, y] = reach(baseline)
      const wider = Math.hypot(...reach(waist)) / Math.hypot(x, y) || 1
      const [across, along] = [x * wider, y * wider]
      const middle = (from + to) / 2 / widest
      const down = distanceTo(between(middle, 0), between(middle, 1))
      const foot = between(middle, baseline)
      return {
        letter,
        // The letter's x axis runs along the baseline, its y axis from the upper edge to the lower one.
        matrix: [
          across / letter.width,
          along / letter.width,
          down[0] / tall,
          down[1] / tall,
          foot[0] - across / 2,
          foot[1] - along / 2,
        ],
      }
    })
  })
}

const distanceTo = ([fromX, fromY]: Spot, [toX, toY]: Spot): Spot => [toX - fromX, toY - fromY]

/** Degrees in which an ellipse is measured. */
const step = 2

function standAround(
  lines: readonly LetterLine[],
  { start, sweep }: RoundForm,
  { width, height }: Size,
  { distance, scale: wanted = Number.POSITIVE_INFINITY }: LetterSizes,
): PlacedLetter[] {
  const isOutside = sweep > 0
  const letters: PlacedLetter[] = []
  // A line that has to be smaller makes those after it as small.
  let scale = wanted
  // The line nearest to the edge of the box is the first one above the middle, and the last one below.
  for (const [index, line] of (isOutside ? lines : [...lines].reverse()).entries()) {
    const inset = (isOutside ? line.ascent : line.descent) + index * distance
    const radiiAt = (size: number) =>
      [within(width, inset * size), within(height, inset * size)] as const
    // Larger letters stand further inside the ellipse, where the way is shorter: by `closer` px for a scale of 1.
    const way = measureArc(radiiAt(0), start, sweep).at(-1)!.length
    const closer = (2 * Math.PI * inset * Math.abs(sweep)) / 360
    scale = Math.min(scale, way / (line.width + closer))
    const radii = radiiAt(scale)
    const arc = measureArc(radii, start, sweep)
    const before = Math.max(0, (arc.at(-1)!.length - line.width * scale) / 2)
    for (const letter of line.letters) {
      const angle = angleAt(arc, before + (letter.left + letter.width / 2) * scale)
      const turn = isOutside ? 1 : -1
      const along = normalized(
        -radii[0] * Math.sin(angle) * turn,
        radii[1] * Math.cos(angle) * turn,
      )
      const [x, y] = [along[0] * scale, along[1] * scale]
      const half = letter.width / 2
      letters.push({
        letter,
        matrix: [
          x,
          y,
          -y,
          x,
          width / 2 + radii[0] * Math.cos(angle) - x * half,
          height / 2 + radii[1] * Math.sin(angle) - y * half,
        ],
      })
    }
  }
  return letters
}

/** As on a seal: the first line runs around the top, the last one around the bottom, and all others lie between. */
function standInRing(
  lines: readonly LetterLine[],
  { start, sweep }: RoundForm,
  box: Size,
  sizes: LetterSizes,
): PlacedLetter[] {
  const above = standAround(lines.slice(0, 1), { start, sweep }, box, sizes)
  const below = standAround(lines.slice(-1), { start: 360 - start, sweep: -sweep }, box, sizes)
  const [a, b] = above[0]?.matrix ?? [1, 0]
  const scale = Math.hypot(a, b)
  const middle = lines.slice(1, -1)
  const between = middle.flatMap(({ letters, width, ascent }, at) => {
    const left = (box.width - width * scale) / 2
    const down = (at - (middle.length - 1) / 2) * sizes.distance + ascent / 2
    return letters.map((letter): PlacedLetter => {
      const place = [left + letter.left * scale, box.height / 2 + down * scale] as const
      return { letter, matrix: [scale, 0, 0, scale, ...place] }
    })
  })
  return [...above, ...between, ...below]
}

/**
 * The radius of an ellipse that stays `inset` px away from a side. In a low box, it would be negative without its
 * limit.
 */
const within = (side: number, inset: number) => Math.max(side / 2 - inset, leastRadius * side)
const leastRadius = 0.1

const normalized = (x: number, y: number): Spot => {
  const length = Math.hypot(x, y) || 1
  return [x / length, y / length]
}

interface ArcPoint {
  /** radians */
  readonly angle: number
  /** px along the arc, from its start */
  readonly length: number
}

function measureArc(
  [across, down]: readonly [number, number],
  start: number,
  sweep: number,
): readonly ArcPoint[] {
  const count = Math.ceil(Math.abs(sweep) / step)
  const points: ArcPoint[] = []
  let length = 0
  let last: Spot | undefined
  for (let at = 0; at <= count; at++) {
    const angle = ((start + (sweep * at) / count) * Math.PI) / 180
    const point: Spot = [across * Math.cos(angle), down * Math.sin(angle)]
    if (last) length += Math.hypot(point[0] - last[0], point[1] - last[1])
    points.push({ angle, length })
    last = point
  }
  return points
}

function angleAt(arc: readonly ArcPoint[], length: number): number {
  const next = arc.findIndex(point => point.length >= length)
  if (next === 0) return arc[0]!.angle
  if (next < 0) return arc.at(-1)!.angle
  const [from, to] = [arc[next - 1]!, arc[next]!]
  const share = (length - from.length) / (to.length - from.length || 1)
  return from.angle + (to.angle - from.angle) * share
}
