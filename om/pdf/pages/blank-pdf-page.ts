/*
 * Stands in the column of pages with a size and the class `blank-page`, while its methods for
 * drawing and layers finish at once without a result.
 */
import { type PageSize, PdfPageBase } from './pdf-page-base.ts'

/** Keeps the place of a page that could not be loaded. */
export class BlankPdfPage extends PdfPageBase {
  constructor(size: PageSize) {
    super(size)
    this._page.classList.add('blank-page')
  }

  async render(): Promise<null> {
    return null
  }

  cancelRender(): void {}

  async sharpen(): Promise<void> {}

  stopSharpening(): void {}

  async renderLayers(): Promise<void> {}

  releaseLayers(): void {}

  getCanvasArea(): number {
    // With an area of 0, `DrawingQueue` never counts it among the drawn pages.
    return 0
  }

  release(): void {}

  async renderImage(): Promise<null> {
    return null
  }

  destroy(): void {}
}
