import type { Box } from './box.ts'
import { lengthOf } from './lengths.ts'
import { numberForm, numbersIn } from './numbers-in.ts'
import type { SvgElement } from './svg-element.ts'

/** What is known of a shape without drawing it, in its own units. */
export interface Outline {
  /** Around all of it, or a little more. Sides that depend on sizes in per cent are NaN, which counts as the whole drawing. */
  readonly box: Box
  /** of its line; NaN where that depends on sizes in per cent */
  readonly length: number
  readonly pointCount: number
}

/** Undefined for elements that are no shapes. */
export function outlineOf({ name, attributes }: SvgElement): Outline | undefined {
  const number = (key: string) => {
    const text = attributes.get(key)
    return text === undefined ? 0 : lengthOf(text)
  }
  const [x, y, width, height] = ['x', 'y', 'width', 'height'].map(number) as Four
  const pen = new Pen()
  switch (name) {
    case 'path':
      drawPath(attributes.get('d') ?? '', pen)
      break
    case 'polyline':
    case 'polygon': {
      // What is no number ends the shape in browsers. The points behind it count here all the same.
      const values = numbersIn(attributes.get('points') ?? '').filter(Number.isFinite)
      for (let at = 0; at + 1 < values.length; at += 2) pen.to(values[at]!, values[at + 1]!)
      break
    }
    case 'line':
      pen.to(number('x1'), number('y1'))
      pen.to(number('x2'), number('y2'))
      break
    case 'circle':
    case 'ellipse': {
      const [cx, cy, r] = [number('cx'), number('cy'), number('r')]
      const [rx, ry] = name === 'circle' ? [r, r] : [number('rx'), number('ry')]
      pen.around(cx - rx, cy - ry, 2 * rx, 2 * ry)
      break
    }
    case 'image':
    case 'rect':
      pen.around(x, y, width, height)
      break
    default:
      return undefined
  }
  return pen.outline()
}

type Four = [number, number, number, number]

/** Follows an outline, and measures it. */
class Pen {
  #left = Number.POSITIVE_INFINITY
  #top = Number.POSITIVE_INFINITY
  #right = Number.NEGATIVE_INFINITY
  #bottom = Number.NEGATIVE_INFINITY
  #length = 0
  #pointCount = 0
  x = 0
  y = 0
  /** The last control point of a curve that ends here; elsewhere the pen's own place */
  controlX = 0
  controlY = 0

  move(x: number, y: number): void {
    this.x = x
    this.y = y
    this.controlX = x
    this.controlY = y
    this.reach(x, y)
  }

  to(x: number, y: number): void {
    if (this.#pointCount > 0) this.#length += Math.hypot(x - this.x, y - this.y)
    this.move(x, y)
  }

  /** Makes the box hold this point, without a line to it. */
  reach(x: number, y: number): void {
    this.#pointCount += 1
    this.#left = Math.min(this.#left, x)
    this.#right = Math.max(this.#right, x)
    this.#top = Math.min(this.#top, y)
    this.#bottom = Math.max(this.#bottom, y)
  }

  around(x: number, y: number, width: number, height: number): void {
    this.to(x, y)
    this.to(x + width, y)
    this.to(x + width, y + height)
    this.to(x, y + height)
    this.to(x, y)
  }

  outline(): Outline | undefined {
    if (this.#pointCount === 0) return undefined
    return {
      box: { left: this.#left, top: this.#top, right: this.#right, bottom: this.#bottom },
      length: this.#length,
      pointCount: this.#pointCount,
    }
  }
}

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

/** Goes along the points that hold a curve, which reaches no further. */
function drawPath(text: string, pen: Pen): void {
  // The last outline may have ended early.
  token.lastIndex = 0
  const flag = /[\s,]*([01])/y
  const values = new Float64Array(7)
  let [command, count, startX, startY] = ['m', 0, 0, 0]
  for (let found = token.exec(text); found; found = token.exec(text)) {
    if (found[1]) {
      command = found[1]
      count = 0
      if (command === 'z' || command === 'Z') pen.to(startX, startY)
      continue
    }
    values[count++] = Number(found[0])
    const kind = command.toLowerCase()
    // The two flags of an arc may stand together, and against the next number.
    while (kind === 'a' && (count === 3 || count === 4)) {
      flag.lastIndex = token.lastIndex
      const one = flag.exec(text)
      if (!one) return
      values[count++] = Number(one[1])
      token.lastIndex = flag.lastIndex
    }
    if (count < (argumentCounts[kind] ?? 1)) continue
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

function drawCommand(pen: Pen, kind: string, values: Float64Array, isRelative: boolean): void {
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
function drawCurve(pen: Pen, kind: string, values: Float64Array, x: number, y: number): void {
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
 * Counts with a box around both ends that holds any arc of a circle: the shorter way round reaches no further from them than
 * they are apart. The shorter arc of a narrow ellipse may reach beyond the box. The first values are the radii, and the
 * fourth says whether it is the longer way round.
 */
function drawArc(pen: Pen, values: Float64Array, x: number, y: number): void {
  const distance = Math.hypot(x - pen.x, y - pen.y)
  const radius = Math.max(Math.abs(values[0]!), Math.abs(values[1]!), distance / 2)
  const reach = values[3] ? 2 * radius : Math.min(2 * radius, distance)
  for (const [endX, endY] of [
    [pen.x, pen.y],
    [x, y],
  ] as const) {
    pen.reach(endX - reach, endY - reach)
    pen.reach(endX + reach, endY + reach)
  }
  pen.to(x + reach, y)
  pen.to(x, y)
}
