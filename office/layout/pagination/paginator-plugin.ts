import { elementOf } from '#office/model/dom/tree.ts'
import { Subscription } from '#office/model/lists/handler-list.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { OfKind } from '#office/model/schema/kinds.ts'
import type { PluginSubscriptions } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { pageClass } from '#office/view/core/pm-element/element-kinds.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { DrawProgress } from '#office/view/core/view/view-events.ts'
import { BlockerManager, type PagePosition } from './blocker-manager.ts'
import { noteDrawnChanges } from './drawn-changes.ts'
import { PageBuilder } from './page-builder.ts'
import { PageManager } from './page-manager.ts'
import { getPageNote } from './page-notes.ts'
import type { Blocker, PageBlockers } from './page-store.ts'
import { PaginateContext } from './paginate-context.ts'
import { PaginationModeManager } from './pagination-mode.ts'
import { PaginatorBase } from './paginator-base.ts'
import './pagination.css'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly paginator: PaginatorPlugin
  }
}

declare module '#office/view/core/view/view-events.ts' {
  interface ViewListeners {
    /** the pages that were filled, in ascending order; none where the last ones only went */
    paginate: (pages: readonly number[]) => void
    /** true: whole pages are shown */
    paginationModeChange: (mode: boolean) => void
    pageCountChange: (count: number, old: number) => void
    /** headers, footers or the sizes of pages are other ones */
    pageLayoutChange: () => void
  }
}

export interface PaginatorOptions {
  /** only for editors: a double click between two pages doesn't change the mode */
  readonly disablePageGapClickHandler?: boolean
}

