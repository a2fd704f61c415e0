/*
 * Checks how a column of pages is fitted, zoomed, scrolled, squeezed and rendered, in a real
 * scrolling element. `Pages` is a small `PageComponent` whose pages are only a container of the
 * right height, so that each expected position can be worked out by hand. The stores are shared by
 * the tests, while each test gets a new component. Wherever the size changes, the element, the
 * view store and the component have to hear of it in this order.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { shallowRef } from 'vue'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { createEventBus } from '#om/shell/viewer/event-bus.ts'
import { ViewContext } from '#om/shell/viewer/view-context.ts'
import { PageViewHandler } from '../handlers/page-view-handler.ts'
import { createTypeStores } from '../stores/type-stores.ts'
import { paperZoomConfig } from '../stores/zoom-steps.ts'
import { PageComponent } from './page-component.ts'
import { useScrollable } from './scrollable.ts'

// The gesture library looks once, when it loads, whether there is a touch screen.
vi.hoisted(() => {
  // Assigning even null makes the property exist, and `vi.hoisted` runs this before the imports.
  window.ontouchstart = null
})

const stores = createTypeStores<Pages>('test', paperZoomConfig)

/** Pages of 800 by 1000 px, one below the other. */
class Pages extends PageComponent {
  pageCount = 0
  rendered = 0
  private readonly container = document.createElement('div')

  protected renderComponent(wrapper: HTMLElement): HTMLElement {
    this.container.style.position = 'absolute'
    wrapper.append(this.container)
    return this.container
  }

  initData(pageCount: number): void {
    this.pageCount = pageCount
    this.rendered = 0
  }

  getZoomableStore() {
    return stores.useZoomableStore()
  }

  getPageSize() {
    return { width: 800, height: 1000 }
  }

  getPageCount() {
    return this.pageCount
  }

  protected getMiddlePage() {
    return this.getPageAt(this.getScrollable().scrollTop + useViewStore().height / 2)
  }

  /**
   * Reads the height that was drawn last, so it answers for the old zoom until
   * `updatePagesLocation` has run. With 5 pages in 5,100 px, y = 1,120 gives 1.098, rounded up to
   * page 2. At y = 0 it gives 0.
   */
  getPageAt(y: number) {
    return Math.ceil((y * this.pageCount) / Number.parseFloat(this.container.style.height))
  }

  getPageContainer() {
    return this.container
  }

  updatePagesLocation(): void {
    this.container.style.width = `${800 * this.getZoomRatio()}px`
    // The gap of 20 px below each page doesn't grow: at zoom 1.5, five pages take 5 * 1,520 =
    // 7,600 px.
    this.container.style.height = `${this.pageCount * (1000 * this.getZoomRatio() + 20)}px`
  }

  async renderPage(): Promise<boolean> {
    // Counted so that a test can tell how far the loop came before it stopped.
    this.rendered += 1
    this.updatePagesLocation()
    return this.rendered >= this.pageCount
  }
}

class PagesHandler extends PageViewHandler<BaseItem, number, Pages> {
  getComponentStore = stores.useComponentStore
  getPageStore = stores.usePageStore
  getInitDataConfig = (_item: BaseItem, pageCount: number) => pageCount
}

