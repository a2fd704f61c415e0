import { MissingParts } from '#common/painting/missing-parts.ts'
import { drawingPace } from '#common/pdf-library/drawing-pace.ts'
import { discardCanvas } from '#om/framework/canvas.ts'
import { limitPaths } from './path-limits.ts'
import { scaleOf } from './path-times.ts'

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
    if (board.canvas) discardCanvas(board.canvas)
    board.canvas = null
    board.context = null
  }
}

/**
 * Pictures on one canvas whose time doesn't count. The library makes a large scan smaller in fewer steps, each of which
 * may take a slow device long.
 */
const fewPictures = 5

/** Bounds the time for further pictures: a pattern may draw one millions of times, and the library does that in one go. */
function followPictures(context: CanvasRenderingContext2D): void {
  const draw = context.drawImage as (...values: unknown[]) => void
  // In the middle of a pattern, the library can't wait for the next frame.
  const canStop = false
  let count = 0
  context.drawImage = (...values: unknown[]) => {
    draw.apply(context, values)
    count += 1
    if (count > fewPictures) drawingPace.follow(context, canStop)
  }
}

/** Has the canvas of a page draw no letters whose lines are wider than all of it: browsers work for seconds on those. */
export function limitLetterLines(context: CanvasRenderingContext2D): void {
  const { canvas } = context
  const draw = context.strokeText as (...values: unknown[]) => void
  context.strokeText = (...values: unknown[]) => {
    const width = context.lineWidth * scaleOf(context)
    if (width <= canvas.width + canvas.height) draw.apply(context, values)
  }
}
