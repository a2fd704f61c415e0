import type { Point } from '#common/point.ts'
import type { CommandDefinition, PathDefinition } from '#office/drawing/geometry/stored-outline.ts'
import { longestOutline } from '../drawing-limits.ts'
import { angleFromDegrees } from '../units.ts'
import { type Arc, arcBetween, onEllipse, quarter } from './ellipse.ts'
import { fixedUnit } from './read-vml-values.ts'

interface Command {
  /** how many numbers it takes, each time that it is repeated */
  readonly operands: number
  run(path: PathWriter, numbers: readonly number[]): void
}

/**
 * Reads the outline of an old shape, such as "m,l,21600r21600,xe". `resolve` gives the value of a
 * reference ("@3", "#0"), `w` and `h` are the size of the space that the coordinates fill. Commands that aren't known
 * are left out with their numbers.
 */
export function readVmlPaths(
  text: string,
  w: number,
  h: number,
  resolve: (reference: string) => number,
): PathDefinition[] {
  const tokens = text.slice(0, longestOutline).match(/[a-z]+|,|[@#]\d+|-?\d+(?:\.\d+)?/gi) ?? []
  const path = new PathWriter(w, h)
  for (const { name, numbers } of splitCommands(tokens, resolve)) {
    const { operands } = commands.get(name)!
    let current = name
    let at = 0
    do {
      const taken = numbers.slice(at, at + operands)
      while (taken.length < operands) taken.push(0)
      commands.get(current)!.run(path, taken)
      current = repeatedAs.get(current) ?? current
      at += operands
    } while (at < numbers.length && operands > 0)
  }
  path.finish()
  return path.finished
}

/** Draws with absolute coordinates and remembers where the last command ended. */
class PathWriter {
  readonly finished: PathDefinition[] = []
  current: Point = { x: 0, y: 0 }
  #isStroked = true
  #isFilled = true
  #commands: CommandDefinition[] = []

  constructor(
    readonly w: number,
    readonly h: number,
  ) {}

  moveTo(point: Point): void {
    this.#commands.push({ action: 'moveTo', point })
    this.current = point
  }

  lineTo(point: Point): void {
    this.#commands.push({ action: this.#commands.length ? 'lnTo' : 'moveTo', point })
    this.current = point
  }

  curveTo(points: readonly [Point, Point, Point]): void {
    this.#commands.push({ action: 'cubicBezTo', points })
    this.current = points[2]
  }

  arc(arc: Arc, joins: boolean): void {
    const { radii, start, sweep } = arc
    const begin = onEllipse(arc, start)
    if (joins) this.lineTo(begin)
    else this.moveTo(begin)
    const arcAttrs = { wR: radii.x, hR: radii.y, stAng: start, swAng: sweep }
    this.#commands.push({ action: 'arcTo', arcAttrs })
    this.current = onEllipse(arc, start + sweep)
  }

  close(): void {
    this.#commands.push({ action: 'close' })
  }

  /** Only for the path that is being drawn. */
  omitFill(): void {
    this.#isFilled = false
  }

  omitStroke(): void {
    this.#isStroked = false
  }

  /** Ends the path. What is drawn from here on belongs to another one. */
  finish(): void {
    if (this.#commands.length) {
      const { w, h } = this
      const fill = this.#isFilled ? 'norm' : 'none'
      this.finished.push({ w, h, stroke: this.#isStroked, fill, paths: this.#commands })
    }
    this.#commands = []
    this.#isStroked = this.#isFilled = true
  }
}

const origin: Point = { x: 0, y: 0 }

const pointAt = (numbers: readonly number[], at: number, from: Point = origin): Point => ({
  x: from.x + numbers[at]!,
  y: from.y + numbers[at + 1]!,
})

const curve = (numbers: readonly number[], from?: Point): [Point, Point, Point] => [
  pointAt(numbers, 0, from),
  pointAt(numbers, 2, from),
  pointAt(numbers, 4, from),
]

interface ArcKind {
  /** A line leads to the arc from where the last command ended. */
  readonly joins: boolean
}

/** An arc by its centre, radii and, in degrees (`fixedUnit`) counter-clockwise, start and sweep. */
const byAngles = ({ joins }: ArcKind): Command => ({
  operands: 6,
  run(path, [x = 0, y = 0, wR = 0, hR = 0, start = 0, sweep = 0]) {
    const angle = (value: number) => angleFromDegrees(-value / fixedUnit)
    const arc = { center: { x, y }, radii: { x: wR, y: hR } }
    path.arc({ ...arc, start: angle(start), sweep: angle(sweep) }, joins)
  },
})

/** An arc by the box of its ellipse and two points towards which it starts and ends. */
const byPoints = ({ joins, isClockwise }: ArcKind & { isClockwise: boolean }): Command => ({
  operands: 8,
  run: (path, numbers) => path.arc(arcBetween(numbers, isClockwise), joins),
})

const quarterFrom = (axis: 'x' | 'y'): Command => ({
  operands: 2,
  run: (path, numbers) => path.curveTo(quarter(path.current, pointAt(numbers, 0), axis)),
})

const commands: ReadonlyMap<string, Command> = new Map<string, Command>([
  ['m', { operands: 2, run: (path, numbers) => path.moveTo(pointAt(numbers, 0)) }],
  ['t', { operands: 2, run: (path, numbers) => path.moveTo(pointAt(numbers, 0, path.current)) }],
  ['l', { operands: 2, run: (path, numbers) => path.lineTo(pointAt(numbers, 0)) }],
  ['r', { operands: 2, run: (path, numbers) => path.lineTo(pointAt(numbers, 0, path.current)) }],
  ['c', { operands: 6, run: (path, numbers) => path.curveTo(curve(numbers)) }],
  ['v', { operands: 6, run: (path, numbers) => path.curveTo(curve(numbers, path.current)) }],
  ['qx', quarterFrom('x')],
  ['qy', quarterFrom('y')],
  // Rounded corners, of which only the points are drawn: hardly any file has them.
  ['qb', { operands: 2, run: (path, numbers) => path.lineTo(pointAt(numbers, 0)) }],
  ['ae', byAngles({ joins: true })],
  ['al', byAngles({ joins: false })],
  ['at', byPoints({ joins: true, isClockwise: false })],
  ['ar', byPoints({ joins: false, isClockwise: false })],
  ['wa', byPoints({ joins: true, isClockwise: true })],
  ['wr', byPoints({ joins: false, isClockwise: true })],
  ['x', { operands: 0, run: path => path.close() }],
  ['e', { operands: 0, run: path => path.finish() }],
  ['nf', { operands: 0, run: path => path.omitFill() }],
  ['ns', { operands: 0, run: path => path.omitStroke() }],
])

/** What a command's further numbers mean where it isn't the command itself. Both take as many at a time. */
const repeatedAs: ReadonlyMap<string, string> = new Map([
  ['m', 'l'],
  ['t', 'r'],
  ['qx', 'qy'],
  ['qy', 'qx'],
  // Further arcs go on from where the first one ends.
  ['al', 'ae'],
  ['ar', 'at'],
  ['wr', 'wa'],
])

/** A number may be left out before and after a comma: it is 0. */
function splitCommands(tokens: readonly string[], resolve: (reference: string) => number) {
  const found: { name: string; numbers: number[] }[] = []
  let numbers: number[] = []
  let isAwaited = true
  for (const token of tokens) {
    if (token === ',') {
      if (isAwaited) numbers.push(0)
      isAwaited = true
    } else if (/^[a-z]/i.test(token)) {
      if (isAwaited && numbers.length) numbers.push(0)
      // What follows a command that isn't known belongs to none.
      numbers = []
      for (const name of splitNames(token.toLowerCase())) {
        numbers = []
        found.push({ name, numbers })
      }
      isAwaited = true
    } else {
      numbers.push(/^[@#]/.test(token) ? resolve(token) : Number(token))
      isAwaited = false
    }
  }
  return found
}

/** "xnfe" is three commands. */
function splitNames(text: string): string[] {
  const names: string[] = []
  for (let at = 0; at < text.length; ) {
    const two = text.slice(at, at + 2)
    const name = commands.has(two) ? two : text[at]!
    if (commands.has(name)) names.push(name)
    at += name.length
  }
  return names
}
