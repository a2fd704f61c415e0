import { watch } from 'vue'
import type { Size } from '#common/size.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import type { Scrollable, ScrollPosition } from './scrollable.ts'

/**
 * Keeps in the middle of a view what is there when its size changes. Who turns a phone and turns it back is where they
 * were, even if the content ended too early for that meanwhile.
 */
export class MiddleKeeper {
  /** Where the view was scrolled to, or would have been if the content hadn't ended. */
  #wanted: ScrollPosition = { left: 0, top: 0 }

  constructor(private readonly scrollable: Scrollable) {
    const follow = (): void => {
      if (this.#hasKnownSize()) this.remember()
    }
    watch([() => scrollable.scrollLeft, () => scrollable.scrollTop], follow, { flush: 'sync' })
  }

  getWanted(): ScrollPosition {
    return this.#wanted
  }

  /**
   * From now on, keeps what is in the middle of the view. A `wanted` position says where the view would be scrolled to if the
   * content hadn't ended before.
   */
  remember(wanted?: ScrollPosition): void {
    const { scrollLeft, scrollTop } = this.scrollable
    this.#wanted = wanted ?? { left: scrollLeft, top: scrollTop }
  }

  /** Scrolls the view, which has its new size. `movedBy` is how far the content has moved to the right. */
  keep(size: Size, oldSize: Size, movedBy: number): void {
    const left = this.#wanted.left + movedBy + (oldSize.width - size.width) / 2
    const top = this.#wanted.top + (oldSize.height - size.height) / 2
    const isFollowingEnd = this.scrollable.isFollowingEnd()
    this.scrollable.scrollTo(left, isFollowingEnd ? Number.POSITIVE_INFINITY : top)
    // Only now: scrolling has run `follow` at once, which notes where the content ended.
    this.#wanted = { left, top }
  }

  /** A view that has become larger may have been scrolled back by the browser before anybody hears of its size. */
  #hasKnownSize(): boolean {
    const { scrollEl } = this.scrollable
    const { width, height } = useViewStore()
    return scrollEl?.offsetWidth === width && scrollEl.offsetHeight === height
  }
}