describe('pages in the view', () => {
  const view = useViewStore()
  const wrapper = document.createElement('div')
  const scrollable = useScrollable(shallowRef(wrapper))
  let pages: Pages

  beforeEach(() => {
    // Has the same size as the view store gets below. `MiddleKeeper` notes a scroll position only
    // while the two agree.
    wrapper.style.cssText =
      'position: fixed; inset: 0 auto auto 0; width: 1000px; height: 500px; overflow: auto'
    useConfigStore().init({ rootEl: wrapper, hideHeader: true })
    view.updateSize({ width: 1000, height: 500 })
    document.body.append(wrapper)
    // Gets no `wrapper` and is rendered separately, because `container` is a field of the subclass
    // and doesn't exist yet while the base constructor runs.
    pages = new Pages({ scrollable })
    pages.render(wrapper)
    pages.initData(5)
    pages.updatePagesLocation()
    pages.updateLocation()
  })

  afterEach(() => {
    pages.cleanup()
    wrapper.replaceChildren()
    wrapper.remove()
  })

  it('fit 95 % of its width', () => {
    pages.zoomFit()
    // 0.95 * 1,000 / 800. The page is then 950 px wide, which leaves 25 px on either side.
    expect(pages.getZoomRatio()).toBe(1.1875)
    expect(pages.getPageContainer().style.left).toBe('25px')
  })

  it('never start left of it', () => {
    pages.zoomTo(2)
    // Centring 1,600 px in 1,000 would give -300, where nobody could scroll to.
    expect(pages.getPageContainer().style.left).toBe('0px')
  })

  it('keep the point under the pointer in place while they grow', () => {
    // The page starts at 100, so the pointer is 500 px from its left edge and 440 px from its top.
    scrollable.scrollTo(0, 300)
    pages.zoomTo(1.5, { pointer: { x: 600, y: 140 } })
    // The page starts at 0 now, and the same point of it is at 750, 660.
    expect([scrollable.scrollLeft, scrollable.scrollTop]).toEqual([150, 520])
  })

  it('keep it in place below room that the host wants at the top', () => {
    // The 40 px belong to what `getRigidAbove` leaves out of the zoom, like the gaps.
    useConfigStore().init({ rootEl: wrapper, hideHeader: true, extraTop: 40 })
    scrollable.scrollTo(0, 300)
    pages.zoomTo(1.5, { pointer: { x: 600, y: 140 } })
    useConfigStore().init({ rootEl: wrapper, hideHeader: true })
    // 400 px from the top of the page, which begins at 40
    expect(scrollable.scrollTop).toBe(40 + 1.5 * 400 - 140)
  })

  it('keep it in place on pages further below, though the gaps between them stay as they are', () => {
    // 100 px from the top of the second page, which starts at 1020
    scrollable.scrollTo(0, 1000)
    pages.zoomTo(2, { pointer: { x: 100, y: 120 } })
    // Scaling the whole 1,120 px, gap included, would end 20 px too far down.
    expect(scrollable.scrollTop).toBe(2020 + 2 * 100 - 120)
  })

  it.each<[string, number, number]>([
    ['if all of a page is in view meanwhile', 1, 300],
    ['near the end of the last page', 2, 9_600],
  ])(
    'are back where they were when a phone is turned and turned back, %s',
    async (_, zoom, top) => {
      const turn = async (width: number, height: number) => {
        const old = { width: view.width, height: view.height }
        Object.assign(wrapper.style, { width: `${width}px`, height: `${height}px` })
        // By then the browser may have scrolled back and told so.
        scrollable.scrollBy(0, 0)
        // Comes after the new style and the scrolling, so that `MiddleKeeper` still sees two
        // different sizes and doesn't take the place the browser fell back to for the wanted one.
        // `followResize` needs the new width in the store to centre the pages.
        view.updateSize({ width, height })
        pages.followResize({ width, height }, old)
      }
      const place = () => [scrollable.scrollLeft, scrollable.scrollTop]
      await turn(400, 800)
      pages.zoomTo(zoom)
      scrollable.scrollTo(350, top)
      // Read back, since 9,600 lies past the end of the 10,100 px of pages and the browser stops
      // earlier.
      const before = place()
      await turn(1000, 400)
      expect(place()[1]).toBe(before[1]! + 200)
      // At zoom 1 the wide view can't scroll sideways, but the wanted left is kept as 350 + 100 -
      // 300 = 150. Turning back gives 150 - 100 + 300 = 350 again.
      await turn(400, 800)
      expect(place()).toEqual(before)
    },
  )

  it('are back at the very end, too, when they fit the view of a phone that is turned', () => {
    const turn = (width: number, height: number) => {
      Object.assign(wrapper.style, { width: `${width}px`, height: `${height}px` })
      scrollable.scrollBy(0, 0)
      view.updateSize({ width, height })
      pages.refit()
    }
    turn(1000, 400)
    scrollable.scrollTo(0, 5 * (1187.5 + 20) - 400)
    const top = scrollable.scrollTop
    turn(400, 800)
    expect(scrollable.isAtEnd()).toBe(true)
    turn(1000, 400)
    // In the narrow view the wanted top is about 2,303, though the content ends at 1,675. It leads
    // back to about 5,637 at the old ratio, give or take the rounding.
    expect(Math.abs(scrollable.scrollTop - top)).toBeLessThanOrEqual(1)
  })

  it.each([
    // What is 300 px below the top of the view is then a tenth as far below the first page, but for the gaps.
    ['at the top', 0, 270],
    ['further down', 900, 144],
    ['at the end', 1970, 1],
  ])(
    'stay between the fingers that squeeze them, and are back where they were, %s',
    async (_, top, squeezedTop) => {
      const touch = (type: string, ...places: readonly number[]) => {
        const touches = places.map(
          (clientY, identifier) =>
            new Touch({ identifier, target: wrapper, clientX: 500, clientY }),
        )
        const event = { touches, targetTouches: touches, changedTouches: touches, bubbles: true }
        wrapper.dispatchEvent(new TouchEvent(type, event))
      }
      const getTop = () => pages.getPageContainer().getBoundingClientRect().top
      await pages.renderPages()
      const ratio = pages.calcWholeRatio()
      pages.zoomTo(ratio)
      scrollable.scrollTo(0, top)
      // Repeats the whole gesture, because the pinch is bound only after the first `blockRender`
      // and possibly not at once. The fingers go from 400 px apart to 40, around the same middle
      // at 300.
      await expect
        .poll(() => {
          touch('touchstart', 100, 500)
          touch('touchmove', 280, 320)
          return pages.getZoomRatio()
        })
        .toBeCloseTo(0.1 * ratio)
      // For 900: the point at 1,200 is on page 3, below 40 px of gaps. The other 1,160 px shrink
      // to 116, so it is 156 px down the pages, which start at 300 - 156 = 144.
      expect(getTop()).toBe(squeezedTop)
      touch('touchend')
      await expect.poll(() => pages.getZoomRatio()).toBe(ratio)
      expect([scrollable.scrollTop, getTop()]).toEqual([top, 0 - top])
    },
  )

  it('count from the first at the very top to the last at the very end', () => {
    // Each takes 120 px: four fit into the view.
    pages.zoomTo(0.1)
    const shown = [0, 1, 50, 100].map(top => {
      scrollable.scrollTo(0, top)
      return pages.getShowingPage()
    })
    // At 1 the middle of the view is at 251, on page 3. At 100 it is still on page 3, but the
    // content has ended, so the last page counts.
    expect(shown).toEqual([1, 3, 3, 5])
  })

  it('are rendered one by one, and no further once their file is left', async () => {
    const rendering = pages.renderPages()
    expect(pages.renderPages()).toBe(rendering)
    pages.cleanup()
    await rendering
    // The first page is begun within the call of `renderPages`. `cleanup` then changes the run,
    // and the loop stops after that page.
    expect(pages.rendered).toBe(1)
  })

  it('refit a new width only when they fitted the old one', async () => {
    const handler = new PagesHandler(new ViewContext(createEventBus()))
    stores.useComponentStore().setView(pages)
    const { BaseItem } = await import('#om/shell/items/base-item.ts')
    const item = new BaseItem({ id: 1, name: 'a', size: 1, requestUrl: '/a' })
    // Answers without a request. `getInitDataConfig` passes the 3 on as the page count.
    item.handlePreview = async () => 3
    handler.activate(item)
    await expect.poll(() => item.getState()).toBe(ItemState.SUCCESS)
    expect(pages.rendered).toBe(3)
    expect(stores.usePageStore()).toMatchObject({ currentPage: 1, totalPage: 3 })

    const resizeTo = (width: number, height: number) => {
      // Copied first, because `updateSize` changes the store's own values.
      const old = { width: view.width, height: view.height }
      view.updateSize({ width, height })
      handler.onResize({ width, height }, old)
    }
    resizeTo(2000, 500)
    expect(pages.getZoomRatio()).toBe(2.375)
    resizeTo(2000, 900)
    expect(pages.getZoomRatio()).toBe(2.375)
    // All of a page is in view.
    pages.zoomTo(pages.calcWholeRatio())
    // 0.95 * 900 / 1,000, limited by the height. In the view of 900 by 2,000 the width is the
    // limit: 0.95 * 900 / 800 = 1.06875.
    expect(pages.getZoomRatio()).toBe(0.855)
    resizeTo(900, 2000)
    expect(pages.getZoomRatio()).toBe(1.06875)
    resizeTo(2000, 900)
    pages.zoomTo(1)
    resizeTo(1000, 900)
    // 1 is neither the fitted nor the whole ratio of the old view, so the pages are only centred
    // again: (1,000 - 800) / 2 = 100.
    expect(pages.getZoomRatio()).toBe(1)
    expect(pages.getPageContainer().style.left).toBe('100px')
    handler.deactivate()
  })
})
