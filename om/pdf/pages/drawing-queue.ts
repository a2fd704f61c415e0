import { debounce } from 'es-toolkit'
import { isMobileDevice } from '#common/browser.ts'
import { hasPhoneScreen } from '#om/framework/canvas.ts'
import type { PdfPageBase } from './pdf-page-base.ts'
import type { PdfServices } from './pdf-services.ts'
import type { PagePart } from './sharp-part.ts'

/** Indexes of the first and the last page. */
export interface PageRange {
  readonly start: number
  readonly end: number
}

/** What the queue asks of the column of pages that it draws. */
export interface DrawnColumn {
  getPages(): readonly PdfPageBase[]
  /** The pages in view, and those within `margin` px above and below; one view's height by default. */
  getPageRange(margin?: number): PageRange
  /** What is in view of a page, null when nothing is. */
  getPartInView(index: number): PagePart | null
  /** What text and links are made with; null when there is none. */
  getServices(): Promise<PdfServices | null>
  /** To be called when other pages are in view, and have their text. */
  followView(): void
}

/** ms of rest after scrolling or zooming before pages are drawn */
const drawingDelay = 100
/** ms more before text and links follow: they would slow down somebody who leafs through the pages */
const layersDelay = 300
/** Canvases kept for when the user comes back; the page being drawn has one more. */
const maxCanvases = 23
/** On a phone they are large, and a page is drawn faster on one that is free again. */
const maxPhoneCanvases = 11
/** pixels of all of them; pages near the view keep theirs in any case */
const maxArea = isMobileDevice ? 2 ** 24 : 2 ** 26

/**
 * Draws the pages near the view, one at a time and those in view first, and lets go of what was drawn
 * far from it. Text and links, which take the browser longer than pictures, follow at rest.
 */
export class DrawingQueue {
  #renderQueue: number[] = []
  /** the page being drawn; a new object for every drawing */
  #current: { readonly index: number } | null = null
  readonly #drawn = new Set<number>()
  /** the page being drawn for printing: never cancelled, and kept until its picture is made */
  #printedIndex: number | null = null

  /** From a step of scrolling or zooming until the view has come to rest. Text, links and sharp parts wait for that. */
  #isMoving = false
  /** No drawing is begun while the view moves fast: it would be out of view before anybody sees it. */
  #isPaused = false
  /** What was in view when scrolling began, or `drawingDelay` ago. */
  #passing: (PageRange & { readonly since: number }) | null = null
  readonly #drawAtRest = debounce(() => this.triggerRender(false), drawingDelay)
  readonly #addLayersAtRest = debounce(() => void this.#addLayers(), layersDelay)

  constructor(private readonly column: DrawnColumn) {}

  /** Plans anew what to draw, and draws it at once or as soon as the view has come to rest. */
  triggerRender(waitsForRest: boolean): void {
    this.#passing = null
    this.#isPaused = waitsForRest
    if (waitsForRest) {
      this.#followMove()
      return
    }
    this.#updateRenderQueue()
    this.#isMoving = false
    this.#drawAtRest.cancel()
    this.#runRenderTask()
  }

  #followMove(): void {
    this.#updateRenderQueue()
    this.#isMoving = true
    // Another part of the page will be in view.
    if (this.#current) this.column.getPages()[this.#current.index]?.stopSharpening()
    this.#drawAtRest()
  }

