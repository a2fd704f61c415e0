import type { Size } from '#common/size.ts'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import type { PageComponent } from '../components/page-component.ts'
import type { PageStore } from '../stores/type-stores.ts'
import { ScrollViewHandler } from './scroll-view-handler.ts'

/** Shows documents made of pages: fits them to the view's width, then has them drawn. */
export abstract class PageViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
  Component extends PageComponent = PageComponent,
> extends ScrollViewHandler<Item, Preview, Component> {
  abstract getPageStore(): PageStore

  getPageView(): Component | null {
    return this.getItemView()
  }

  protected override async _switchStatePreview(
    id: number,
    item: Item,
    preview: Preview,
  ): Promise<boolean> {
    const view = await this.#fitPages(id, item, preview)
    if (!view) return false
    const shown = super._switchStatePreview(id, item, preview)
    const rendered = view.renderPages()
    this.getPageStore().refreshByComponent(view)
    const [result] = await Promise.all([shown, rendered])
    return result
  }

  /** Refits only pages that filled the old width or height; a zoom that the user chose stays. */
  protected override _onResize(size: Size, oldSize: Size): void {
    const view = this.getPageView()
    if (!view || size.width === oldSize.width) return
    const fitted = [view.calcFitRatio(oldSize), view.calcWholeRatio(oldSize)]
    if (fitted.some(ratio => view.isZoomRatioSame(ratio))) view.refit()
    else view.followResize(size, oldSize)
  }

  /** Gives null when the user has moved on meanwhile: the view may hold another item by then. */
  async #fitPages(id: number, item: Item, preview: Preview): Promise<Component | null> {
    try {
      const view = await this.ensureItemView()
      if (this.getActiveId() !== id) return null
      view.initData(this.getInitDataConfig(item, preview))
      await view.ensureSize()
      if (this.getActiveId() !== id) return null
      view.zoomFit()
      return view
    } catch (error) {
      // Apps are promised this line, though the step that fails by this error reports it once more.
      console.error('Uncaught error', error)
      throw error
    }
  }
}
