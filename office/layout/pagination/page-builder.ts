import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { EditAreaType } from '#office/schema/containers/edit-area.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { cleanClone } from '../viewer/clean-clone.ts'
import { CellsAroundDrawings } from './cells-around-drawings.ts'
import { FillResult } from './filling/fit.ts'
import { type FillRecord, SpaceFiller } from './filling/space-filler.ts'
import { GrowingTable } from './growing-table.ts'
import { endsUnseen, spaceAbove, spaceBelow } from './page-edges.ts'
import type { PageSections } from './page-sections.ts'
import type { PageBlockers } from './page-store.ts'
import type { PaginateContext } from './paginate-context.ts'
import type { PaginatorPlugin } from './paginator-plugin.ts'
import { RestingBlocks } from './resting-blocks.ts'
import { SpaceCursor } from './space-cursor.ts'
import { type Clearance, TextAroundDrawings } from './text-around-drawings.ts'

/** Between two pauses: some 30 ms on a computer, several times as much on a slow phone. */
const pagesInStep = 100

/** Makes the page elements and spreads the blocks of the body over them. */
export class PageBuilder {
  readonly restingBlocks: RestingBlocks
  readonly #paginator: PaginatorPlugin
  readonly #draw: DrawPlugin
  readonly #spaceFiller: SpaceFiller
  readonly #growingTable: GrowingTable
  readonly #around: TextAroundDrawings
  #pages: Element[] = []
  #editArea: { readonly node: Node; readonly dom: Element } | undefined
  #announcedCount = 0

