import { isSafari } from '../../shared/platform.ts'
import type { Bound, LayoutPx } from '../geometry.ts'

/** Safari draws nothing on a canvas with more pixels. */
const mostPixels = 16_777_216

/** The cells, and over them the lines that stand still. Both are as large as the view. */
export class CanvasLayers {
  readonly canvas = createCanvas()
  readonly topLayer = createCanvas()
  /** Device pixels for each CSS pixel. */
  scaleRatio = 1
  /** On the page. */
  bound: Bound = { x: 0, y: 0, width: 0, height: 0 }

  resize(width: LayoutPx, height: LayoutPx): void {
    const deviceRatio = window.devicePixelRatio || 1
    // Safari smooths texts too much, which nobody sees on the finest screens.
    const wanted = deviceRatio * (isSafari && deviceRatio < 3 ? 2 : 1)
    const most = Math.sqrt(mostPixels / Math.max(1, width * height))
    this.scaleRatio = Math.min(wanted, most)
    for (const canvas of [this.canvas, this.topLayer]) {
      canvas.width = Math.ceil(width * this.scaleRatio)
      canvas.height = Math.ceil(height * this.scaleRatio)
      const isScaled = this.scaleRatio !== 1
      canvas.style.width = isScaled ? `${canvas.width / this.scaleRatio}px` : ''
      canvas.style.height = isScaled ? `${canvas.height / this.scaleRatio}px` : ''
    }
    this.measure()
  }

  measure(): void {
    const { x, y, width, height } = this.canvas.getBoundingClientRect()
    this.bound = { x, y, width, height }
  }

  setRtl(isRtl: boolean): void {
    for (const canvas of [this.canvas, this.topLayer]) canvas.classList.toggle('rtl', isRtl)
    this.measure()
  }

  resetTransform(): void {
    for (const canvas of [this.canvas, this.topLayer]) canvas.getContext('2d')?.resetTransform()
  }
}

function createCanvas(): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.className = 'orli-o-sh-view-canvas'
  return canvas
}
