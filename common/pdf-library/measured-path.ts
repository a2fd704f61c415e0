import type { Point } from '../point.ts'
import { EndlessDrawingError } from './drawing-pace.ts'

/** Lines of paths that are joined to one. When a page is clipped by text, twenty thousand letters have so many. */
const mostJoined = 400_000

/** Browsers draw a hundred thousand wide lines in a third of the time if they get so many at once. */
const linesOfPiece = 1000

export interface Rectangle {
  readonly x1: number
  readonly y1: number
  readonly x2: number
  readonly y2: number
}

/** What the PDF library draws with instead of `Path2D`: a path that knows how long it is. */
export class MeasuredPath extends Path2D {
  /** In the units of its points. Curves count as the lines through their control points, which are longer. */
  length = 0
  /** How long it is across and down alone, in the units of its points. */
  across = 0
  down = 0
  /** Lines between two points. */
  lineCount = 0
  /**
   * How far from its first point it leads, at most, across and down together. Paths that were added count from their
   * own first points.
   */
  reach = 0
  /** Has a curve, or a line that leads neither straight across nor straight down. */
  isSlanted = false
  #pieces: MeasuredPath[] = []
  /** The line from which on there may be another piece. */
  #nextPiece = linesOfPiece
  /** Begins anew after fewer lines than a rectangle has. */
  #isParted = false
  #first: Point | undefined
  /** where its second line ends */
  #corner: Point | undefined
  #x = 0
  #y = 0
  #startX = 0
  #startY = 0

  /** Its lines in several paths, each whole. */
  get pieces(): readonly MeasuredPath[] {
    return this.#pieces.length > 0 ? this.#pieces : [this]
  }

  /** Its opposite corners, if it is one upright rectangle and nothing else. */
  get rectangle(): Rectangle | undefined {
    const [first, corner] = [this.#first, this.#corner]
    // The fifth line of some leads from the first corner to itself.
    const isOther = this.isSlanted || this.#isParted || this.lineCount < 4 || this.lineCount > 5
    if (!first || !corner || isOther) return undefined
    const isClosed =
      this.across === 2 * Math.abs(corner.x - first.x) &&
      this.down === 2 * Math.abs(corner.y - first.y)
    return isClosed ? { x1: first.x, y1: first.y, x2: corner.x, y2: corner.y } : undefined
  }

  override moveTo(x: number, y: number): void {
    if (this.lineCount >= this.#nextPiece) this.#beginPiece()
    if (this.lineCount > 0 && this.lineCount < 4) this.#isParted = true
    super.moveTo(x, y)
    this.#pieces.at(-1)?.moveTo(x, y)
    this.#measureReach(x, y)
    this.#x = this.#startX = x
    this.#y = this.#startY = y
  }

  override lineTo(x: number, y: number): void {
    super.lineTo(x, y)
    this.#pieces.at(-1)?.lineTo(x, y)
    this.#goTo(x, y)
  }

  override quadraticCurveTo(x1: number, y1: number, x: number, y: number): void {
    super.quadraticCurveTo(x1, y1, x, y)
    this.#pieces.at(-1)?.quadraticCurveTo(x1, y1, x, y)
    this.isSlanted = true
    this.#goTo(x1, y1)
    this.#goTo(x, y)
  }

  override bezierCurveTo(
    x1: number,
    y1: number,
    x2: number,
    y2: number,
    x: number,
    y: number,
  ): void {
    super.bezierCurveTo(x1, y1, x2, y2, x, y)
    this.#pieces.at(-1)?.bezierCurveTo(x1, y1, x2, y2, x, y)
    this.isSlanted = true
    this.#goTo(x1, y1)
    this.#goTo(x2, y2)
    this.#goTo(x, y)
  }

  override closePath(): void {
    super.closePath()
    this.#pieces.at(-1)?.closePath()
    this.#goTo(this.#startX, this.#startY)
  }

  override addPath(path: MeasuredPath, matrix: DOMMatrix2DInit = {}): void {
    if (this.lineCount > mostJoined) throw new EndlessDrawingError('Too many paths in one.')
    super.addPath(path, matrix)
    this.#pieces.at(-1)?.addPath(path, matrix)
    const { a = 1, b = 0, c = 0, d = 1 } = matrix
    this.lineCount += path.lineCount
    this.isSlanted ||= path.isSlanted || b !== 0 || c !== 0
    const scale = Math.max(Math.hypot(a, b), Math.hypot(c, d))
    this.length += path.length * scale
    this.across += Math.abs(a) * path.across + Math.abs(c) * path.down
    this.down += Math.abs(b) * path.across + Math.abs(d) * path.down
    this.reach = Math.max(this.reach, path.reach * scale)
  }

  #beginPiece(): void {
    if (this.#pieces.length === 0) {
      const first = new MeasuredPath()
      first.addPath(this)
      this.#pieces.push(first)
    }
    this.#pieces.push(new MeasuredPath())
    this.#nextPiece = this.lineCount + linesOfPiece
  }

  #goTo(x: number, y: number): void {
    this.lineCount += 1
    this.isSlanted ||= x !== this.#x && y !== this.#y
    this.length += Math.hypot(x - this.#x, y - this.#y)
    this.across += Math.abs(x - this.#x)
    this.down += Math.abs(y - this.#y)
    this.#measureReach(x, y)
    this.#x = x
    this.#y = y
    if (this.lineCount === 2) this.#corner = { x, y }
  }

  #measureReach(x: number, y: number): void {
    this.#first ??= { x, y }
    this.reach = Math.max(this.reach, Math.abs(x - this.#first.x) + Math.abs(y - this.#first.y))
  }
}
