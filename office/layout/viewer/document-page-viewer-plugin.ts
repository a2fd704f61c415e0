import type { Size } from '#common/size.ts'
import type { Point } from '#office/drawing/math/point.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { pageState } from '#office/schema/node-state.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { getPageNote } from '../pagination/page-notes.ts'
import { findElementAt } from './element-at-height.ts'
import { PageColumn } from './page-column.ts'
import { type HighlightsModule, ViewerPlugin } from './viewer-plugin.ts'

/** Of documents whose pages have several sizes */
const columnClass = 'orli-o-doc-pm-page-column'

const noSize: Size = { width: 0, height: 0 }

/** Shows the pages of a document at the zoom. */
export class DocumentPageViewerPlugin extends ViewerPlugin {
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'shape', 'paginator']

  readonly #pages = this.pm.getPlugin('paginator')!
  readonly #sections = this.#pages.getPageControl().sections
  readonly #column = new PageColumn(() =>
    Array.from({ length: this.getPageCount() }, (_, index) => this.#sizeOnScreen(index).height),
  )

  override bindEvents(): void {
    super.bindEvents()
    const { draw, pm: view } = this
    this.bindEvent(draw, 'afterChildRender', this.onDrawingDrawAfterChildRender, this, {
      checker: 'Drawing',
    })
    this.bindEvent(view, 'transformClientCoords', this.onTransformClientCoords, this)
    if (!view.getPlugin('zoom')) return
    this.bindEvent(draw, 'afterRender', this.onPageDrawAfterRender, this, { checker: 'Page' })
    // Before other plugins, which look at what is in view after these events.
    this.bindEvent(view, 'paginate', this.onPaginate, this, { priority: 50 })
    this.bindEvent(view, 'zoomValueChange', this.onZoomValueChange, this)
  }

  override getPageSize(): Size {
    return pageState(this.pm.doc).page_size ?? noSize
  }

  override getHeightOf(pages: number, gap: number): number {
    return this.#sections.hasPapers
      ? this.#column.heightOf(pages, gap)
      : super.getHeightOf(pages, gap)
  }

  override getPagesIn(height: number, gap: number): number {
    return this.#sections.hasPapers
      ? this.#column.pagesIn(height, gap)
      : super.getPagesIn(height, gap)
  }

  override getPageCount(): number {
    return this.#pages.getPageCount()
  }

  override getDrawnPages(): number {
    const last = this.getPageCount() - 1
    return last < 0 ? 0 : last + this.#pages.getFilledShare(last)
  }

  protected override loadHighlights(): Promise<HighlightsModule> {
    return import('./highlights/document-highlights.ts')
  }

  onPageDrawAfterRender(_page: Node, element: Element, pass: DomRenderPass): void {
    if (pass.isTarget('viewer') || pass.isTarget('general')) this.updatePageSize(element)
  }

  /** Which paper a page has is only known once it is filled. */
  onPaginate(pages: readonly number[]): void {
    if (!this.#sections.hasPapers) return
    this.#placeColumn()
    for (const index of pages) this.updatePageSize(this.#pages.getPageDOM(index)!)
  }

  /** As wide as a usual page, even while there is none. */
  #placeColumn(): void {
    this.#column.forget()
    const { classList, style } = this.pm.content
    classList.add(columnClass)
    style.minWidth = `${this.getClientPageSize().width}px`
  }

  onZoomValueChange(): void {
    if (this.#sections.hasPapers) this.#placeColumn()
    const count = this.getPageCount()
    for (let index = 0; index < count; index++) {
      const page = this.#pages.getPageDOM(index)
      if (page) this.updatePageSize(page)
    }
    // Compressed pages are only as high as their content.
    if (!this.#pages.isPaginatedMode()) this.#pages.getModeControl()._setPaginationMode(false)
  }

  /** The page takes the room that it has on the screen; what is in it keeps its own measures. */
  updatePageSize(page: Node | Element): void {
    const element = this.draw.getDom(page) as HTMLElement | undefined
    if (!element) return
    const index = getPageNote(element, 'page_index')
    setSize(element, this.#sizeOnScreen(index))
    const body = element.firstElementChild as HTMLElement | null
    if (!body) return
    setSize(body, this.#sizeOf(index))
    body.style.transform = `scale(${this.#zoomOf(index)})`
    body.style.transformOrigin = '0 0'
  }

  /** A page that was just made has no index yet, and counts as a usual one. */
  #sizeOf(index: number | undefined): Size {
    return this.#sections.hasPapers && index !== undefined
      ? this.#pages.getPageControl().getPageSize(index)
      : this.getPageSize()
  }

  #sizeOnScreen(index: number | undefined): Size {
    const { width, height } = this.#sizeOf(index)
    const zoom = this.#zoomOf(index)
    return { width: Math.round(width * zoom), height: Math.round(height * zoom) }
  }

  /** The view fits the usual pages: wider ones are shown smaller, and nobody has to scroll to their sides. */
  #zoomOf(index: number | undefined): number {
    const zoom = this.getZoomValue()
    if (!this.#sections.hasPapers) return zoom
    return zoom * Math.min(1, this.getPageSize().width / this.#sizeOf(index).width)
  }

  #zoomAt(y: number): number {
    const find = () => findElementAt(y, this.getPageCount(), at => this.#pages.getPageDOM(at)!)
    return this.#zoomOf(this.#sections.hasPapers ? find() : undefined)
  }

  /** To px in the editor, from its corner and at zoom 1. */
  onTransformClientCoords({ x, y }: Point, $editor?: ResolvedPos): Point {
    const zoom = this.#zoomAt(y)
    const { left, top } = this.#findOrigin($editor)
    return { x: (x - left) / zoom, y: (y - top) / zoom }
  }

  #findOrigin($editor: ResolvedPos | undefined): { readonly left: number; readonly top: number } {
    const editor = $editor?.self
    if (editor?.is('ContentEditable') && !editor.is('EditArea')) {
      const element = this.draw.getDrawnDom(editor)
      const origin = element && (editor.type.getIndicatorWrapperDOM(element) ?? element)
      if (origin) return origin.getBoundingClientRect()
    }
    const { left, top } = this.pm.wrapper.getBoundingClientRect()
    if (!editor) return { left, top }
    const padding = this.#pages.getPagePadding(0)
    const zoom = this.getZoomValue()
    return { left: left + padding.left * zoom, top: top + padding.top * zoom }
  }

  /** Drawings lie over text that can be selected and links that can be followed. */
  onDrawingDrawAfterChildRender(_drawing: Node, element: Element, pass: DomRenderPass): void {
    if (!pass.isTarget('viewer')) return
    ;(element as HTMLElement).style.pointerEvents = 'none'
    const touchable = element.firstElementChild?.querySelectorAll('[pointer-events]') ?? []
    for (const part of touchable) part.removeAttribute('pointer-events')
  }
}

function setSize({ style }: HTMLElement, { width, height }: Size): void {
  style.width = `${width}px`
  style.height = `${height}px`
}
