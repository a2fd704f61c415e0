import type { Size } from '#common/size.ts'
import type { RoundForm, Spot } from './letter-forms.ts'
import type { LetterLine, LetterSizes, PlacedLetter } from './letter-line.ts'

/** Letters that keep their form, on lines along an ellipse. */
export function standAround(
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
export function standInRing(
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

/** Degrees in which an ellipse is measured. */
const step = 2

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
