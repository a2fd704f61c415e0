import type { Point } from '#common/point.ts'
import type { PathCommand } from '#office/drawing/geometry/path-commands.ts'
import { arcCurves } from '../geometry/arc-curves.ts'

type Arc = Extract<PathCommand, { action: 'A' }>

/** The same path with all that is curved in cubic pieces. */
export function withCubicCurves(commands: readonly PathCommand[]): PathCommand[] {
  let from: Point = { x: 0, y: 0 }
  return commands.flatMap((command): PathCommand[] => {
    if (command.action === 'Z') return [command]
    const start = from
    from = { x: command.x, y: command.y }
    if (command.action === 'A') return arcPieces(start, command)
    if (command.action !== 'Q') return [command]
    const { x1, y1, x, y } = command
    const towards = (end: number, handle: number) => end + ((handle - end) * 2) / 3
    return [
      {
        action: 'C',
        x1: towards(start.x, x1),
        y1: towards(start.y, y1),
        x2: towards(x, x1),
        y2: towards(y, y1),
        x,
        y,
      },
    ]
  })
}

function arcPieces(start: Point, { rx, ry, b: isLarge, c: isClockwise, x, y }: Arc): PathCommand[] {
  if (!rx || !ry) return [{ action: 'L', x, y }]
  // On the circle of radius 1 that the ellipse is when both axes are scaled.
  const [ax, ay, bx, by] = [start.x / rx, start.y / ry, x / rx, y / ry]
  const half = Math.hypot(bx - ax, by - ay) / 2
  if (half === 0) return []
  // How far the centre lies beside the middle between both ends, in terms of their distance.
  const away = Math.sqrt(Math.max(0, 1 - half * half)) / (2 * half)
  const side = isLarge === isClockwise ? -away : away
  const center = { x: (ax + bx) / 2 - side * (by - ay), y: (ay + by) / 2 + side * (bx - ax) }
  const first = Math.atan2(ay - center.y, ax - center.x)
  const last = Math.atan2(by - center.y, bx - center.x)
  const whole = 2 * Math.PI
  const turn = isClockwise ? (last - first + whole) % whole : -((first - last + whole) % whole)
  const middle = { x: rx * center.x, y: ry * center.y }
  return arcCurves(middle, { x: rx, y: ry }, first, turn).map(([one, two, end]) => {
    return { action: 'C', x1: one.x, y1: one.y, x2: two.x, y2: two.y, ...end }
  })
}
