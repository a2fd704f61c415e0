import type { Node } from '#office/model/nodes/node.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import type { DrawProgress } from '#office/view/core/view/view-events.ts'
import { NearElements } from '#office/view/plugins/near-elements.ts'
import { PageDecoratorPlugin } from './page-decorator-plugin.ts'

/** These get their headers and footers at once, before the browser tells which pages are near the view. */
const firstPages = 3

/**
 * Pages get their copies of headers, footers and page numbers when they come near the view: a document may have thousands of
 * pages, and much in its header.
 */
export class ViewerPageDecoratorPlugin extends PageDecoratorPlugin {
  static override readonly pluginName = 'page_decorator_viewer'
  static override readonly pluginDependency: readonly PluginName[] = [
    ...PageDecoratorPlugin.pluginDependency,
    'scroll',
  ]

  /** Any page may show an old header or footer, not only those that the paginator fills next. */
  #areAllDirty = true
  readonly #near = new NearElements(
    this.pm.getPlugin('scroll')!.getDefaultScrollerInfo().dom,
    page => {
      const index = this.paginator.findResidingPageIndex(page)
      this.syncPages(index, index)
    },
  )

  override bindEvents(): void {
    super.bindEvents()
    const view = this.pm
    this.bindEvent(view, 'paginate', this.onPaginate, this)
    this.bindEvent(view, 'pageLayoutChange', this.onPageLayoutChange, this)
    this.bindEvent(view, 'paginationModeChange', this.#syncDirty, this)
    // Printing takes whole pages, of which some may never have been shown.
    this.bindEvent(view, 'beforePrint', () => this.syncAll())
    this.monStopper(() => this.#near.disconnect())
    // After the paginator. When a header changes and stays as high, no page is filled, and `paginate` isn't dispatched.
    this.bindEvent(view, 'drawProgressive', this.onDrawProgressive, this, { priority: -100 })
  }

  override syncPage(index: number): void {
    const page = this.paginator.getPageDOM(index)
    if (!page) return
    const { isPrinting } = this.paginator.getModeControl()
    const isShown = index < firstPages || isPrinting || this.#near.has(page)
    super.syncPage(index, isShown)
    if (!isShown) this.#near.watch(page)
  }

  override advanceDecoratorVersion(decorator: Node): boolean {
    this.#areAllDirty = true
    return super.advanceDecoratorVersion(decorator)
  }

  onPageLayoutChange(): void {
    this.#areAllDirty = true
  }

  onPaginate(pages: readonly number[]): void {
    if (this.#areAllDirty) this.#syncDirty()
    else this.syncPages(pages[0] ?? 0, pages.at(-1) ?? -1)
  }

  onDrawProgressive(_doc: Node, _oldDoc: Node, { last }: DrawProgress): void {
    if (!last) return
    const isRecounted = this.updatePageCount()
    this.references.fill(this.pm.content)
    if (isRecounted || this.#areAllDirty) this.#syncDirty()
  }

  #syncDirty(): void {
    this.syncAll()
    // Without pagination, that has changed nothing.
    this.#areAllDirty = !this.paginator.isPaginatedMode()
  }
}
