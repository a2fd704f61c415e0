import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { findElementAt } from './element-at-height.ts'
import { ElementCounts } from './element-counts.ts'
import { indicatorClass } from './indicators/class-names.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly resting_pages: RestingPagesPlugin
  }
}

export interface RestingPagesOptions {
  /** how many elements the text on all pages may have together */
  readonly maximum?: number
}

/**
 * The elements of some hundred full pages. Each takes 1 KB, and a phone ends a web view that needs too much. When
 * all of a document is selected, the browser also lays out whatever there is.
 */
const defaultMaximum = 40_000

const restingClass = 'orli-o-doc-pm-page-resting'

/** How many pages above and below the view are drawn before it reaches them */
const pagesAround = 1
/** Elements of the pages in view. With more, none around them are drawn: a browser stands still while it lays these out. */
const muchInView = 15_000

/** Of a long document, only the pages nearest to the view keep the elements of their text. */
export class RestingPagesPlugin extends EditorPlugin<RestingPagesOptions> {
  static override readonly pluginName = 'resting_pages'
  static override readonly pluginDependency: readonly PluginName[] = [
    'paginator',
    'scroll',
    'line_breaker',
  ]

  readonly #paginator = this.pm.getPlugin('paginator')!
  readonly #pages = this.#paginator.getPaginator()
  readonly #scroll = this.pm.getPlugin('scroll')!
  readonly #lines = this.pm.getPlugin('line_breaker')!
  readonly #maximum = this.options.maximum ?? defaultMaximum
  readonly #elements = new ElementCounts()
  /**
   * Pages that are complete. The gaps between scripts, the numbers of pages that the text names, and line numbers are only
   * drawn near the view, anew after each time that the paginator has filled the page.
   */
  readonly #awake = new Set<number>()
  /** the pages in the view and around it */
  #first = 0
  #last = pagesAround
  /** Whether `#last` is the document's last page: pages that are added then may be in view at once. */
  #reachesEnd = true
  #selectionEnds: readonly (Node | null | undefined)[] = []

