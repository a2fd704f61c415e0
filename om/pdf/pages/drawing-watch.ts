import type { RenderTask } from 'pdfjs-dist'
import { EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'

/** s, while somebody can see the page: the browser draws nothing of a hidden one. */
const longestDrawing = 10

/** s without an operation. The worker may be long in reading a page or a large picture, and gives no other meanwhile. */
const longestReading = 60

/** More would fill the memory before the time is up. */
const mostOperations = 2_000_000

/** Watches the drawing of one page. Waiting for a slow network is no drawing. */
export class DrawingWatch {
  /** in which something was drawn */
  #drawingSeconds = 0
  /** in which the worker read, and nothing was drawn */
  #readingSeconds = 0
  #hasBegun = false
  /** in the current second */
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
        if (this.#hasDrawn) this.#drawingSeconds += 1
        else if (this.isFileLoaded()) this.#readingSeconds += 1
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
    return this.#drawingSeconds >= longestDrawing || this.#readingSeconds >= longestReading
  }
}
