import type { Sheet } from '../../model/cells/sheet.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import { DomPrintDrawer } from './dom-print-drawer.ts'
import { lineWidth } from './print-layout.ts'
import type { PrintOptions } from './print-options.ts'
import { type PageContent, pixelRatio, SheetPrinter } from './sheet-printer.ts'

/** Writes a sheet into an element of a print frame, one page after the other. */
export class DomPrinter extends SheetPrinter {
  readonly #wrapper: HTMLElement
  /** One for all pages: phones have little memory for canvases. */
  readonly #canvas = document.createElement('canvas')

  constructor(sheet: Sheet, wrapper: HTMLElement, options: PrintOptions, uiBridge: UIBridge) {
    super(sheet, options, uiBridge)
    this.#wrapper = wrapper
    // Each page is read back from it, which is slow from a graphics card.
    this.#canvas.getContext('2d', { willReadFrequently: true })
  }

  /** Null once the frame is gone: then nobody waits for the pages any more. */
  get #frame(): Window | null {
    return this.#wrapper.ownerDocument.defaultView
  }

  protected override isWanted(): boolean {
    return this.#frame !== null
  }

  protected override async printPage(content: PageContent): Promise<void> {
    const { width, height } = this.options
    const page = this.#wrapper.ownerDocument.createElement('div')
    page.style.cssText =
      'position: relative; overflow: hidden; break-after: page; print-color-adjust: exact; ' +
      '-webkit-print-color-adjust: exact; text-size-adjust: none; -webkit-text-size-adjust: none'
    this.#canvas.width = width * pixelRatio
    this.#canvas.height = height * pixelRatio
    const drawer = new DomPrintDrawer(page, this.#canvas, {
      fitRatio: content.fitRatio,
      pixelRatio,
      rtl: this.sheet.isRtl(),
    })
    this.drawPage(drawer, content, lineWidth)
    const image = await this.#createImage()
    if (!image) return
    image.style.cssText = `display: block; width: ${width}px; height: ${height}px`
    page.prepend(image)
    this.#wrapper.append(page)
  }

  /** What was painted. Its address ends with the frame; without one there is no picture either. */
  async #createImage(): Promise<HTMLImageElement | null> {
    const blob = await new Promise<Blob | null>(resolve => this.#canvas.toBlob(resolve))
    if (!blob) throw new Error('The picture of a page could not be made.')
    const frame = this.#frame
    if (!frame) return null
    const url = URL.createObjectURL(blob)
    const image = frame.document.createElement('img')
    await new Promise<void>((resolve, reject) => {
      const end = (): void => {
        URL.revokeObjectURL(url)
        // The picture may never load any more.
        resolve()
      }
      frame.addEventListener('pagehide', end, { once: true })
      image.onload = () => resolve()
      image.onerror = () => reject(new Error('The picture of a page could not be loaded.'))
      image.src = url
    })
    return image
  }
}