  override bindEvents(): void {
    const view = this.pm
    // After all other listeners, which look at what is on the new pages.
    this.bindEvent(view, 'paginate', this.onPaginate, this, { priority: -100 })
    this.bindEvent(view, 'scroll', this.onScroll, this)
    this.bindEvent(view, 'scrollClientSizeChange', this.onScroll, this)
    this.bindEvent(view, 'zoomValueChange', this.onScroll, this)
    this.bindEvent(view.root, 'selectionchange', this.onSelectionChange, this)
    this.bindEvent(view, 'beforePrint', () => this.#wake(0, this.#elements.pageCount - 1))
    this.bindEvent(view, 'afterPrint', () => this.#restFarPages())
  }

  onPaginate(pages: readonly number[]): void {
    for (const index of pages) {
      this.#awake.delete(index)
      this.#measure(index)
    }
    const count = this.#paginator.getPageCount()
    this.#elements.keepFirst(count)
    if (this.#reachesEnd) {
      this.onScroll()
    } else {
      this.#wake(this.#first, Math.min(this.#last, count - 1))
      this.#restFarPages()
    }
    this.#fillReferences(new Set(pages))
  }

  /**
   * After these pages have changed: the text anywhere may name places on them, as a list of contents does. Pages out of view
   * are updated when they come near it again.
   */
  #fillReferences(pages: ReadonlySet<number>): void {
    const [first, last] = this.getPagesInView()
    for (const index of this.#awake) {
      if (index < first || index > last) this.#awake.delete(index)
      else {
        this.pm.getPlugin('page_decorator')?.references.fill(this.#pages.getContainer(index), pages)
      }
    }
  }

  onScroll(): void {
    const count = this.#paginator.getPageCount()
    if (count === 0) return
    const { top, bottom } = this.#scroll.getScrollerRect(this.#scroll.getDefaultScrollerInfo().dom)
    this.#first = this.#findPage(top)
    this.#last = this.#findPage(bottom)
    this.#wake(this.#first, this.#last)
    if (this.#elements.between(this.#first, this.#last) <= muchInView) {
      this.#first = Math.max(this.#first - pagesAround, 0)
      this.#last = Math.min(this.#last + pagesAround, count - 1)
      this.#wake(this.#first, this.#last)
    }
    this.#reachesEnd = this.#last === count - 1
    this.#restFarPages()
  }

  /** Notes the selection down: asked for it when pages go to rest, the browser would lay everything out. */
  onSelectionChange(): void {
    const selection = this.pm.root.getSelection()
    this.#selectionEnds = [selection?.anchorNode, selection?.focusNode]
  }

  /** The elements that the text has on all pages together, without what is at rest. */
  getElementCount(): number {
    return this.#elements.total
  }

  /** The first and the last one in the view and around it. */
  getPagesInView(): readonly [first: number, last: number] {
    return [this.#first, Math.min(this.#last, this.#elements.pageCount - 1)]
  }

  /** Has the text between these positions drawn. */
  showRange(from: number, to = from): void {
    const [first, last] = [this.#findPageOf(from), this.#findPageOf(to)]
    if (first !== -1) this.#wake(first, Math.max(first, last))
  }

  /** Has the page laid out: the browser scrolls to nothing that is at rest. */
  showPageOf(element: Element): void {
    const page = this.#paginator.findResidingPageIndex(element)
    if (page !== -1) this.#wake(page, page)
  }

  #findPageOf(pos: number): number {
    const $pos = this.pm.doc.resolve(pos)
    // What is at rest has no elements, but stands in something that has.
    let node = $pos.self ?? $pos.parent
    for (let depth = $pos.depth; !node.dom && depth > 0; depth--) node = $pos.node(depth)
    return node.dom ? this.#paginator.findResidingPageIndex(node.dom) : -1
  }

  #findPage(y: number): number {
    const getPage = (index: number) => this.#paginator.getPageDOM(index)!
    return findElementAt(y, this.#paginator.getPageCount(), getPage)
  }

  #wake(first: number, last: number): void {
    const { restingBlocks } = this.#pages
    for (let index = first; index <= last; index++) {
      if (this.#awake.has(index)) continue
      this.#awake.add(index)
      const page = this.#pages.getPageDOM(index)!
      page.classList.remove(restingClass)
      const container = this.#pages.getContainer(index)
      for (const block of container.children) restingBlocks.wake(block)
      // Its footnotes stand outside of the container.
      this.#lines.drawScriptGaps(page)
      this.pm.getPlugin('page_decorator')?.references.fill(container)
      this.pm.getPlugin('line_numbers')?.numberPage(index)
      this.#measure(index)
    }
  }

  #measure(index: number): void {
    const count = this.#pages.getContainer(index).getElementsByTagName('*').length
    this.#elements.set(index, count)
  }

  #restFarPages(): void {
    // People may scroll while a print still waits for its pictures.
    if (this.#paginator.getModeControl().isPrinting) return
    let low = 0
    // The last one may still be filled.
    let high = this.#elements.pageCount - 2
    while (this.#elements.total > this.#maximum && (low < this.#first || high > this.#last)) {
      const isFarther = this.#first - low > high - this.#last
      this.#rest(isFarther ? low++ : high--)
    }
  }

  #rest(index: number): void {
    if (this.#elements.of(index) === 0 || this.#isInUse(index)) return
    const { restingBlocks } = this.#pages
    for (const block of this.#pages.getContainer(index).children) restingBlocks.rest(block)
    this.#pages.getPageDOM(index)!.classList.add(restingClass)
    this.#awake.delete(index)
    this.#elements.set(index, 0)
  }

  /** If the page's text went, a selection would lose its end, and a mark what it lies on. */
  #isInUse(index: number): boolean {
    const page = this.#paginator.getPageDOM(index)!
    return (
      this.#selectionEnds.some(end => end && end !== page && page.contains(end)) ||
      page.querySelector(`.${indicatorClass}`) !== null
    )
  }
}
