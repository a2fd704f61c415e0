import type { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { DecoratorPageType, DecoratorType } from '#office/schema/containers/page-decorate.ts'
import type { PageSides, PageSize } from '#office/schema/node-state.ts'

/** A place on a page, in px from the page's top. */
export interface PagePoint {
  readonly index: number
  readonly inner: number
}

interface BoundOptions {
  readonly bound?: boolean
}

/** What of the plugin "paginator" the plugins here need. */
export interface PageLayout extends EditorPlugin {
  getPageCount(): number
  getPageDOM(index: number): Element | undefined
  getPageContentSize(index: number): PageSize
  getPagePadding(index: number): PageSides
  isPaginatedMode(): boolean
  pageIndexFromTop(top: number, view: boolean, options?: BoundOptions): PagePoint
  convertTopByIndex(point: PagePoint, toInner: boolean): number
  getPageControl(): {
    getTypeFromIndex(index: number): DecoratorPageType
    getDecoratorInfo(kind: DecoratorType, type: DecoratorPageType): DecoratorInfo
  }
}

export interface DecoratorInfo {
  /** whose decorator the pages show; null for none */
  readonly view_type?: DecoratorPageType | null
  /** of page numbers: "t" or "b", then "l" or "r" */
  readonly view_pos?: string | null
}