  /**
   * Plans anew after each step of scrolling. While the view moves so slowly that some page stays in it, somebody reads on,
   * and pages are drawn as at rest.
   */
  followScroll(): void {
    const now = performance.now()
    const view = this.column.getPageRange(0)
    const before = this.#passing ?? { ...view, since: now }
    this.#followMove()
    this.#passing = before
    if (now - before.since < drawingDelay) return
    this.#passing = { ...view, since: now }
    this.#isPaused = view.start > before.end || view.end < before.start
    if (!this.#isPaused) this.#runRenderTask()
  }

  /** Forgets the document. */
  clear(): void {
    this.#drawAtRest.cancel()
    this.#addLayersAtRest.cancel()
    this.#passing = null
    this.#renderQueue = []
    this.#current = null
    this.#printedIndex = null
    this.#drawn.clear()
  }

  /** Pictures of all pages for printing, null for those without one. */
  async renderImages(): Promise<(string | null)[]> {
    const pages = this.column.getPages()
    const images: (string | null)[] = []
    // One after the other: all canvases at once would be too much for any device.
    for (const [index, page] of pages.entries()) {
      this.#printedIndex = index
      images.push(await page.renderImage())
      // Another document has taken the place of this one, and may be printed by now.
      if (pages !== this.column.getPages()) break
      this.#printedIndex = null
      this.#keepDrawing(index)
    }
    return images
  }

  #updateRenderQueue(): void {
    const { start, end } = this.column.getPageRange()
    const view = this.column.getPageRange(0)
    this.#renderQueue = []
    for (let index = view.start; index <= end; index++) this.#renderQueue.push(index)
    for (let index = view.start - 1; index >= start; index--) this.#renderQueue.push(index)

    // A page that takes long must not hold up those that the user has gone on to.
    const index = this.#current?.index
    if (index === undefined || index === this.#printedIndex) return
    if (index < start || index > end) this.column.getPages()[index]?.cancelRender()
  }

  #runRenderTask(): void {
    if (this.#current) return
    const index = this.#renderQueue.shift()
    if (index === undefined) {
      this.#addLayersAtRest()
      return
    }
    const page = this.column.getPages()[index]
    if (!page) return
    const current = { index }
    this.#current = current
    void this.#draw(page, index).then(() => {
      // Another document may have begun its own drawing.
      if (current !== this.#current) return
      this.#current = null
      this.#keepDrawing(index)
      if (!this.#isPaused) this.#runRenderTask()
    })
  }

  async #draw(page: PdfPageBase, index: number): Promise<void> {
    await page.render()
    const part = this.#isMoving ? null : this.column.getPartInView(index)
    if (part) await page.sharpen(part)
  }

  /**
   * For the pages in view, and none far from it: thousands of pieces of text slow every frame down.
   * Whoever interrupts this comes back to it when the queue is empty again.
   */
  async #addLayers(): Promise<void> {
    if (this.#isMoving) return
    const pages = this.column.getPages()
    const services = await this.column.getServices()
    const isInterrupted = () =>
      this.#isMoving || this.#current !== null || pages !== this.column.getPages()
    if (!services || isInterrupted()) return
    const near = this.column.getPageRange()
    for (const index of this.#drawn) {
      if (index < near.start || index > near.end) pages[index]!.releaseLayers()
    }
    const { start, end } = this.column.getPageRange(0)
    for (const page of pages.slice(start, end + 1)) {
      await page.renderLayers(services)
      if (isInterrupted()) return
    }
    this.column.followView()
  }

  /** Notes that a page is drawn, and lets go of the farthest ones when there are too many. */
  #keepDrawing(index: number): void {
    const pages = this.column.getPages()
    if (pages[index]!.getCanvasArea() > 0) this.#drawn.add(index)
    let area = 0
    for (const drawn of this.#drawn) area += pages[drawn]!.getCanvasArea()
    const maxCount = hasPhoneScreen() ? maxPhoneCanvases : maxCanvases
    if (this.#drawn.size <= maxCount && area <= maxArea) return

    const { start, end } = this.column.getPageRange()
    const distance = (page: number) => Math.max(start - page, page - end)
    const farPages = [...this.#drawn]
      .filter(page => distance(page) > 0 && page !== this.#printedIndex)
      .sort((a, b) => distance(b) - distance(a))
    for (const far of farPages) {
      if (this.#drawn.size <= maxCount && area <= maxArea) return
      area -= pages[far]!.getCanvasArea()
      this.#drawn.delete(far)
      pages[far]!.release()
    }
  }
}
