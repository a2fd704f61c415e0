import { quoteFontName } from '#common/fonts/quote-font-name.ts'
import { createCanvasOfSize } from '#om/framework/canvas.ts'
import type { Watermark } from '#om/shell/types/item-config.ts'
import { loadWatermarkFont } from './watermark-font.ts'

const fontWeight = '400'
const opacity = 0.3
/** px of the font that texts are measured in */
const measuredFontSize = 64

/** Width by height of the text's drawn box; undefined when the browser gives no canvas to measure on. */
export function measureTextRatio(text: string, family: string): number | undefined {
  const context = createCanvasOfSize(1, 1).getContext('2d')
  if (!context) return undefined
  context.font = fontOf(measuredFontSize, family)
  const box = context.measureText(text)
  const width = box.actualBoundingBoxLeft + box.actualBoundingBoxRight
  return width / (box.actualBoundingBoxAscent + box.actualBoundingBoxDescent)
}

/** px: a third of the shorter side */
export function watermarkTileSide(width: number, height: number): number {
  return Math.max(1, Math.min(width, height) / 3)
}

/**
 * The font size at which a text of this ratio fills the diagonal of a square. Turned by 45°, a box fits in where its width
 * and height add up to the diagonal.
 */
export function diagonalFontSize(side: number, ratio: number): number {
  return (side * Math.SQRT2) / (1 + ratio)
}

/** A square with the text rising from its lower left to its upper right corner. */
export async function drawWatermarkTile(
  { text, fontName, fontUrl }: Watermark,
  side: number,
): Promise<HTMLCanvasElement | null> {
  const tile = createCanvasOfSize(side, side)
  const context = tile.getContext('2d')
  if (!context) return null
  const family = await loadWatermarkFont(fontName, fontUrl)
  const ratio = measureTextRatio(text, family)
  if (!ratio) return null
  context.translate(side / 2, side / 2)
  context.rotate(-Math.PI / 4)
  context.font = fontOf(diagonalFontSize(side, ratio), family)
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  context.fillText(text, 0, 0)
  return tile
}

/** The tile for an area of this size. */
export function makeWatermarkTile(
  watermark: Watermark,
  width: number,
  height: number,
): Promise<HTMLCanvasElement | null> {
  return drawWatermarkTile(watermark, watermarkTileSide(width, height))
}

/** Covers the canvas with tiles, from its top left corner on unless they are moved. Gives whether it could. */
export function fillWithWatermark(
  canvas: HTMLCanvasElement,
  tile: HTMLCanvasElement,
  moved?: DOMMatrix,
): boolean {
  const context = canvas.getContext('2d')
  const pattern = context?.createPattern(tile, 'repeat')
  if (!context || !pattern) return false
  pattern.setTransform(moved)
  context.save()
  context.resetTransform()
  context.globalAlpha = opacity
  context.fillStyle = pattern
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.restore()
  return true
}

/** As `fillWithWatermark`, and gives the canvas as a picture file. */
export async function paintWatermark(
  canvas: HTMLCanvasElement,
  tile: HTMLCanvasElement,
  type = 'image/png',
): Promise<Blob | null> {
  if (!fillWithWatermark(canvas, tile)) return null
  return new Promise(resolve => canvas.toBlob(resolve, type))
}

function fontOf(size: number, family: string): string {
  return `${fontWeight} ${size}px ${quoteFontName(family)}`
}
