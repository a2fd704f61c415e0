import { fitPixelRatio } from '../pictures/fit-pixel-ratio.ts'
import type { Size } from '../size.ts'

/** pixels for each px of what is copied, which may be shown larger where it is pasted */
const wantedScale = 2

/** A canvas for a copy of something of a size in px. The scale is the canvas's pixels for each px. */
export function createCopiedCanvas(size: Size): {
  readonly canvas: HTMLCanvasElement
  readonly scale: number
} {
  const scale = fitPixelRatio(size, wantedScale)
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(size.width * scale)
  canvas.height = Math.ceil(size.height * scale)
  return { canvas, scale }
}
