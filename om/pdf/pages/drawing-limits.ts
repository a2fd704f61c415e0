import type { RenderTask } from 'pdfjs-dist'
import { MissingParts } from '#common/painting/missing-parts.ts'
import { drawingPace, EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'
import { limitPaths } from './path-limits.ts'

/** s, while somebody can see the page: the browser draws nothing of a hidden one. */
const longestDrawing = 10

/** s without an operation. The worker may be long in reading a page or a large picture, and gives no other meanwhile. */
const longestReading = 60

/** More would fill the memory before the time is up. */
const mostOperations = 2_000_000

/** Watches the drawing of one page. Waiting for a slow network is no drawing. */
export class DrawingWatch {
  /** s in which something was drawn, and s in which the worker read */
  #drawing = 0
  #reading = 0
  #hasBegun = false
  /** since somebody looked last */
  #hasDrawn = false
  #timer: ReturnType<typeof setInterval> | undefined

  constructor(private readonly isFileLoaded: () => boolean) {}

  /** Asked by the library before each operation of the page. */
  readonly allowOperation = (index: number): boolean => {
    if (index > mostOperations) throw new EndlessDrawingError('The page has too many operations.')
    this.#hasBegun = true
    this.#hasDrawn = true
    return true
  }

  /** Cancels the drawing when its time is up. */
  start(task: RenderTask): void {
    this.#timer = setInterval(() => {
      if (!document.hidden) {
        if (this.#hasDrawn) this.#drawing += 1
        else if (this.isFileLoaded()) this.#reading += 1
      }
      this.#hasDrawn = false
      if (this.isTimeUp) task.cancel()
    }, 1000)
  }

  end(): void {
    clearInterval(this.#timer)
  }

  /** The page's white ground is there, and its first operation comes. */
  get hasBegun(): boolean {
    return this.#hasBegun
  }

  get isTimeUp(): boolean {
    return this.#drawing >= longestDrawing || this.#reading >= longestReading
  }
}

interface DrawingBoard {
  canvas: HTMLCanvasElement | null
  context: CanvasRenderingContext2D | null
}

/** Makes what the library draws on besides the page itself. */
export class LimitedCanvasFactory {
  readonly #missing = new MissingParts()

  create(width: number, height: number): DrawingBoard {
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d', { willReadFrequently: true })!
    const board = { canvas, context }
    this.reset(board, width, height)
    followPictures(context)
    limitPaths(context, what => this.#missing.add('A page', what))
    return board
  }

  reset({ canvas }: DrawingBoard, width: number, height: number): void {
    if (!(canvas && width > 0 && height > 0)) throw new Error('A canvas needs a size.')
    canvas.width = width
    canvas.height = height
  }

  destroy(board: DrawingBoard): void {
    // Some browsers keep the memory of a canvas that isn't emptied for a while.
    if (board.canvas) Object.assign(board.canvas, { width: 0, height: 0 })
    board.canvas = null
    board.context = null
  }
}

/** Pictures on one canvas. A large scan becomes small in fewer steps, and each may take a slow device long. */
const fewPictures = 5

/** A tile may lie over itself millions of times, and the library draws it in one go. */
function followPictures(context: CanvasRenderingContext2D): void {
  const draw = context.drawImage as (...values: unknown[]) => void
  let count = 0
  context.drawImage = (...values: unknown[]) => {
    draw.apply(context, values)
    count += 1
    if (count > fewPictures) drawingPace.follow(context, false)
  }
}

/** Has the canvas of a page draw no letters whose lines are wider than all of it: browsers work for seconds on those. */
export function limitLetterLines(context: CanvasRenderingContext2D): void {
  const { canvas } = context
  const draw = context.strokeText as (...values: unknown[]) => void
  context.strokeText = (...values: unknown[]) => {
    const { a, b, c, d } = context.getTransform()
    const width = context.lineWidth * Math.max(Math.hypot(a, b), Math.hypot(c, d))
    if (width <= canvas.width + canvas.height) draw.apply(context, values)
  }
}
