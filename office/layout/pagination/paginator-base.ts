import type { PagePosition } from './blocker-manager.ts'
import { type ModeOptions, type PageOptions, PaginatorSizes } from './paginator-sizes.ts'

export interface WalkOptions extends ModeOptions {
  /** the page whose top the position counts from */
  readonly start?: number
  /** goes no further than the last page */
  readonly bound?: boolean
}

/**
 * Positions in a paginated document count in two ways, both in px. In the content, the content areas of all
 * pages stand one below the other with nothing between them. In the view, whole pages do, with a gap after
 * each; or, compressed, as much of each page as has content.
 */
export abstract class PaginatorBase<
  Options extends object = object,
> extends PaginatorSizes<Options> {
  /** the tops of pages that aren't equally high, worked out when somebody asks */
  readonly #unevenTops = new Map<boolean, readonly number[]>()

  /** After the pages' content changed. */
  updatePageOffsetHeightSum(): void {
    this.#unevenTops.clear()
  }

  /**
   * The page that the position is on, which may lie past the last one unless `bound` is set. The position counts in the view, or
   * in the content if `view` is false; so it does in the other methods.
   */
  pageIndexFromTop(top: number, view: boolean, options: WalkOptions = {}): PagePosition {
    const { start = 0, bound = false } = options
    const found = this.#isUneven(view, options)
      ? this.#findUnevenPage(top, start, options)
      : this.#findRegularPage(top, start, view, options)
    const last = this.getPageCount() - 1
    if (!bound || found.index <= last || last < start) return found
    const skipped =
      this.topFromPageIndex(last, view, options) - this.topFromPageIndex(start, view, options)
    return { index: last, inner: top - skipped }
  }

  /**
   * After the cover, heights repeat every two pages: no walk over as many pages as a file may claim. Those of sections
   * may not, but only floating drawings count in the content, which documents with sections don't have.
   */
  #findRegularPage(top: number, start: number, view: boolean, options: ModeOptions): PagePosition {
    let index = start
    let inner = top
    const heightAt = (page: number) => this.getPageOffsetHeight(page, view, options)
    if (inner < heightAt(index)) return { index, inner }
    inner -= heightAt(index)
    index++
    const pair = heightAt(index) + heightAt(index + 1)
    const pairs = Math.floor(inner / pair)
    index += 2 * pairs
    inner -= pairs * pair
    if (inner < heightAt(index)) return { index, inner }
    return { index: index + 1, inner: inner - heightAt(index) }
  }

  #findUnevenPage(top: number, start: number, options: ModeOptions): PagePosition {
    const count = this.getPageCount()
    let index = start
    let inner = top
    for (; index < count; index++) {
      const height = this.getPageOffsetHeight(index, true, options)
      if (inner < height) break
      inner -= height
    }
    return { index, inner }
  }

  /** Where the page begins in the view. */
  getPageOffsets(index: number, { clampIndex, forcePaginated }: PageOptions = {}) {
    const page = this.resolveIndex(index, clampIndex)
    const options = { forcePaginated, bound: clampIndex }
    return { x: 0, y: this.topFromPageIndex(page, true, options) }
  }

  /**
   * The number of pages stands for the end of the last one, and `bound` goes no further than that. Not a number for a page that
   * can't be reached yet.
   */
  topFromPageIndex(index: number, view: boolean, options: WalkOptions = {}): number {
    const count = this.getPageCount()
    const page = options.bound ? Math.min(index, count) : index
    if (page === 0) return 0
    if (page < 0 || page > count) return Number.NaN
    if (this.#isUneven(view, options)) return this.#getUnevenTops(options)[page] ?? Number.NaN
    const heightAt = (at: number) => this.getPageOffsetHeight(at, view, options)
    // Below the cover, even and odd pages take turns.
    const others = page - 1
    return heightAt(0) + Math.ceil(others / 2) * heightAt(1) + Math.floor(others / 2) * heightAt(2)
  }

  #isUneven(view: boolean, { forcePaginated }: ModeOptions): boolean {
    return (
      view &&
      (this.getPageControl().sections.hasPapers || !this.resolvePaginatedMode(forcePaginated))
    )
  }

  #getUnevenTops(options: ModeOptions): readonly number[] {
    const forcePaginated = this.resolvePaginatedMode(options.forcePaginated)
    const known = this.#unevenTops.get(forcePaginated)
    if (known) return known
    const tops = [0]
    const count = this.getPageCount()
    for (let index = 0; index < count; index++) {
      tops.push(tops[index]! + this.getPageOffsetHeight(index, true, { forcePaginated }))
    }
    this.#unevenTops.set(forcePaginated, tops)
    return tops
  }

  /**
   * From a place on the page to one in its content, or back. What is above or below the content is brought into it, 1 px from
   * its edge: at the edge itself, the contents of two pages meet.
   */
  convertInnerTop(index: number, inner: number, toInner: boolean, options?: ModeOptions): number {
    const start = this.getContentStart(index, options)
    if (!toInner) return start + inner
    return clamp(inner - start, 1, this.getPageControl().getPageContentSize(index).height - 1)
  }

  /** As `convertTop`, for a position whose page is known. */
  convertTopByIndex(
    { index, inner }: PagePosition,
    toInner: boolean,
    options?: WalkOptions,
  ): number {
    const top = this.topFromPageIndex(index, !toInner, options)
    return top + this.convertInnerTop(index, inner, toInner, options)
  }

  /** From the view into the content, or back. */
  convertTop(top: number, toInner: boolean, options?: WalkOptions): number {
    const position = this.pageIndexFromTop(top, toInner, options)
    return this.convertTopByIndex(position, toInner, options)
  }

  convertTopDiff(top: number, toInner: boolean, options?: WalkOptions): number {
    return this.convertTop(top, toInner, options) - top
  }

  convertInnerLeft(index: number, left: number, toInner: boolean): number {
    const margin = this.getPageControl().getPageSettingPadding(index).left
    return toInner
      ? clamp(left - margin, 0, this.getPageControl().getPageContentSize(index).width)
      : margin + left
  }

  convertLeft(left: number, toInner: boolean): number {
    return this.convertInnerLeft(0, left, toInner)
  }

  convertLeftDiff(left: number, toInner: boolean): number {
    return this.convertLeft(left, toInner) - left
  }
}

/** Where the bounds leave no room between them, as on a page of one px, the lower one holds. */
function clamp(value: number, minimum: number, maximum: number): number {
  return Math.max(minimum, Math.min(value, maximum))
}
