type Point = readonly [x: number, y: number]

interface LineEnd {
  /** Where the line ends at 0 and comes from the left, with 1 as the end's length. */
  readonly points: readonly Point[]
  readonly isClosed?: boolean
}

const arrow: readonly Point[] = [
  [-1, 0.5],
  [0, 0],
  [-1, -0.5],
]
const onCircle = (deg: number): Point => {
  const angle = (deg * Math.PI) / 180
  return [Math.cos(angle) / 2, Math.sin(angle) / 2]
}
const circle = Array.from({ length: 24 }, (_, index) => onCircle(index * 15))
const reversed = arrow.map(([x, y]): Point => [-x, y])

const lineEnds = new Map<string, LineEnd>([
  ['OpenArrow', { points: arrow }],
  ['ClosedArrow', { points: arrow, isClosed: true }],
  ['ROpenArrow', { points: reversed }],
  ['RClosedArrow', { points: reversed, isClosed: true }],
  ['Circle', { points: circle, isClosed: true }],
  ['Square', { points: [45, 135, 225, 315].map(onCircle), isClosed: true }],
  ['Diamond', { points: [0, 90, 180, 270].map(onCircle), isClosed: true }],
  ['Butt', { points: [90, 270].map(onCircle) }],
  ['Slash', { points: [60, 240].map(onCircle) }],
])

/** in terms of the line's width */
const endLength = 9

/**
 * What stands at the ends of a line through the points, whose coordinates follow each other. In operators of a PDF
 * drawing: "m" goes to a point and "l" draws up to one, "S" ends an open outline, "s" a closed one, and "b" fills it, too.
 */
export function drawLineEnds(
  points: ArrayLike<number>,
  kinds: readonly string[] | undefined,
  width: number,
  isFilled: boolean,
): string {
  const pointAt = (index: number): Point => [points[2 * index]!, points[2 * index + 1]!]
  const last = points.length / 2 - 1
  if (last < 1) return ''
  const draw = (kind: string | undefined, [x, y]: Point, [fromX, fromY]: Point) => {
    const end = lineEnds.get(kind ?? '')
    const distance = Math.hypot(x - fromX, y - fromY)
    if (!end || distance === 0) return ''
    const length = Math.min(endLength * width, distance / 2)
    const [across, up] = [((x - fromX) / distance) * length, ((y - fromY) / distance) * length]
    const path = end.points.map(
      ([a, b], index) =>
        `${(x + a * across - b * up).toFixed(3)} ${(y + a * up + b * across).toFixed(3)} ${index ? 'l' : 'm'}`,
    )
    const closing = isFilled ? 'b' : 's'
    return `${path.join(' ')} ${end.isClosed ? closing : 'S'}`
  }
  const start = draw(kinds?.[0], pointAt(0), pointAt(1))
  const end = draw(kinds?.[1], pointAt(last), pointAt(last - 1))
  return `${start} ${end}`
}
