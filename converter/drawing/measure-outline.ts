import type { PathCommand } from '#office/drawing/geometry/path-commands.ts'
import type { CommandDefinition } from '#office/drawing/geometry/stored-outline.ts'
import { isLineOutline, type Outline, type ShapeFigure } from './figure.ts'
import { outlineGeometry } from './outline-geometry.ts'
import { shareUnit } from './units.ts'

/** How many lines a figure has, and how far they lead, in px */
export interface OutlineMeasures {
  /** 0 for boxes and ellipses, which browsers draw in ways of their own, and for mere lines */
  readonly lineCount: number
  /** how far they lead up and down on the page; like `lineCount`, 0 for plain outlines */
  readonly climb: number
  /** how far they lead in any direction */
  readonly length: number
  /** `length` without what leads far out of the page, which costs no more than what crosses it */
  readonly seenLength: number
}

const plainTypes: ReadonlySet<string> = new Set(['rect', 'rect_round', 'ellipse'])

/** px of a line that are seen on a page, across as well as down */
const mostStep = 1000

export function measureOutline(figure: ShapeFigure): OutlineMeasures {
  const { box, outline } = figure
  const [width, height] = [Math.abs(box.width), Math.abs(box.height)]
  if (isLineOutline(outline)) {
    const seenLength = seen(width) + seen(height)
    return { lineCount: 0, climb: 0, length: seenLength * detourOf(outline), seenLength }
  }
  if (plainTypes.has(outline.type)) {
    const seenLength = 2 * (seen(width) + seen(height))
    return { lineCount: 0, climb: 0, length: 2 * (width + height), seenLength }
  }
  const measure = new Measure()
  if (outline.definition) {
    for (const { w, h, paths } of outline.definition.pathList ?? []) {
      measure.begin(width / (w || 1), height / (h || 1))
      for (const command of paths) for (const [x, y] of pointsOf(command)) measure.goTo(x, y)
    }
    return measure
  }
  for (const { path } of outlineGeometry(outline, { width, height }).getRawPaths()) {
    measure.begin(1, 1)
    for (const command of path) measure.follow(command)
  }
  return measure
}

const seen = (length: number): number => Math.min(length, mostStep)

/** How many times longer a connector may be than its box is wide and high: its bends can lie far outside. */
function detourOf({ adjustValues = {} }: Outline): number {
  return Object.values(adjustValues).reduce(
    (most, value) => Math.max(most, Math.abs(value) / shareUnit),
    1,
  )
}

class Measure implements OutlineMeasures {
  lineCount = 0
  climb = 0
  length = 0
  seenLength = 0
  #across = 1
  #down = 1
  #x = 0
  #y = 0

  /** Scales from the path's own coordinates to px. */
  begin(across: number, down: number): void {
    this.#across = across
    this.#down = down
    this.#x = 0
    this.#y = 0
  }

  goTo(x: number, y: number): void {
    this.lineCount += 1
    const across = Math.abs(x - this.#x) * this.#across
    const down = Math.abs(y - this.#y) * this.#down
    this.climb += seen(down)
    this.length += across + down
    this.seenLength += seen(across) + seen(down)
    this.#x = x
    this.#y = y
  }

  follow(command: PathCommand): void {
    if (command.action === 'Z') return
    if (command.action === 'Q' || command.action === 'C') this.goTo(command.x1, command.y1)
    if (command.action === 'C') this.goTo(command.x2, command.y2)
    this.goTo(command.x, command.y)
  }
}

/**
 * The points between which a command's lines are measured: all numbers, as `customOutline` has worked out the formulas. Curves
 * lead as far as the lines between the points that bend them. Files don't say where arcs end, so their radii are taken for a
 * point: that is exact enough for a cost.
 */
function pointsOf({ point, points, arcAttrs }: CommandDefinition): (readonly [number, number])[] {
  if (arcAttrs) {
    const [x, y] = [Number(arcAttrs.wR), Number(arcAttrs.hR)]
    return [
      [x, y],
      [0, 0],
    ]
  }
  return (point ? [point] : (points ?? [])).map(({ x, y }) => [Number(x), Number(y)] as const)
}