  constructor(paginator: PaginatorPlugin) {
    this.#paginator = paginator
    this.#draw = paginator.pm.getPlugin('draw')!
    this.restingBlocks = new RestingBlocks(this.#draw)
    this.#spaceFiller = new SpaceFiller(
      (node, segment) => this.#draw.hookEvent(node, segment),
      this.restingBlocks.wakePart,
      copy => cleanClone(paginator.pm, copy),
      new CellsAroundDrawings(paginator, this.#draw, this.restingBlocks),
    )
    this.#around = new TextAroundDrawings(this.#draw)
    const options = { checker: 'EditArea' }
    paginator.bindEvent(this.#draw, 'afterRender', this.onEditAreaDrawAfterRender, this, options)
    paginator.bindEvent(
      this.#draw,
      'childContainer',
      this.onEditAreaDrawChildContainer,
      this,
      options,
    )
    this.#growingTable = new GrowingTable(paginator, this.#draw)
  }

  onEditAreaDrawAfterRender(node: Node, dom: Element, pass: DomRenderPass): void {
    if (!pass.isTarget('major')) return
    this.#spaceFiller.linesTogether = node.getAttrValue<number>('linesTogether') ?? 1
    this.#pages = []
    this.#editArea = { node, dom }
    this.#spaceFiller.spaceEndsWithPage = this.#endsSpaceWithPage
    this.ensurePageDOM(0)
  }

  /** Blocks are drawn on the last page. From there they go where they fit. */
  onEditAreaDrawChildContainer(): Element {
    const page = this.#pages.at(-1)
    if (!page) throw new Error('There is no page element.')
    const container = new PmElement(page).childContainer()
    if (!container) throw new Error('The page element must has a child container.')
    return container
  }

  // Pages

  getPageCount(): number {
    return this.#pages.length
  }

  /** A negative index counts from the end. */
  getPageDOM(index: number): Element | undefined {
    return this.#pages.at(index)
  }

  /** The element that holds the page's blocks. */
  getContainer(index: number): Element {
    return new PmElement(this.#pages[index]!).childContainer()!
  }

  ensurePageDOM(index: number): Element {
    while (this.#pages.length <= index) this.#addPage()
    return this.#pages[index]!
  }

  #addPage(): void {
    const { node, dom } = this.#editArea!
    const page = this.#draw.renderNode((node.type as EditAreaType).createPseudoNode(node))
    new PmElement(page).setData('page_index', this.#pages.length)
    const last = this.#pages.at(-1)
    if (last) new PmElement(last).insertNextSegment(page)
    this.#pages.push(page)
    new PmElement(dom).childContainer()!.append(page)
  }

  ensurePageBlocker(index: number): PageBlockers {
    return this.#paginator.getBlockerControl().ensurePageBlocker(index)
  }

  // Filling

  paginate(context: PaginateContext): void {
    this.paginateInSteps(context, () => false).next()
  }

  /** One block may go over thousands of pages. Until the last step, nothing else may be drawn. */
  *paginateInSteps(context: PaginateContext, canPause: () => boolean): Generator<void, void> {
    const handled: number[] = []
    let announced = 0
    for (const _step of this.#fillDirtyPages(handled, context, canPause)) {
      this.#announceCount()
      this.#announcePages(handled.slice(announced), context)
      announced = handled.length
      yield
    }
    if (handled.length === 0) return

    if (handled.at(-1) === this.#pages.length - 1) this.trimEmptyPage()
    this.#announcePages(
      handled.slice(announced).filter(index => index < this.#pages.length),
      context,
    )
  }

  *#fillDirtyPages(
    handled: number[],
    context: PaginateContext,
    canPause: () => boolean,
  ): Generator<void, void> {
    const stretchedRow = this.#growingTable.update()
    if (stretchedRow) context.addDirtyPages(this.#paginator.findResidingPageIndex(stretchedRow))
    if (context.isPagesAllDirty()) {
      for (let index = 0; index < this.#pages.length; index = handled.at(-1)! + 1) {
        yield* this.handlePage(handled, index, canPause)
      }
    }
    for (const index of context.getDirtyPages()) {
      // Drawings may float over pages that the text doesn't reach.
      if (index < this.#pages.length) yield* this.handlePage(handled, index, canPause)
    }
  }

  /** After the text, for drawings that float below it. */
  showEmptyPage(context: PaginateContext): void {
    const index = this.#pages.length - 1
    this.#announceCount()
    this.#announcePages([index], context)
  }

  #announcePages(pages: readonly number[], context: PaginateContext): void {
    this.updatePageContentHeight(pages)
    this.#paginator.updatePageOffsetHeightSum()
    const view = this.#paginator.pm
    if (context.takeDecorateUpdate()) view.dispatchEvent('pageLayoutChange')
    view.dispatchEvent('paginate', pages)
  }

  /** Fills the page and those after it, as far as anything changes, and adds them to the handled ones. */
  *handlePage(handled: number[], index: number, canPause: () => boolean): Generator<void, void> {
    const lastHandled = handled.at(-1) ?? -1
    if (index <= lastHandled) return
    const cursor = new SpaceCursor(this, index, lastHandled)
    let low = index
    let high = index
    let untilPause = pagesInStep
    while (cursor.space_index <= high) {
      if (!cursor.dom) {
        high = this.#pages.length - 1
        break
      }
      const page = cursor.space_index
      if (this._handlePage(cursor)) {
        low = Math.min(low, page)
        high = Math.max(high, page + 1, cursor.last_joined_page)
      }
      if (cursor.isOverflowing) {
        if (--untilPause <= 0 && canPause()) {
          cursor.setAside()
          for (; low <= page; low++) handled.push(low)
          yield
          untilPause = pagesInStep
        }
        this.ensurePageDOM(page + 1)
      } else {
        high = Math.min(high, this.#pages.length - 1)
      }
      cursor.nextSpace(true)
      cursor.ensureValue()
    }
    for (let page = low; page <= high; page++) handled.push(page)
  }

  /** Fills one page. Tells whether the next one has other content than before. */
  _handlePage(cursor: SpaceCursor): boolean {
    const page = new PmElement(this.#pages[cursor.space_index]!)
    page.setData('page_break', false)
    if (cursor.isAtTop) this.#beginPage(cursor)
    const pages = this.#paginator.getPageControl()
    this.#spaceFiller.pageHeight = pages.getPageContentHeight(cursor.space_index)
    let isChanged = false
    // On the next page, it would all be the same.
    const parts_kept = () => !cursor.findKept().hasTextAbove
    // Moves the first block of a band down, below what floats above it.
    let padding = cursor.space_info?.subpage_empty ? cursor.space_info.padding : 0
    while (cursor.space_info) {
      const band = cursor.space_info
      cursor.ensureContent()
      const block = cursor.dom
      if (!block) break
      // It stands higher by what the page's edge leaves out.
      const lift = this.#dropsSpaceAbove(cursor) ? spaceAbove(block) : 0
      const { gap, isTooHigh, isStale, startsAgain } = this.#placeAround(cursor, block, lift)
      if (startsAgain) {
        padding = cursor.startAgain()
        continue
      }
      if (isStale) isChanged = true
      const room = band.space - gap + lift + this.#overhang(block)
      const filled: FillRecord =
        isTooHigh && !band.page_empty
          ? { type: FillResult.NONE, dom: block, dirty: false }
          : this.#spaceFiller.fillPage(block, room, { ...band, parts_kept })
      const { type, dom, dirty, joinedFrom, page_break } = filled
      isChanged ||= dirty
      if (joinedFrom) {
        cursor.last_joined_page = this.#paginator.findResidingPageIndex(joinedFrom)
      }
      let { space } = band
      if (type !== FillResult.NONE) {
        isChanged = cursor.placeContent(dom) || isChanged
        if (!previousSegment(dom)) {
          this.#sections.place(cursor.space_index, readOffset(block) ?? 0)
        }
        const placed = PmElement.fly(dom)!
        placed.removeBlockerPadding()
        if (band.subpage_empty || gap > 0) placed.setBlockerPadding(padding + gap - lift)
        padding = 0
        space -= heightOf(dom) + gap - lift
        cursor.space_info = { ...band, page_empty: false, subpage_empty: false, space }
      }
      if (page_break) {
        page.setData('page_break', true)
        break
      }
      if (type !== FillResult.ALL) {
        cursor.nextSpace()
        if (!cursor.space_info) {
          const leaving = type === FillResult.NONE ? this.#takeKeptBack(cursor, block) : []
          isChanged ||= leaving.length > 1
          if (this.#around.endPage(cursor.space_index, leaving)) {
            padding = cursor.startAgain()
            continue
          }
        }
        padding += (cursor.space_info?.padding ?? 0) + space
      }
    }
    cursor.ensureContent()
    return isChanged || cursor.isOverflowing
  }

  /** What is to stand on the page of the block goes to the next one with it. Gives all these. */
  #takeKeptBack(cursor: SpaceCursor, block: Element): readonly Element[] {
    const leaving = [block]
    const { first, hasTextAbove } = cursor.findKept()
    if (!first || !hasTextAbove) return leaving
    cursor.takeBack(first)
    for (let at: Element | null = first; at && at !== block; at = at.nextElementSibling) {
      leaving.push(at)
    }
    return leaving
  }

  get #sections(): PageSections {
    return this.#paginator.getPageControl().sections
  }

  #beginPage(cursor: SpaceCursor): void {
    const page = cursor.space_index
    this.#around.beginPage(page)
    cursor.ensureContent()
    const block = cursor.dom
    if (!block || !this.#sections.hasAny) return
    const pages = this.#paginator.getPageControl()
    const height = pages.getPageContentHeight(page)
    this.#sections.beginPage(page, readOffset(block) ?? 0, !previousSegment(block))
    if (pages.getPageContentHeight(page) === height) return
    this.#paginator.getBlockerControl().resizePage(page)
    cursor.updateSpace()
  }

  get #endsSpaceWithPage(): boolean {
    return this.#editArea?.node.attrs.spaceEndsWithPage === true
  }

  /** The space after a page break is there because the author wanted it. */
  #dropsSpaceAbove({ isAtTop, space_index: page, space_sub_index: band }: SpaceCursor): boolean {
    if (!this.#endsSpaceWithPage || !isAtTop || band > 0 || page === 0) return false
    return !new PmElement(this.#pages[page - 1]!).getData('page_break')
  }

  /** px that the block may reach over the end of the page. Empty lines alone are no reason for another one. */
  #overhang(block: Element): number {
    if (!this.#endsSpaceWithPage) return 0
    return endsUnseen(block) ? Number.POSITIVE_INFINITY : spaceBelow(block)
  }

  /** Has the block keep clear of the drawings that stand beside it there. */
  #placeAround(cursor: SpaceCursor, block: Element, lift: number): Clearance {
    const page = cursor.space_index
    const pages = this.#paginator.getPageControl()
    const paperTop = -pages.getPageHeaderHeight(page)
    const clearance = this.#around.place(block, {
      page,
      top: cursor.top - lift,
      paperTop,
      paperBottom: paperTop + pages.getPageHeight(),
    })
    if (!clearance.isStale) return clearance
    if (nextSegment(block)) {
      const joinedFrom = this.#spaceFiller.join(block)
      if (joinedFrom) cursor.last_joined_page = this.#paginator.findResidingPageIndex(joinedFrom)
    }
    // Blocks that were set aside are on no page, which would tell their positions.
    const start = readOffset(this.#editArea!.dom) ?? 0
    this.restingBlocks.drawAgain(block, start + 1 + (readOffset(block) ?? 0))
    return clearance
  }

  /** Drops the pages after the last one with text. */
  trimEmptyPage(): void {
    let count = this.#pages.length
    while (count > 1 && !this.getContainer(count - 1).firstChild) count--
    for (const page of this.#pages.splice(count).reverse()) new PmElement(page).clearSegment()
    this.#announceCount()
  }

  #announceCount(): void {
    const count = this.#pages.length
    const before = this.#announcedCount
    if (count === before) return
    this.#announcedCount = count
    this.#paginator.pm.dispatchEvent('pageCountChange', count, before)
  }

  updatePageContentHeight(pages: readonly number[]): void {
    for (const index of pages) {
      let height = 0
      for (const block of this.getContainer(index).children) {
        height += heightOf(block) + PmElement.fly(block)!.getBlockerPadding()
      }
      const { blocker_bottom } = this.ensurePageBlocker(index)
      const page = new PmElement(this.#pages[index]!)
      page.setData('page_content_height', height)
      page.setData('page_content_bottom', Math.max(height, blocker_bottom))
    }
  }
}
