import { fitPixelRatio } from '#common/pictures/fit-pixel-ratio.ts'
import type { Size } from '#common/size.ts'
import { pngAddress } from '#office/model/dom/canvas.ts'
import { createHTMLImageElement } from '#office/model/dom/elements.ts'
import { logger } from '../core/logger.ts'

/** What stands for a chart that can't be drawn: a white picture with an icon in the middle. */
export class EmptyChart {
  /** Fulfilled when the icon is there, or can't be had. */
  readonly ready: Promise<void>
  #icon: HTMLImageElement | undefined

  constructor(iconUrl: string | undefined, iconSize: Size = { width: 0, height: 0 }) {
    this.ready = this.#loadIcon(iconUrl, iconSize)
  }

  async #loadIcon(url: string | undefined, { width, height }: Size): Promise<void> {
    if (!url) return
    const icon = createHTMLImageElement(url, width, height)
    try {
      await icon.decode()
      this.#icon = icon
    } catch (error) {
      logger.warn('Failed to load the icon of charts that can not be drawn.', error)
    }
  }

  /** Without the icon as long as that isn't there. */
  toUrl({ width, height }: Size, document: Document): string {
    const canvas = document.createElement('canvas')
    const scale = fitPixelRatio({ width, height }, 1)
    canvas.width = Math.ceil(width * scale)
    canvas.height = Math.ceil(height * scale)
    const context = canvas.getContext('2d')
    const icon = this.#icon
    if (context) {
      context.scale(scale, scale)
      context.fillStyle = '#FFF'
      context.fillRect(0, 0, width, height)
    }
    if (context && icon) {
      const [w, h] = [Math.min(width, icon.width), Math.min(height, icon.height)]
      context.drawImage(icon, (width - w) / 2, (height - h) / 2, w, h)
    }
    // Without a picture the chart's place stays empty.
    return pngAddress(canvas) ?? 'data:,'
  }
}
