import { getPageNote } from './page-notes.ts'
import type { PaginatorPlugin } from './paginator-plugin.ts'

const compressedClass = 'orli-o-doc-pm-pagination-compress'

/**
 * Shows whole pages or, compressed, just what is on them, one below the other. Which block is on which page
 * is the same in both modes. Printing takes whole pages.
 */
export class PaginationModeManager {
  readonly #paginator: PaginatorPlugin
  #paginated = true
  /** how many are going on: one may be asked for before another has ended */
  #prints = 0
  /** the mode to go back to after the last of them */
  #modeBeforePrint = true

  constructor(paginator: PaginatorPlugin) {
    this.#paginator = paginator
    const view = paginator.pm
    // Before other plugins, which look at the pages after this event.
    paginator.bindEvent(view, 'paginate', this.onPaginate, this, { priority: 100 })
    paginator.bindEvent(view, 'beforePrint', this.onBeforePrint, this)
    paginator.bindEvent(view, 'afterPrint', this.onAfterPrint, this)
  }

  isPaginatedMode(): boolean {
    return this.#paginated
  }

  /** False again when plugins that need the paginator hear of the end of the last print: they do so after it. */
  get isPrinting(): boolean {
    return this.#prints > 0
  }

  /** To the other mode when absent. */
  setPaginationMode(mode = !this.#paginated): void {
    if (mode === this.#paginated) return
    this.#paginated = mode
    this._setPaginationMode(mode)
    const view = this.#paginator.pm
    view.dispatchEvent('paginationModeChange', mode)
    view.dispatchEvent('pageLayoutChange')
  }

  /** Sizes the pages for the mode, also where it is the one they are in: their zoom may be another one. */
  _setPaginationMode(mode: boolean): void {
    const paginator = this.#paginator
    paginator.pm.content.classList.toggle(compressedClass, !mode)
    const count = paginator.getPageCount()
    if (count === 0) return
    for (let index = 0; index < count; index++) this.#setPageHeight(index)
    this.setupFirstPagePadding()
    this.setupLastPagePadding()
  }

  onPaginate(pages: readonly number[]): void {
    const { hasPapers } = this.#paginator.getPageControl().sections
    if (hasPapers) for (const index of pages) this.#setPageWidth(index)
    if (hasPapers || !this.#paginated) for (const index of pages) this.#setPageHeight(index)
    if (this.#paginated) return
    if (pages[0] === 0) this.setupFirstPagePadding()
    const last = this.#paginator.getPageCount() - 1
    if ((pages.at(-1) ?? last) >= last) this.setupLastPagePadding()
  }

  #setPageWidth(index: number): void {
    const page = this.#paginator.getPageDOM(index) as HTMLElement
    page.style.width = this.#zoomed(this.#paginator.getPageControl().getPageWidth(index))
  }

  #setPageHeight(index: number): void {
    const page = this.#paginator.getPageDOM(index) as HTMLElement
    const height = this.#paginated
      ? this.#paginator.getPageControl().getPageHeight(index)
      : contentBottomOf(page)
    page.style.height = this.#zoomed(height)
  }

  /** The page's element is as large as it shows, while what is in it is scaled. */
  #zoomed(length: number): string {
    const zoom = this.#paginator.pm.getPlugin('zoom')?.getZoomValue() ?? 1
    return `${zoom === 1 ? length : Math.round(length * zoom)}px`
  }

  /** Without its header the first page would lose its margin. */
  setupFirstPagePadding(): void {
    const page = this.#paginator.getPageDOM(0) as HTMLElement | undefined
    const body = page?.firstElementChild as HTMLElement | null | undefined
    if (!page || !body) return
    const { top } = this.#paginator.getPageControl().getPageSettingPadding(0)
    // The page's height counts its content alone, so a padding adds the margin. The body reaches up over that, and keeps its own
    // text below it.
    page.style.paddingTop = this.#paginated ? '' : this.#zoomed(top)
    body.style.paddingTop = this.#paginated ? '' : `${top}px`
    body.style.marginTop = this.#paginated ? '' : this.#zoomed(-top)
  }

  /** Compressed pages are only as high as their content, but the last one goes on to its end: an element fills the rest. */
  setupLastPagePadding(): void {
    const filling = this.#findPageFilling()
    if (!filling) return
    const pages = this.#paginator.getPageControl()
    const last = this.#paginator.getPageCount() - 1
    const bottom = contentBottomOf(this.#paginator.getPageDOM(last)!)
    const page = pages.getPageContentHeight(last) + pages.getPageSettingPadding(last).bottom
    filling.style.height = this.#paginated ? '' : this.#zoomed(Math.max(page - bottom, 0))
  }

  #findPageFilling(): HTMLElement | null {
    const area = this.#paginator.findEditArea()
    if (!area?.dom) return null
    return area.type.getPageFillingDOM(area.dom) as HTMLElement | null
  }

  onBeforePrint(): void {
    if (this.#prints++ === 0) this.#modeBeforePrint = this.#paginated
    this.setPaginationMode(true)
  }

  onAfterPrint(): void {
    if (this.#prints > 0 && --this.#prints === 0) this.setPaginationMode(this.#modeBeforePrint)
  }
}

function contentBottomOf(page: Element): number {
  return getPageNote(page, 'page_content_bottom') ?? 0
}