/** Lays the body of a document out on pages, whenever some of it has been drawn. */
export class PaginatorPlugin extends PaginatorBase<PaginatorOptions> {
  static override readonly pluginName: string = 'paginator'
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'geometry']

  static override get pluginSubscriptions(): PluginSubscriptions {
    return {
      paginate: new Subscription(),
      paginationModeChange: new Subscription(),
      pageCountChange: new Subscription(),
      pageLayoutChange: new Subscription(),
    }
  }

  readonly #pageControl = new PageManager(() => this.getPageCount())
  readonly #blockerControl = new BlockerManager({
    getPageContentHeight: index => this.#pageControl.getPageContentHeight(index),
    findPage: top => this.findDrawingPlace(top),
    getGeometry: () => this.pm.getPlugin('geometry'),
    relocateDrawings: () => this.pm.getPlugin('floating')?.relocateAll(),
  })
  readonly #pageBuilder: PageBuilder
  readonly #modeControl: PaginationModeManager
  #context: PaginateContext | undefined
  /** no further page will come */
  #isComplete = false

  constructor(view: EditorView, options: PaginatorOptions) {
    super(view, options)
    this.#pageControl.update(this.#createFullContext())
    this.#pageBuilder = new PageBuilder(this)
    this.#modeControl = new PaginationModeManager(this)
  }

  /** As if all that matters to the sizes of pages had changed. */
  #createFullContext(): PaginateContext {
    const { doc } = this.pm
    const context = this.createPaginateContext(doc)
    context.update_doc = doc
    context.update_page_decorate = doc.getContent().find(child => child.is('PageDecorate'))
    context.update_decorators = context.update_page_decorate?.getContent() ?? []
    return context
  }

  override bindEvents(): void {
    const view = this.pm
    const draw = view.getPlugin('draw')!
    this.bindEvent(view, 'startDraw', this.onStartDraw, this)
    // Before the indicators, which are placed again after this event.
    this.bindEvent(view, 'paginationModeChange', this.updateIndicatorWrapperOffsets, this, {
      priority: 100,
    })
    noteDrawnChanges(this, draw)

    const input = view.getPlugin('input:editor')
    if (input && !this.options.disablePageGapClickHandler) {
      this.bindEvent(input, 'doubleClick', this.onDoubleClick, this)
    }
  }

  override getPageControl(): PageManager {
    return this.#pageControl
  }

  getBlockerControl(): BlockerManager {
    return this.#blockerControl
  }

  /** what fills the pages */
  getPaginator(): PageBuilder {
    return this.#pageBuilder
  }

  getModeControl(): PaginationModeManager {
    return this.#modeControl
  }

  // The changes of one drawing, which `noteDrawnChanges` fills in

  createPaginateContext(doc: Node, oldDoc?: Node): PaginateContext {
    return new PaginateContext(doc, oldDoc)
  }

  /** There is one while the document is being drawn. */
  getPaginateContext(): PaginateContext {
    if (!this.#context) throw new Error('Context does not exist.')
    return this.#context
  }

  onStartDraw(doc: RootNode, oldDoc: RootNode): void {
    this.#context = this.createPaginateContext(doc, oldDoc)
    this.#isComplete = false
    this.#pageBuilder.putFootnotesBack(this.#context)
  }

  /** Lays out what a slice of the drawing brought, before the next one. */
  *fillPages({ first, last }: DrawProgress, canPause: () => boolean): Generator<void, void> {
    const context = this.getPaginateContext()
    if (first) {
      this.#pageControl.update(context)
      this.updateIndicatorWrapperOffsets()
      this.#blockerControl.update(context)
    }
    context.hasMore = !last
    yield* this.#pageBuilder.paginateInSteps(context, canPause)
    if (last) this.#showDrawingsBelowText(context)
    context.reset()
    if (last) this.#context = undefined
  }

  /** Files say on which page a drawing is, and the text may take fewer pages here. */
  #showDrawingsBelowText(context: PaginateContext): void {
    this.#isComplete = true
    const count = this.getPageCount()
    if (!this.#blockerControl.reachesOver(count)) return
    this.#pageBuilder.ensurePageDOM(count)
    this.#blockerControl.relocateBeyond(context, count)
    this.#pageBuilder.showEmptyPage(context)
  }

  findEditArea(): OfKind<Node, 'EditArea'> | null {
    return this.pm.doc.queryChildNode('EditArea')
  }

  /** What marks places in the text counts from the first page's text. */
  updateIndicatorWrapperOffsets(): void {
    const area = this.findEditArea()
    if (!area?.dom) return
    const wrapper = area.type.getIndicatorWrapperDOM(area.dom)
    const { left, top } = this.isPaginatedMode()
      ? this.#pageControl.getPagePadding(0)
      : this.#pageControl.getPageSettingPadding(0)
    const { style } = wrapper as HTMLElement
    style.left = `${left}px`
    style.top = `${top}px`
  }

  onDoubleClick({ target }: { readonly target: EventTarget | null }): void {
    const isGap = (target as Element | null)?.classList.contains(
      'orli-o-doc-pm-edit-area-page-container',
    )
    if (isGap) this.setPaginationMode()
  }

  // Mode

  setPaginationMode(mode?: boolean): void {
    this.#modeControl.setPaginationMode(mode)
  }

  override isPaginatedMode(): boolean {
    return this.#modeControl.isPaginatedMode()
  }

  // Pages

  override getPageCount(): number {
    // The constructor sizes the pages before there is a builder.
    return this.#pageBuilder?.getPageCount() ?? 0
  }

  override getPageDOM(index: number): Element | undefined {
    return this.#pageBuilder.getPageDOM(index)
  }

  /** The page that shows the node. Floating drawings are drawn elsewhere, and shown on a page by a copy. */
  findResidingPageDOM(node: globalThis.Node): Element | undefined {
    const element = elementOf(node)
    // Null for what is drawn elsewhere but belongs to no drawing: it is on no page.
    const drawing = element?.closest('[orli_invisible]')
      ? element.closest('.orli-o-doc-pm-drawing')
      : undefined
    if (drawing === undefined) return element?.closest(`.${pageClass}`) ?? undefined
    const blocker = this.getBlocker(drawing?.getAttribute('orligraph') ?? '')
    return blocker && this.getPageDOM(blocker.page_index)
  }

  /** −1 when the node is on no page. */
  findResidingPageIndex(node: globalThis.Node): number {
    const page = this.findResidingPageDOM(node)
    return page ? (getPageNote(page, 'page_index') ?? -1) : -1
  }

  /**
   * The page that shows the height, which counts from the view's top at zoom 1. Pages are asked where they are: the gaps
   * between them are larger on the screen than layout counts, and aren't zoomed.
   */
  pageAtShownTop(top: number): PagePosition {
    const zoom = this.pm.getPlugin('zoom')?.getZoomValue() ?? 1
    const origin = this.pm.wrapper.getBoundingClientRect().top
    const topOf = (index: number) =>
      (this.getPageDOM(index)!.getBoundingClientRect().top - origin) / zoom
    let low = 0
    let high = this.getPageCount() - 1
    while (low < high) {
      const middle = Math.ceil((low + high) / 2)
      if (topOf(middle) <= top) low = middle
      else high = middle - 1
    }
    return { index: low, inner: top - topOf(low) }
  }

  /** The element of its footnotes, and px from the top of its content to the first of them. */
  getFootOf(index: number): { readonly element: Element; readonly top: number } | undefined {
    const element = this.#pageBuilder.footnotes.footOf(index)
    const page = this.getPageDOM(index)
    if (!element || !page) return undefined
    const bottom = getPageNote(page, 'page_content_height') ?? 0
    const height = [...element.children].reduce((sum, block) => sum + heightOf(block), 0)
    return { element, top: bottom - height }
  }

  // Floating drawings

  /** Drawings below the text share the last page. */
  findDrawingPlace(top: number): PagePosition {
    const place = this.pageIndexFromTop(top, false)
    const last = this.getPageCount() - 1
    return this.#isComplete && place.index > last ? { ...place, index: last } : place
  }

  getBlocker(id: string): Blocker | undefined {
    return this.#blockerControl.getBlocker(id)
  }

  /** `getBlocker` by another name, for apps */
  getBlockerObj(id: string): Blocker | undefined {
    return this.getBlocker(id)
  }

  getPageBlocker(index: number): PageBlockers | undefined {
    return this.#blockerControl.getPageBlocker(index)
  }

  /** `getPageBlocker` by another name, for apps */
  getPageObj(index: number): PageBlockers | undefined {
    return this.getPageBlocker(index)
  }
}
