import type { PageSides, PageSize } from '#office/schema/node-state.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PageManager } from './page-manager.ts'
import { getPageNote } from './page-notes.ts'

export interface ModeOptions {
  /** answers for this mode instead of the current one */
  readonly forcePaginated?: boolean
}

/** A negative index counts from the end. */
export interface PageOptions extends ModeOptions {
  /** takes the nearest page that there is */
  readonly clampIndex?: boolean
}

/**
 * The sizes of pages as they are shown: whole or, compressed, as much of each as has content. All lengths are px.
 */
export abstract class PaginatorSizes<
  Options extends object = object,
> extends EditorPlugin<Options> {
  abstract getPageControl(): PageManager
  abstract getPageCount(): number
  abstract getPageDOM(index: number): Element | undefined
  abstract isPaginatedMode(): boolean

  resolvePaginatedMode(forced?: boolean): boolean {
    return forced ?? this.isPaginatedMode()
  }

  protected resolveIndex(index: number, clampIndex = false): number {
    const count = this.getPageCount()
    const resolved = index < 0 ? count + index : index
    return clampIndex ? Math.max(Math.min(resolved, count - 1), 0) : resolved
  }

  getPagePadding(index: number, options: PageOptions = {}): PageSides {
    const page = this.resolveIndex(index, options.clampIndex)
    if (this.resolvePaginatedMode(options.forcePaginated)) {
      return this.getPageControl().getPagePadding(page)
    }
    const { left, top, right, bottom } = this.getPageControl().getPageSettingPadding(page)
    const count = this.getPageCount()
    return {
      left,
      top: count > 0 && page === 0 ? top : 0,
      right,
      bottom: count > 0 && page === count - 1 ? bottom : 0,
    }
  }

  getPageContentSize(index: number, options: PageOptions = {}): PageSize {
    const page = this.resolveIndex(index, options.clampIndex)
    const size = this.getPageControl().getPageContentSize(page)
    const isLast = page === this.getPageCount() - 1
    if (isLast || this.resolvePaginatedMode(options.forcePaginated)) return size
    return { width: size.width, height: this.#getContentBottom(page) ?? 0 }
  }

  /** How far down its text reaches, as a share of the whole page. */
  getFilledShare(index: number): number {
    const top = this.getPageControl().getPagePadding(index).top
    const bottom = top + (this.#getContentBottom(index) ?? 0)
    return Math.min(1, bottom / this.getPageControl().getPageHeight(index))
  }

  getPageSize(index: number, options: PageOptions = {}): PageSize {
    if (this.resolvePaginatedMode(options.forcePaginated)) {
      return this.getPageControl().getPageSize(this.resolveIndex(index, options.clampIndex))
    }
    const { width, height } = this.getPageContentSize(index, options)
    const { left, top, right, bottom } = this.getPagePadding(index, options)
    return { width: width + left + right, height: height + top + bottom }
  }

  /**
   * How much the page adds to positions after it: to those in the `view`, where its margins count, or else to those in
   * the text alone. Not a number for a page that isn't there.
   */
  getPageOffsetHeight(index: number, view: boolean, options: ModeOptions = {}): number {
    if (!view) return this.getPageControl().getPageContentHeight(index)
    if (this.resolvePaginatedMode(options.forcePaginated)) {
      return this.getPageControl().getPageFullHeight(index)
    }
    const { top, bottom } = this.getPageControl().getPageSettingPadding(index)
    const isLast = index === this.getPageCount() - 1
    const height = isLast
      ? this.getPageControl().getPageContentHeight(index) + bottom
      : this.#getContentBottom(index)
    return (height ?? Number.NaN) + (index === 0 ? top : 0)
  }

  /** What is above the page's text. */
  protected getContentStart(index: number, { forcePaginated }: ModeOptions = {}): number {
    if (this.resolvePaginatedMode(forcePaginated)) {
      return this.getPageControl().getPageHeaderHeight(index)
    }
    return index === 0 ? this.getPageControl().getPageSettingPadding(0).top : 0
  }

  #getContentBottom(index: number): number | undefined {
    const page = this.getPageDOM(index)
    return page && getPageNote(page, 'page_content_bottom')
  }
}
