import type { Point } from '#common/point.ts'
import type { Size } from '#common/size.ts'
import { shownPageGap } from '#common/text/engine-measures.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { wheelZoomHandler } from '../input/wheel-zoom.ts'
import { BlockComponent } from './block-component.ts'
import { MiddleKeeper } from './middle-keeper.ts'
import { PagePinch } from './page-pinch.ts'
import type { ScrollPosition } from './scrollable.ts'
import type { ScrollableComponentConfig } from './scrollable-component.ts'
import type { ZoomOptions } from './zoomable-component.ts'
import './page-component.css'

export interface PageComponentConfig extends ScrollableComponentConfig {
  readonly onPageRender?: (complete: boolean) => void
}

/** Px at zoom 1, from the left edge of the pages, and from the top of the first one without the gaps (`getRigidAbove`) */
interface PagePoint extends Point {
  /** from 1 */
  readonly page: number
}

/** Share of the view's width, or height, that a fitted page fills. */
const fitShare = 0.95

/** Shows pages in a column, centred in the view. A block is a page, or all of them at once. */
export abstract class PageComponent<
  Config extends PageComponentConfig = PageComponentConfig,
> extends BlockComponent<Config> {
  /** px between two pages, at every zoom */
  static readonly pageInterval = shownPageGap

  readonly handleWheel = wheelZoomHandler(
    event => this.zoomIn({ pointer: { x: event.clientX, y: event.clientY } }),
    event => this.zoomOut({ pointer: { x: event.clientX, y: event.clientY } }),
  )

  /** Where the page container was placed last, in px. */
  protected _coords = { x: 0, y: 0 }

  readonly #middle = new MiddleKeeper(this.getScrollable())

  readonly #pinch = new PagePinch({
    getScrollable: () => this.getScrollable(),
    getZoomRatio: () => this.getZoomRatio(),
    calcWholeRatio: () => this.calcWholeRatio(),
    hold: point => {
      const held = this.#findPoint(point, this.#getPosition(), this.getZoomRatio())
      return (ratio, pointer) => {
        this.zoomTo(ratio, { pointer })
        return this.#bringTo(held, pointer)
      }
    },
  })

  constructor(config: Config) {
    super(config)
    if (config.onPageRender) this.on('blockRender', config.onPageRender)
    this.getZoomableStore().fitRatioGetter = () => this.calcFitRatio()
  }

  override render(wrapper: HTMLElement): void {
    if (this.getComponent()) return
    super.render(wrapper)
    const stopWaiting = this.on('blockRender', () => {
      stopWaiting()
      void this.#pinch.bind()
    })
  }

  /** Takes the data that the handler's `getInitDataConfig` gives for an item. */
  abstract initData(data: unknown): void

  /** Size of the widest page at zoom 1, in px; 0 by 0 while it is unknown. */
  abstract getPageSize(): Size
  abstract getPageCount(): number

  /** How many pages there will be; 0 while nobody knows. */
  getTotalPages(): number {
    return this.getPageCount()
  }

  /** Number of the page in the middle of the view, from 1; 0 without pages. */
  protected abstract getMiddlePage(): number
  /** Number of the page at `y`, in px of the scrolled content. */
  abstract getPageAt(y: number): number
  abstract getPageContainer(): HTMLElement

  /** Draws the pages at the store's zoom ratio. Where they stand in the view is up to `updateLocation`. */
  abstract updatePagesLocation(): void

  /** Renders the next page and gives whether all pages are there. */
  abstract renderPage(): Promise<boolean>

  /**
   * Number of the page that the view stands at, from 1; 0 without pages. Several slides fit into a phone's
   * view: at the very top it is the first that counts, at the very end the last, else the one in the middle.
   */
  getShowingPage(): number {
    const { scrollTop } = this.getScrollable()
    const pageCount = this.getPageCount()
    if (scrollTop <= 0) return Math.min(1, pageCount)
    // Asked first, because where the content ends takes a layout to know.
    const isLastInView = this.getPageAt(scrollTop + useViewStore().height) >= pageCount
    return isLastInView && this.getScrollable().isAtEnd() ? pageCount : this.getMiddlePage()
  }

  // Apps know the rendering by the names of blocks and by those of pages. A subclass says in `renderPage` how one page
  // is rendered, and overrides `_renderPages` for what goes around `renderNext`, the loop over all of them.
  renderPages(): Promise<void> {
    return this.renderBlocks()
  }

  protected _renderPages(): Promise<void> {
    return this.renderNext()
  }

  protected override _renderBlocks(): Promise<void> {
    return this._renderPages()
  }

  override renderBlock(): Promise<boolean> {
    return this.renderPage()
  }

  /** Subclasses find their page size here, if it isn't known as soon as they have their data. */
  async ensureSize(): Promise<void> {}

  /** The ratio at which the widest page fills a view of the given width. */
  calcFitRatio(size: { readonly width: number } = useViewStore()): number {
    const pageWidth = this.getPageSize().width
    if (!(pageWidth > 0)) return this.getDefaultRatio()
    const { fitLeft, fitRight } = useViewStore()
    return (fitShare * Math.max(0, size.width - fitLeft - fitRight)) / pageWidth
  }

  /** The largest ratio, up to that of fitted pages, at which a view of the given size holds a whole page. */
  calcWholeRatio(size: Size = useViewStore()): number {
    const { height } = this.getPageSize()
    const fitRatio = this.calcFitRatio(size)
    return height > 0 ? Math.min(fitRatio, (fitShare * size.height) / height) : fitRatio
  }

  /** Centres the pages even if they fit as they are: the last file's may have been of another width. */
  override zoomFit(options?: ZoomOptions): void {
    const scrollable = this.getScrollable()
    const isFollowingEnd = scrollable.isFollowingEnd()
    super.zoomFit(options)
    this.updateLocation()
    // Wider pages that turn up on the way are no reason to stop.
    if (isFollowingEnd) scrollable.scrollTo(null, Number.POSITIVE_INFINITY)
  }

  override zoomDisplay(): void {
    this.zoomFit()
  }

  /** Centres the pages again, and scrolls along so that they don't jump. */
  updateLocation(): void {
    const old = this._coords
    this._updateLocation()
    this.getScrollable().scrollBy(this._coords.x - old.x, this._coords.y - old.y)
  }

  /** Fits the pages to a view of another size, which goes on beginning with the same line. */
  refit(): void {
    const { fitCenter, topInterval } = useViewStore()
    const pointer = { x: fitCenter.x, y: topInterval }
    this.zoomFit({ pointer, scrolledTo: this.#middle.getWanted() })
  }

  /** Centres the pages in a view of another size. What was in its middle stays there. */
  followResize(size: Size, oldSize: Size): void {
    const oldX = this._coords.x
    this._updateLocation()
    this.#middle.keep(size, oldSize, this._coords.x - oldX)
  }

  /** Only centres the pages, and leaves the scrolling to the caller. */
  protected _updateLocation(): void {
    const scaledWidth = Math.round(this.getPageSize().width * this.getZoomRatio())
    const x = Math.max(0, Math.round((useViewStore().width - scaledWidth) / 2))
    this._coords = { x, y: 0 }
    const { style } = this.getPageContainer()
    style.left = `${x}px`
    style.top = '0px'
  }

  /** Keeps one point of the content in place: the one under the pointer, or in the view's centre. */
  protected override onZoomUpdate(ratio: number, oldRatio: number, options?: ZoomOptions): void {
    const pointer = options?.pointer ?? useViewStore().fitCenter
    const fixed = this.#findPoint(pointer, options?.scrolledTo ?? this.#getPosition(), oldRatio)
    this.updatePagesLocation()
    this._updateLocation()
    this.#pinch.release()
    const wanted = this.#bringTo(fixed, pointer)
    this.#middle.remember(options?.scrolledTo && wanted)
    super.onZoomUpdate(ratio, oldRatio, options)
  }

  #getPosition(): ScrollPosition {
    const { scrollLeft: left, scrollTop: top } = this.getScrollable()
    return { left, top }
  }

  /** What is at a point of the view that is scrolled to a position. */
  #findPoint(pointer: Point, { left, top }: ScrollPosition, ratio: number): PagePoint {
    const y = top + pointer.y
    const page = Math.max(1, this.getPageAt(y))
    return {
      page,
      x: (left + pointer.x - this._coords.x) / ratio,
      y: (y - this._coords.y - this.getRigidAbove(page)) / ratio,
    }
  }

  /** The px above a page that don't grow in proportion to the zoom: the gaps. */
  protected getRigidAbove(page: number): number {
    return (page - 1) * PageComponent.pageInterval + useViewStore().topInterval
  }

  /** Scrolls a point of the pages below the pointer. Gives where that is, even if the content ends before. */
  #bringTo({ page, x, y }: PagePoint, pointer: Point): ScrollPosition {
    const ratio = this.getZoomRatio()
    const left = Math.round(this._coords.x + x * ratio - pointer.x)
    const top = Math.round(this._coords.y + y * ratio + this.getRigidAbove(page) - pointer.y)
    this.getScrollable().scrollTo(left, top)
    return { left, top }
  }

  override cleanup(): void {
    super.cleanup()
    this.#pinch.release()
    // The next file begins at its top.
    this.#middle.remember({ left: 0, top: 0 })
  }
}
