import { numberForm } from './numbers-in.ts'
import type { Pen } from './outline-pen.ts'

const argumentCounts: Readonly<Record<string, number>> = {
  m: 2,
  l: 2,
  h: 1,
  v: 1,
  c: 6,
  s: 4,
  q: 4,
  t: 2,
  a: 7,
  z: 0,
}

/** A command's letter, or a number */
const token = new RegExp(`([a-df-z])|${numberForm.source}`, 'gi')

/**
 * Goes along the points that hold a curve, which reaches no further. Ends where browsers do: at a command that there isn't, and at a
 * number too large for them, which are 32-bit floats.
 */
export function drawPath(text: string, pen: Pen): void {
  // The last outline may have ended early.
  token.lastIndex = 0
  const flag = /[\s,]*([01])/y
  const values = new Float32Array(7)
  let [command, count, startX, startY] = ['m', 0, 0, 0]
  for (let found = token.exec(text); found; found = token.exec(text)) {
    if (found[1]) {
      command = found[1]
      if (argumentCounts[command.toLowerCase()] === undefined) return
      count = 0
      if (command === 'z' || command === 'Z') pen.to(startX, startY)
      continue
    }
    values[count] = Number(found[0])
    if (!Number.isFinite(values[count])) return
    count += 1
    const kind = command.toLowerCase()
    // The two flags of an arc may stand together, and against the next number.
    while (kind === 'a' && (count === 3 || count === 4)) {
      flag.lastIndex = token.lastIndex
      const one = flag.exec(text)
      if (!one) return
      values[count++] = Number(one[1])
      token.lastIndex = flag.lastIndex
    }
    if (count < argumentCounts[kind]!) continue
    count = 0
    const isRelative = command === kind
    drawCommand(pen, kind, values, isRelative)
    if (kind === 'm') {
      ;[startX, startY] = [pen.x, pen.y]
      // Further pairs are lines.
      command = isRelative ? 'l' : 'L'
    }
  }
}

function drawCommand(pen: Pen, kind: string, values: Float32Array, isRelative: boolean): void {
  const [x, y] = isRelative ? [pen.x, pen.y] : [0, 0]
  switch (kind) {
    case 'h':
      pen.to(x + values[0]!, pen.y)
      break
    case 'v':
      pen.to(pen.x, y + values[0]!)
      break
    case 'a':
      drawArc(pen, values, x + values[5]!, y + values[6]!)
      break
    case 'm':
      pen.move(x + values[0]!, y + values[1]!)
      break
    case 'l':
      pen.to(x + values[0]!, y + values[1]!)
      break
    case 'z':
      // It takes no numbers: one behind it is a mistake in the file.
      break
    default:
      drawCurve(pen, kind, values, x, y)
  }
}

/** Its numbers count from `x` and `y`. */
function drawCurve(pen: Pen, kind: string, values: Float32Array, x: number, y: number): void {
  // These begin in the direction in which the curve before them ended.
  if (kind === 's' || kind === 't') pen.to(2 * pen.x - pen.controlX, 2 * pen.y - pen.controlY)
  const end = argumentCounts[kind]! - 2
  for (let at = 0; at < end; at += 2) pen.to(x + values[at]!, y + values[at + 1]!)
  const { x: controlX, y: controlY } = pen
  pen.to(x + values[end]!, y + values[end + 1]!)
  pen.controlX = controlX
  pen.controlY = controlY
}

/**
 * Counts with a box around both ends that holds the arc. It is part of a circle that was stretched and turned. The shorter way
 * round a circle reaches no further from both ends than they are apart, and nothing reaches further than twice its radius.
 */
function drawArc(pen: Pen, values: Float32Array, x: number, y: number): void {
  const [radiusX, radiusY] = [Math.abs(values[0]!), Math.abs(values[1]!)]
  const angle = (values[2]! * Math.PI) / 180
  const isLongerWay = values[3] === 1
  if (radiusX === 0 || radiusY === 0) {
    pen.to(x, y)
    return
  }
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const [across, down] = [x - pen.x, y - pen.y]
  // Both in radii of the circle. Where the ends are too far apart for it, it grows until it holds them.
  const distance = Math.hypot(
    (cos * across + sin * down) / radiusX,
    (cos * down - sin * across) / radiusY,
  )
  const reach = isLongerWay ? Math.max(2, distance) : distance
  const reachX = reach * Math.hypot(radiusX * cos, radiusY * sin)
  const reachY = reach * Math.hypot(radiusX * sin, radiusY * cos)
  for (const [endX, endY] of [
    [pen.x, pen.y],
    [x, y],
  ] as const) {
    pen.reach(endX - reachX, endY - reachY)
    pen.reach(endX + reachX, endY + reachY)
  }
  // A way there that is about as long as the arc.
  if (reachX >= reachY) pen.to(x + reachX, y)
  else pen.to(x, y + reachY)
  pen.to(x, y)
}
