import type { Point } from '#common/point.ts'

/** of a quarter turn: one that comes out a little longer is one curve all the same */
const roundingError = 1e-6

/**
 * Cubic curves, each with its two handles and its end, for an arc of an ellipse that begins at the angle `from` and goes on by
 * `sweep`, both in radians. Each curve is a quarter turn at most, which looks perfectly round.
 */
export function arcCurves(
  center: Point,
  radius: Point,
  from: number,
  sweep: number,
): [Point, Point, Point][] {
  const count = Math.ceil(Math.abs(sweep) / (Math.PI / 2) - roundingError)
  const step = sweep / count
  /** in radii; with handles of this length, the middle of a curve lies on the arc, too */
  const handle = (4 / 3) * Math.tan(step / 4)
  const place = (angle: number, ahead = 0): Point => ({
    x: center.x + radius.x * (Math.cos(angle) - ahead * Math.sin(angle)),
    y: center.y + radius.y * (Math.sin(angle) + ahead * Math.cos(angle)),
  })
  return Array.from({ length: count }, (_, at) => {
    const [start, end] = [from + at * step, from + (at + 1) * step]
    return [place(start, handle), place(end, -handle), place(end)]
  })
}
