import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ColumnSection } from '#office/schema/containers/column-sections.ts'
import {
  DECORATOR_PAGE_TYPES,
  type DecoratorPageType,
  type DecoratorType,
} from '#office/schema/containers/page-decorate.ts'
import type { PageSection } from '#office/schema/containers/page-sections.ts'
import { type PageSides, type PageSize, pageState } from '#office/schema/node-state.ts'
import {
  createDecoratorTable,
  type DecorateAttrs,
  type DecoratorInfo,
  type DecoratorLimits,
  type DecoratorTable,
  findResizedTypes,
  type MarginDecorator,
  shownDecorator,
} from './decorator-table.ts'
import { DrawnDecorators } from './drawn-decorators.ts'
import { findChangedSection } from './find-changed-section.ts'
import { gapAround, pageGap } from './page-gaps.ts'
import { PageSections } from './page-sections.ts'
import { findFirstPage, pageTypeOf } from './page-types.ts'
import type { PaginateContext } from './paginate-context.ts'

const noSize: PageSize = { width: 0, height: 0 }
const noSides: PageSides = { top: 0, bottom: 0, left: 0, right: 0 }

/** px: layout needs some room, whatever a file says of its margins. */
const smallestContentHeight = 1

/** Knows how large the pages are, and how much of each is left for text. All lengths are px. */
export class PageManager {
  page_size = noSize
  page_padding = noSides
  /** the most that a header or footer may take, unless the margin is larger */
  page_decorate_height = 0
  page_decorate: DecorateAttrs = {}
  dec_info: DecoratorTable
  readonly sections = new PageSections()
  #columns: readonly ColumnSection[] = []
  readonly #drawn = new DrawnDecorators()
  readonly #getPageCount: () => number

  constructor(getPageCount: () => number) {
    this.#getPageCount = getPageCount
    this.dec_info = this.#createTable()
  }

  /** Takes in what was drawn. Pages with another room for text than before have to be filled again. */
  update(context: PaginateContext): void {
    const isResized = context.update_doc !== undefined && this.#updatePage(context.update_doc)
    const parts = context.doc.getContent()
    const decorate = parts.find(part => part.is('PageDecorate'))
    if (decorate) this.page_decorate = decorate.attrs
    const drawnBefore = this.#drawn.describe()
    for (const decorator of context.update_decorators) this.#drawn.update(decorator)

    const before = this.dec_info
    this.dec_info = this.#createTable()
    const area = parts.find(part => part.is('EditArea'))
    this.#updateSections(context, decorate, area)
    this.#updateColumns(context, area)
    const types = findResizedTypes(before, this.dec_info)
    // Which page shows which of the sections' headers is only known once the pages are filled, so a change concerns all pages.
    const haveOtherRooms = this.sections.hasAny && drawnBefore !== this.#drawn.describe()
    if (!isResized && !haveOtherRooms && types.length === 0) return
    context.setPageLayoutChanged()
    const areAll = types.length === DECORATOR_PAGE_TYPES.length
    if (isResized || haveOtherRooms || areAll) context.setPagesAllDirty()
    else for (const type of types) this.#markPages(context, type)
  }

