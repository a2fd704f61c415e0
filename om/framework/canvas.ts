import { isMobileDevice } from '#common/browser.ts'

/** Device pixels per CSS pixel. */
export function getPixelRatio(): number {
  return window.devicePixelRatio || 1
}

/**
 * The pixels that the canvas of one page may have. Phones drop larger canvases without a word;
 * elsewhere the limit keeps a page below 128 MB.
 */
export function getMaxCanvasArea(): number {
  return isMobileDevice ? 2 ** 24 : 2 ** 25
}

export function createCanvasOfSize(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  return canvas
}
