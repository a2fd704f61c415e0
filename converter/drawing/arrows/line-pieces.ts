import type { Point } from '#common/point.ts'
import type { PathCommand } from '#office/drawing/geometry/path-commands.ts'

/** A part of a line from its first point to its last: two points where it is straight, four of a curve. */
export type Piece = readonly [Point, Point, ...Point[]]

/** The end of a curve is looked for in so many steps along it, and then between the last two of them. */
const steps = 16
/** How often the distance between these two is halved: then the place is right to a fraction of a px. */
const halvings = 12

/** The pieces of a path that begins with a move and has only lines and cubic curves from there. */
export function piecesOf(commands: readonly PathCommand[]): Piece[] {
  let from: Point = { x: 0, y: 0 }
  return commands.flatMap((command): Piece[] => {
    if (command.action === 'Z') return []
    const start = from
    from = { x: command.x, y: command.y }
    if (command.action === 'L') return [[start, from]]
    if (command.action !== 'C') return []
    const { x1, y1, x2, y2 } = command
    return [[start, { x: x1, y: y1 }, { x: x2, y: y2 }, from]]
  })
}

export function reversed(pieces: readonly Piece[]): Piece[] {
  return pieces.map(piece => piece.toReversed() as [Point, Point, ...Point[]]).reverse()
}

/** A line that ends in a curve, cut off where it comes closer than `length` to its old end (as the crow flies). */
export function withoutEnd(pieces: readonly Piece[], length: number): Piece[] {
  const tip = pieces.at(-1)!.at(-1)!
  const isFar = ({ x, y }: Point) => Math.hypot(x - tip.x, y - tip.y) >= length
  const last = Math.max(
    0,
    pieces.findLastIndex(([start]) => isFar(start)),
  )
  const piece = pieces[last]!
  let [far, near] = [1, 1]
  while (far > 0 && !isFar(beginning(piece, far).at(-1)!)) {
    near = far
    far -= 1 / steps
  }
  for (let count = 0; count < halvings; count++) {
    const middle = (far + near) / 2
    if (isFar(beginning(piece, middle).at(-1)!)) far = middle
    else near = middle
  }
  return [...pieces.slice(0, last), beginning(piece, far)]
}

/** The first `share` of a piece, as a curve of its own (De Casteljau's way of splitting one). */
function beginning(piece: Piece, share: number): Piece {
  const part: Point[] = [piece[0]]
  for (let rest: readonly Point[] = piece; rest.length > 1; part.push(rest[0]!)) {
    rest = rest.slice(1).map(({ x, y }, at) => {
      const before = rest[at]!
      return { x: before.x + (x - before.x) * share, y: before.y + (y - before.y) * share }
    })
  }
  return part as [Point, Point, ...Point[]]
}
