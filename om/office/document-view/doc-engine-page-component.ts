import { nextTick, watch } from 'vue'
import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import type { PagesInView } from '#converter/api.ts'
import type { DocEngineConfig } from '#office/layout/viewer/doc-engine.ts'
import type { HighlightListResult } from '#office/layout/viewer/highlights/highlighter.ts'
import type { ViewerPlugin } from '#office/layout/viewer/viewer-plugin.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { RequestImageUrl } from '#office/view/plugins/image.ts'
import { PageComponent } from '#om/framework/components/page-component.ts'
import type {
  HighlightedComponent,
  HighlightOptions,
} from '#om/framework/components/use-highlight-redraw.ts'
import { type HighlightRecord, useHighlightStore } from '#om/shell/stores/highlight.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { EngineHighlights } from './engine-highlights.ts'
import './document-view.css'

/** What the worker made of the file. */
export interface DocEngineData {
  readonly content?: DocEngineConfig['doc']
  readonly comment?: DocEngineConfig['comments']
  readonly scripts: NeededScripts | undefined
  readonly requestImageUrl: RequestImageUrl
  /** Where `content` has some pages only: reads more, or the whole. Null when it can't be had. */
  readonly readMore?: () => Promise<DocEngineData | null>
  /** Has these pages read before the others, where that is possible. */
  readonly readNext?: (inView: PagesInView) => void
}

/** Whether the engine has made nodes of it, which know their sizes. */
function isRead(content: DocEngineData['content']): content is RootNode {
  return content !== undefined && 'nodeSize' in content
}

const noSize = { width: 0, height: 0 }

/** Shows a document or a presentation by its engine, which draws all pages by itself. */
export abstract class DocEnginePageComponent extends PageComponent implements HighlightedComponent {
  /** the engine's view of the item shown */
  pm: EditorView | null = null
  readonly #highlights = new EngineHighlights(() => this.getViewerPlugin())
  /** Set while only the first pages are there. */
  #readMore: DocEngineData['readMore']
  #readNext: DocEngineData['readNext']
  #hasAllPages = false

  /** the classes of the element that the engine draws into */
  protected abstract readonly viewClass: string

  protected override renderComponent(wrapper: HTMLElement): HTMLElement {
    const view = document.createElement('div')
    view.className = this.viewClass
    wrapper.append(view)
    return view
  }

  /** By the engine of the type, which has been loaded by then. */
  abstract createDocEngine(config: DocEngineConfig): EditorView

  getPmPlace(): HTMLElement {
    return this.getComponent()!
  }

  override getPageContainer(): HTMLElement {
    return this.getComponent()!
  }

  // One document

  /** `init`, by the name that all types share. */
  override initData(data: DocEngineData): void {
    this.init(data)
  }

  /** Nothing is drawn yet: the zoom has to be known first. */
  init(data: DocEngineData): void {
    this.pm = this.createDocEngine(this.getDocEngineConfig(data))
    this.pm.pauseFlush()
    // Pages turn up while they are drawn.
    this.pm.addEventListener('drawProgressive', () => {
      useViewStore().isBlank = false
      this.emit('blockRender', false)
    })
    this.#readMore = data.readMore
    this.#readNext = data.readNext
  }

