import { mostPhonePoints } from '#common/pictures/phone-canvas.ts'
import { isSafari } from '../../shared/platform.ts'
import type { Bound, LayoutPx } from '../geometry.ts'

/** As large as the view. There is only one, since phones take long to get the memory of each. */
export class ViewCanvas {
  readonly canvas = document.createElement('canvas')
  /** Device pixels for each CSS pixel. */
  scaleRatio = 1
  /** On the page. */
  bound: Bound = { x: 0, y: 0, width: 0, height: 0 }

  constructor() {
    this.canvas.className = 'orli-o-sh-view-canvas'
  }

  resize(width: LayoutPx, height: LayoutPx): void {
    const deviceRatio = window.devicePixelRatio || 1
    // Safari smooths texts too much, which nobody sees on the finest screens.
    const wanted = deviceRatio * (isSafari && deviceRatio < 3 ? 2 : 1)
    // Beyond this limit phones draw nothing. Other devices keep to it, too.
    const most = Math.sqrt(mostPhonePoints / Math.max(1, width * height))
    this.scaleRatio = Math.min(wanted, most)
    const { canvas } = this
    const deviceWidth = Math.ceil(width * this.scaleRatio)
    const deviceHeight = Math.ceil(height * this.scaleRatio)
    // Setting the size that it has already makes browsers clear it and get new memory.
    if (canvas.width !== deviceWidth) canvas.width = deviceWidth
    if (canvas.height !== deviceHeight) canvas.height = deviceHeight
    const isScaled = this.scaleRatio !== 1
    canvas.style.width = isScaled ? `${canvas.width / this.scaleRatio}px` : ''
    canvas.style.height = isScaled ? `${canvas.height / this.scaleRatio}px` : ''
    this.measure()
  }

  measure(): void {
    const { x, y, width, height } = this.canvas.getBoundingClientRect()
    this.bound = { x, y, width, height }
  }

  setRtl(isRtl: boolean): void {
    this.canvas.classList.toggle('rtl', isRtl)
    this.measure()
  }

  resetTransform(): void {
    this.canvas.getContext('2d')?.resetTransform()
  }
}