  #updateSections(
    context: PaginateContext,
    decorate: Node | undefined,
    area: Node | undefined,
  ): void {
    const sections = this.page_decorate.sections as readonly PageSection[] | null | undefined
    const firstChanged = this.sections.update(sections ?? undefined, area)
    if (firstChanged === undefined) return
    // As if it had been drawn: pages may show other headers now, which `pageLayoutChange` is to tell.
    context.update_page_decorate ??= decorate
    const count = this.#getPageCount()
    for (let page = firstChanged; page < count; page++) context.addDirtyPages(page)
  }

  #updateColumns(context: PaginateContext, area: Node | undefined): void {
    const columns = (area?.attrs.columnSections ?? []) as readonly ColumnSection[]
    const hasOtherColumns = Number.isFinite(findChangedSection(this.#columns, columns))
    if (hasOtherColumns) context.setPagesAllDirty()
    this.#columns = columns
  }

  #updatePage(doc: Node): boolean {
    const { page_size, page_padding, page_decorate_height } = pageState(doc)
    if (!page_size || !page_padding || page_decorate_height === undefined) return false
    const isSame =
      page_size === this.page_size &&
      page_padding === this.page_padding &&
      page_decorate_height === this.page_decorate_height
    this.page_size = page_size
    this.page_padding = page_padding
    this.page_decorate_height = page_decorate_height
    return !isSame
  }

  /** What the page's text flows around in its header and footer. */
  getPageDrawings(index: number): DrawingConfig[] {
    return (['header', 'footer'] as const).flatMap(kind => {
      const type = this.getViewTypeFromIndex(index, kind)
      return type ? this.#drawn.drawingsOf(kind, type) : []
    })
  }

  get #limits(): DecoratorLimits {
    return { margins: this.page_padding, maximum: this.page_decorate_height }
  }

  #createTable(): DecoratorTable {
    return createDecoratorTable(this.page_decorate, this.#drawn.heights, this.#limits)
  }

  #markPages(context: PaginateContext, type: DecoratorPageType): void {
    const first = findFirstPage(type)
    const count = type === 'cover' ? 1 : this.#getPageCount()
    for (let index = first; index < count; index += 2) context.addDirtyPages(index)
  }

  // Headers, footers and page numbers

  getTypeFromIndex(index: number): DecoratorPageType {
    return pageTypeOf(index)
  }

  getDecoratorInfo(kind: DecoratorType, type: DecoratorPageType): DecoratorInfo {
    return this.dec_info[kind][type]
  }

  /** What stays free even without a header or footer: the document's margin. Sections may have other ones. */
  getMinDecoratorHeight(kind: MarginDecorator): number {
    return kind === 'header' ? this.getMinHeaderHeight() : this.getMinFooterHeight()
  }

  getMinHeaderHeight(): number {
    return this.page_padding.top
  }

  getMinFooterHeight(): number {
    return this.page_padding.bottom
  }

  getMaxDecoratorHeight(_kind: MarginDecorator): number {
    return this.page_decorate_height
  }

  getMaxHeaderHeight(): number {
    return this.getMaxDecoratorHeight('header')
  }

  getMaxFooterHeight(): number {
    return this.getMaxDecoratorHeight('footer')
  }

  /** What the page shows, which its section may settle. */
  getPageDecoratorInfo(index: number, kind: DecoratorType): DecoratorInfo {
    if (kind === 'page_num' || !this.sections.hasAny) {
      return this.getDecoratorInfo(kind, pageTypeOf(index))
    }
    const limits = { ...this.#limits, margins: this.getPageSettingPadding(index) }
    const infoOf = (type: string | null) => shownDecorator(kind, type, this.#drawn.heights, limits)
    const info = infoOf(this.sections.typeOf(index, kind))
    const chapter = this.sections.chapterTypeOf(index, kind)
    if (!chapter) return info
    const named = infoOf(chapter)
    // A chapter begins while its page is being filled, and the text has its room by then: so its header shows only if it is as high.
    return named.view_height === info.view_height ? named : info
  }

  /** Whose decorator the page shows; null for none. */
  getViewTypeFromIndex(index: number, kind: DecoratorType): string | null {
    return this.getPageDecoratorInfo(index, kind).view_type
  }

  getPageDecoratorHeight(index: number, kind: MarginDecorator): number {
    return this.getPageDecoratorInfo(index, kind).view_height ?? 0
  }

  getPageHeaderHeight(index: number): number {
    return this.getPageDecoratorHeight(index, 'header')
  }

  getPageFooterHeight(index: number): number {
    return this.getPageDecoratorHeight(index, 'footer')
  }

  /** px from the page's upper edge to what is seen of its footer; the page's height where it has none. */
  getFooterTop(index: number): number {
    const type = this.getViewTypeFromIndex(index, 'footer')
    const height = (type && this.#drawn.heights.footer.get(type)) || 0
    return this.getPageHeight(index) - Math.min(height, this.getPageFooterHeight(index))
  }

  // Pages

  getPageGap(): number {
    return pageGap
  }

  getPageGapTop(): number {
    return gapAround.top
  }

  getPageGapBottom(): number {
    return gapAround.bottom
  }

  getPageSize(index = 0): PageSize {
    return this.sections.paperOf(index) ?? this.page_size
  }

  getPageHeight(index = 0): number {
    return this.getPageSize(index).height
  }

  getPageWidth(index = 0): number {
    return this.getPageSize(index).width
  }

  getPageFullHeight(index = 0): number {
    return this.getPageHeight(index) + this.getPageGap()
  }

  /** The margins, whatever headers and footers take. */
  getPageSettingPadding(index = 0): PageSides {
    const own = this.sections.marginsOf(index)
    return own ? { ...this.page_padding, ...own } : this.page_padding
  }

  /** What is around the page's text: above and below it, as much as its header and footer take, but at least the margin. */
  getPagePadding(index: number): PageSides {
    const { left, right } = this.page_padding
    return {
      left,
      top: this.getPageHeaderHeight(index),
      right,
      bottom: this.getPageFooterHeight(index),
    }
  }

  getPageContentSize(index: number): PageSize {
    return { width: this.getPageContentWidth(index), height: this.getPageContentHeight(index) }
  }

  getPageContentHeight(index: number): number {
    const decorators = this.getPageHeaderHeight(index) + this.getPageFooterHeight(index)
    return Math.max(this.getPageHeight(index) - decorators, smallestContentHeight)
  }

  getPageContentWidth(index = 0): number {
    return this.getPageWidth(index) - this.page_padding.left - this.page_padding.right
  }
}
