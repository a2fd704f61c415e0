import type { Point } from '#common/point.ts'
import { longestOutline } from '../../../drawing/drawing-limits.ts'
import type { Curve, Segment, Straight } from './segments.ts'

const token = /[MmLlHhVvCcSsQqTtAaZz]|-?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?/g
/** Nothing has to stand between an arc's flags, nor behind them: "a5 5 0 0110 10" */
const flagToken = /[MmLlHhVvCcSsQqTtAaZz]|[01]/g
/** where the two flags of an arc are among its operands */
const flagPlaces: ReadonlySet<number> = new Set([3, 4])

const operandCounts: ReadonlyMap<string, number> = new Map([
  ['M', 2],
  ['L', 2],
  ['H', 1],
  ['V', 1],
  ['C', 6],
  ['S', 4],
  ['Q', 4],
  ['T', 2],
  ['A', 7],
  ['Z', 0],
])

/** Reads an outline as vector pictures have it: "m10 10h5v-3z". */
export function readSvgPath(text: string): Segment[] {
  const reader = new SvgPathReader()
  let name = ''
  let numbers: number[] = []
  const outline = text.slice(0, longestOutline)
  for (let at = 0; ; ) {
    const isFlag = name.toUpperCase() === 'A' && flagPlaces.has(numbers.length)
    const next = isFlag ? flagToken : token
    next.lastIndex = at
    const [found] = next.exec(outline) ?? []
    if (found === undefined) return reader.segments
    at = next.lastIndex
    if (/^[A-Za-z]/.test(found)) {
      name = found
      numbers = []
      if (name.toUpperCase() === 'Z') reader.run(name, numbers)
      continue
    }
    numbers.push(Number(found))
    if (numbers.length !== operandCounts.get(name.toUpperCase())) continue
    reader.run(name, numbers)
    numbers = []
    // What follows the start of a part without a command of its own is a line.
    if (name === 'M') name = 'L'
    if (name === 'm') name = 'l'
  }
}

class SvgPathReader {
  readonly segments: Segment[] = []
  #current: Point = { x: 0, y: 0 }
  #start: Point = this.#current
  // Smooth curves mirror the last control point, if the curve before has as many of them. One of these is undefined.
  #lastOfTwo: Point | undefined
  #onlyOne: Point | undefined

  run(name: string, numbers: readonly number[]): void {
    const from = name === name.toLowerCase() ? this.#current : { x: 0, y: 0 }
    const point = (at: number): Point => ({
      x: from.x + numbers[at]!,
      y: from.y + numbers[at + 1]!,
    })
    const { x, y } = this.#current
    const mirror = (control = this.#current): Point => ({
      x: 2 * x - control.x,
      y: 2 * y - control.y,
    })
    switch (name.toUpperCase()) {
      case 'M':
        this.#start = point(0)
        this.#add({ kind: 'move', to: point(0) })
        break
      case 'L':
        this.#add({ kind: 'line', to: point(0) })
        break
      case 'H':
        this.#add({ kind: 'line', to: { x: from.x + numbers[0]!, y } })
        break
      case 'V':
        this.#add({ kind: 'line', to: { x, y: from.y + numbers[0]! } })
        break
      case 'C':
        this.#add({ kind: 'curve', first: point(0), second: point(2), to: point(4) })
        break
      case 'S':
        this.#add({ kind: 'curve', first: mirror(this.#lastOfTwo), second: point(0), to: point(2) })
        break
      case 'Q':
        this.#addSimpleCurve(point(0), point(2))
        break
      case 'T':
        this.#addSimpleCurve(mirror(this.#onlyOne), point(0))
        break
      case 'A':
        // Office programs write curves instead of arcs, so a line does for the few that there are.
        this.#add({ kind: 'line', to: point(5) })
        break
      default:
        this.segments.push({ kind: 'close' })
        this.#current = this.#start
        this.#lastOfTwo = undefined
        this.#onlyOne = undefined
    }
  }

  #add(segment: Straight | Curve): void {
    this.segments.push(segment)
    this.#current = segment.to
    this.#lastOfTwo = segment.kind === 'curve' ? segment.second : undefined
    this.#onlyOne = undefined
  }

  /** A curve with one control point, written with two. */
  #addSimpleCurve(control: Point, to: Point): void {
    const towards = (end: Point): Point => ({
      x: end.x + ((control.x - end.x) * 2) / 3,
      y: end.y + ((control.y - end.y) * 2) / 3,
    })
    this.#add({ kind: 'curve', first: towards(this.#current), second: towards(to), to })
    this.#lastOfTwo = undefined
    this.#onlyOne = control
  }
}

/** Reads `draw:points`: "0,0 10,5 …". */
export function readPoints(text: string | undefined, closes: boolean): Segment[] {
  const numbers = (text ?? '')
    .slice(0, longestOutline)
    .split(/[\s,]+/)
    .filter(Boolean)
    .map(Number)
  const segments: Segment[] = []
  for (let at = 0; at + 1 < numbers.length; at += 2) {
    const to = { x: numbers[at] || 0, y: numbers[at + 1] || 0 }
    segments.push({ kind: at === 0 ? 'move' : 'line', to })
  }
  return closes && segments.length > 0 ? [...segments, { kind: 'close' }] : segments
}