  getDocEngineConfig(data: DocEngineData): DocEngineConfig {
    const { content, comment, scripts, requestImageUrl, readMore } = data
    const zoom = this.getZoomableStore()
    const highlight = useHighlightStore()
    const markerStyle = (kind: string) => ({
      markerColor: highlight.getColor(kind),
      markerClass: highlight.getClass(kind),
    })
    return {
      doc: content,
      comments: comment,
      place: this.getPmPlace(),
      pluginConfigs: {
        image: { requestImageUrl },
        copy: { untilWhole: () => (this.#hasAllPages ? null : this._renderPromise) },
        whole_selection: { isGrowing: () => !this.#hasAllPages },
        line_breaker: { scripts },
        page_decorator: { isTop: readMore !== undefined },
        scroll: {
          defaultScrollerInfo: {
            dom: this.getScrollable().scrollEl!,
            threshold: 0,
            margin: useViewStore().topInterval,
          },
        },
        zoom: { minValue: zoom.minRatio, maxValue: zoom.maxRatio, valuePrecision: false },
        viewer: {
          highlightConfig: { default: markerStyle('default'), media: markerStyle('media') },
        },
      },
    }
  }

  override cleanup(): void {
    this.cleanHighlights()
    this.pm?.destroy()
    this.pm = null
    this.#readMore = undefined
    this.#readNext = undefined
    this.#hasAllPages = false
    this.getPmPlace().replaceChildren()
    this.#setBusy(false)
    super.cleanup()
  }

  /** All pages are one block, which the engine draws in slices. The first ones may come before. */
  override async renderPage(): Promise<boolean> {
    const view = this.pm
    if (!view) return true
    this.#setBusy(true)
    useViewStore().isBlank = true
    const stopWatching = this.#readMore && this.#readNext && this.#watchView(this.#readNext)
    try {
      await Promise.all([this.#draw(view), this.#drawFirstSlice(view)])
      if (view === this.pm && this.#readMore) await this.#showRest(view)
      if (view === this.pm) this.#hasAllPages = true
    } catch (error) {
      // A view that was left while it was drawn fails, too.
      if (view === this.pm) throw error
    } finally {
      stopWatching?.()
      if (view === this.pm) this.#setBusy(false)
    }
    return true
  }

  #setBusy(isBusy: boolean): void {
    this.getPageContainer().ariaBusy = isBusy ? 'true' : null
    if (!isBusy) useViewStore().isBlank = false
    const { scrollEl } = this.getScrollable()
    // The viewer hands the wheel on only once all pages are there.
    if (isBusy) scrollEl?.addEventListener('wheel', this.handleWheel, { passive: false })
    else scrollEl?.removeEventListener('wheel', this.handleWheel)
  }

  /** By itself the engine begins with the next frame, which can show the first page already. */
  async #drawFirstSlice(view: EditorView): Promise<void> {
    // The pages' place has its size by then.
    await nextTick()
    if (view !== this.pm) return
    view.flushView(() => this.#fillsView())
  }

  #fillsView(): boolean {
    const viewer = this.getViewerPlugin()
    if (!viewer) return false
    const { topInterval, height } = useViewStore()
    const drawn = viewer.getHeightOf(viewer.getDrawnPages(), PageComponent.pageInterval)
    return topInterval + drawn >= height
  }

  async #draw(view: EditorView): Promise<void> {
    view.resumeFlush()
    view.ensureOperation().progressiveFlush = true
    await view.nextTick()
  }

  /** The pages that are there stay as they are, with all that was done there meanwhile. */
  async #showRest(view: EditorView): Promise<void> {
    while (this.#readMore) {
      const { content, comment, readMore } = (await this.#readMore()) ?? {}
      if (view !== this.pm) return
      if (!isRead(content)) throw new Error("The document can't be read to its end.")
      await view.nextTick({ mode: 'task' })
      view.setState(content, comment)
      await this.#draw(view)
      if (view !== this.pm) return
      this.#readMore = readMore
      this.#highlights.lookAgain()
    }
  }

  /** Has pages read as soon as they come into view. Gives what ends that. */
  #watchView(readNext: NonNullable<DocEngineData['readNext']>): () => void {
    const findFirst = () => this.#findPageIndex(0)
    const findLast = () => this.#findPageIndex(useViewStore().height)
    const tell = ([first, last]: [number, number]) => readNext({ first, last })
    return watch([findFirst, findLast], tell, { immediate: true })
  }

  /** `y` in px from the top of the view */
  #findPageIndex(y: number): number {
    return this.getPageAt(this.getScrollable().scrollTop + y) - 1
  }

  // Pages

  protected getViewerPlugin(): ViewerPlugin | undefined {
    return this.pm?.getPlugin('viewer')
  }

  override getPageSize() {
    return this.getViewerPlugin()?.getPageSize() ?? noSize
  }

  override getPageCount(): number {
    return this.getViewerPlugin()?.getPageCount() ?? 0
  }

  override getTotalPages(): number {
    return this.#hasAllPages || this.getViewerPlugin()?.hasAllPages ? this.getPageCount() : 0
  }

  protected override getMiddlePage(): number {
    return this.getPageAt(this.getScrollable().scrollTop + useViewStore().height / 2)
  }

  override getPageAt(y: number): number {
    const viewer = this.getViewerPlugin()
    if (!viewer) return 0
    const below = y - useViewStore().topInterval
    const page = Math.ceil(viewer.getPagesIn(below, PageComponent.pageInterval))
    // A short document ends above the middle of a high screen.
    return Math.min(Math.max(page, 1), viewer.getPageCount())
  }

  override updatePagesLocation(): void {
    this.pm?.getPlugin('zoom')?.setZoomLevel(this.getZoomRatio())
  }

  // Highlights of the host

  get highlightPromise(): Promise<HighlightListResult> | null {
    return this.#highlights.promise
  }

  updateHighlights(
    highlights: readonly HighlightRecord[] | null,
    options?: HighlightOptions,
  ): void {
    this.#highlights.update(highlights, options)
  }

  cleanHighlights(): void {
    this.#highlights.clean()
  }
}
