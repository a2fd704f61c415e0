import { isMobileDevice } from '../browser.ts'

/** ms. A browser only notes what is drawn, and draws it in one go when its turn comes, or somebody reads a point. */
const longestNotes = 2

/** ms that patterns and letters made of drawings may take in one go. */
const longestStretch = isMobileDevice ? 2000 : 300

/** ms of one operation that count: a large picture may take a phone longer, and so may any that is interrupted. */
const longestOperation = 120

/** The page draws more than it can ever need. Its drawing ends with what there is. */
export class EndlessDrawingError extends Error {}

/**
 * Knows how long drawing takes the browser. The PDF library stops for the next frame when its time is up, but in the
 * middle of a pattern or a letter it can't: what takes too long there is an error.
 */
class DrawingPace {
  #lastLook = 0
  /** ms for what has been noted since, as far as it's known */
  #expected = 0
  /** A stretch is all that is drawn while the library can't stop. */
  #isInStretch = false
  /** ms that the stretch has taken, as far as they count */
  #stretch = 0
  /** until when they are counted, as `performance.now()` tells the time */
  #countedUntil = 0
  /** patterns that are being drawn, each in the one before */
  #patternDepth = 0

  /** Told of lines that take longer to draw than to note. */
  expect(time: number): void {
    this.#expected += time
  }

  /**
   * Called after each operation on a canvas, also by the library (see `tools/pdf-library-changes.mjs`). Until that can
   * stop again, all of them are one stretch.
   */
  follow(context: CanvasRenderingContext2D, canStop: boolean): void {
    if (canStop) this.#isInStretch = false
    else if (!this.#isInStretch) this.#beginStretch()
    if (performance.now() + this.#expected < this.#lastLook + longestNotes) return
    context.getImageData(0, 0, 1, 1)
    this.#lastLook = performance.now()
    this.#expected = 0
    if (this.#isInStretch) this.#addToStretch(this.#lastLook)
  }

  /** When its time is up, a pattern stays as far as it is drawn, with those in it, and the page goes on. */
  drawPattern(draw: () => void): void {
    this.#patternDepth += 1
    try {
      draw()
    } catch (error) {
      if (!(error instanceof EndlessDrawingError) || this.#patternDepth > 1) throw error
    } finally {
      this.#patternDepth -= 1
    }
  }

  #beginStretch(): void {
    this.#isInStretch = true
    this.#stretch = 0
    this.#countedUntil = performance.now()
    // At the latest, it ends when the browser gets its turn.
    queueMicrotask(() => {
      this.#isInStretch = false
    })
  }

  #addToStretch(now: number): void {
    this.#stretch += Math.min(now - this.#countedUntil, longestOperation)
    this.#countedUntil = now
    if (this.#stretch > longestStretch) {
      throw new EndlessDrawingError('A pattern takes too long to draw.')
    }
  }
}

/** One for all canvases: they share the page's thread. */
export const drawingPace = new DrawingPace()
