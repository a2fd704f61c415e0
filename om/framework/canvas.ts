import { isMobileDevice } from '#common/browser.ts'
import { mostPhonePoints } from '#common/pictures/phone-canvas.ts'

/** Device pixels per CSS pixel. */
export function getPixelRatio(): number {
  return window.devicePixelRatio || 1
}

/** Pixels. Off phones, a canvas takes no more than 128 MB. */
const largestCanvas = isMobileDevice ? mostPhonePoints : 2 ** 25

/** Pixels, for web views whose screen has no size at first */
const leastLimit = 2 ** 22

/**
 * The pixels that the canvas of one page may have. On a phone those of two screens are enough: nobody sees finer
 * points while the page moves, and getting the memory for them takes long.
 */
export function getMaxCanvasArea(): number {
  if (!hasPhoneScreen()) return largestCanvas
  const twoScreens = 2 * screen.width * screen.height * getPixelRatio() ** 2
  return Math.min(largestCanvas, Math.max(leastLimit, twoScreens))
}

/** Phones have more than 2 device pixels per CSS pixel, other screens mostly fewer. */
export function hasPhoneScreen(): boolean {
  return getPixelRatio() > 2
}

export function createCanvasOfSize(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  return canvas
}

/** Emptied first: some browsers keep the memory of a removed canvas for a while. */
export function discardCanvas(canvas: HTMLCanvasElement): void {
  canvas.width = 0
  canvas.height = 0
  canvas.remove()
}
