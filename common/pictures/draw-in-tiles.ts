import type { Point } from '../point.ts'
import type { Size } from '../size.ts'
import { runInSlices } from '../waiting/run-in-slices.ts'

/** px. What a drawing fades, masks or cuts takes a browser up to 20 times as long on a large canvas as on small ones. */
const side = 256

/**
 * Draws a picture in SVG part by part, and gives way to the event loop in between. Its place counts in the canvas' own
 * pixels.
 */
export async function drawInTiles(
  context: CanvasRenderingContext2D,
  picture: HTMLImageElement,
  place: Point & Size,
): Promise<void> {
  await runInSlices(drawTiles(context, picture, place))
}

function* drawTiles(
  context: CanvasRenderingContext2D,
  picture: HTMLImageElement,
  { x, y, width, height }: Point & Size,
): Generator<undefined, void> {
  const tile = Object.assign(document.createElement('canvas'), { width: side, height: side })
  const painter = tile.getContext('2d', { willReadFrequently: true })!
  for (let top = Math.floor(y); top < y + height; top += side) {
    for (let left = Math.floor(x); left < x + width; left += side) {
      painter.clearRect(0, 0, side, side)
      painter.drawImage(picture, x - left, y - top, width, height)
      context.save()
      context.resetTransform()
      context.drawImage(tile, left, top)
      context.restore()
      yield
    }
  }
}
