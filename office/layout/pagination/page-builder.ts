import { range } from 'es-toolkit'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { pmParent } from '#office/view/core/pm-element/children.ts'
import { isOffsetElement, readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { firstSegment } from '#office/view/core/pm-element/segments.ts'
import { cleanClone } from '../viewer/clean-clone.ts'
import { keepFirstMeasures } from './blocks-ahead.ts'
import { BodyPages } from './body-pages.ts'
import { CellsAroundDrawings } from './drawings/cells-around-drawings.ts'
import { TextAroundDrawings } from './drawings/text-around-drawings.ts'
import { SpaceFiller } from './filling/space-filler.ts'
import { Footnotes } from './footnotes/footnotes.ts'
import { GrowingTable } from './growing-table.ts'
import { NotedPageEnds } from './noted-ends/noted-page-ends.ts'
import { PageFilling } from './page-filling.ts'
import type { FillingTools } from './page-in-progress.ts'
import { setPageNote } from './page-notes.ts'
import type { PageBlockers } from './page-store.ts'
import { walkPages } from './page-walk.ts'
import type { PaginateContext } from './paginate-context.ts'
import type { PaginatorPlugin } from './paginator-plugin.ts'
import { RestingBlocks } from './resting-blocks.ts'
import type { SpaceCursor } from './space-cursor.ts'
import { unseenBelow } from './unseen-lines.ts'
import { UnsettledPages } from './unsettled-pages.ts'

/** Makes the page elements and spreads the blocks of the body over them. */
export class PageBuilder {
  readonly restingBlocks: RestingBlocks
  readonly footnotes = new Footnotes()
  readonly unsettledPages = new UnsettledPages(this)
  readonly #paginator: PaginatorPlugin
  readonly #draw: DrawPlugin
  readonly #filling: FillingTools
  readonly #growingTable: GrowingTable
  /** absent until the body is drawn */
  #pages: BodyPages | undefined
  #announcedCount = 0

  constructor(paginator: PaginatorPlugin) {
    this.#paginator = paginator
    this.#draw = paginator.pm.getPlugin('draw')!
    this.restingBlocks = new RestingBlocks(this.#draw)
    const spaceFiller = new SpaceFiller(
      (node, segment) => this.#draw.hookEvent(node, segment),
      this.restingBlocks.wakePart,
      copy => cleanClone(paginator.pm, copy),
      new CellsAroundDrawings(paginator, this.#draw, this.restingBlocks),
    )
    const around = new TextAroundDrawings(this.#draw)
    const rooms = this.#draw.pm.getPlugin('line_breaker')?.rooms
    const notedEnds = new NotedPageEnds(spaceFiller.provideContent, rooms)
    const { footnotes } = this
    this.#filling = { builder: this, paginator, spaceFiller, around, notedEnds, footnotes }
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
    const { spaceFiller } = this.#filling
    spaceFiller.linesTogether = node.getAttrValue<number>('linesTogether') ?? 1
    spaceFiller.spaceEndsWithPage = node.attrs.spaceEndsWithPage === true
    this.unsettledPages.clear()
    this.footnotes.clear()
    this.#pages = new BodyPages(node, dom, this.#draw)
  }

  onEditAreaDrawChildContainer(): Element {
    if (!this.#pages) throw new Error('There is no page element.')
    return this.#pages.drawn
  }

  // Pages

  getPageCount(): number {
    return this.#pages?.count ?? 0
  }

  /** A negative index counts from the end. */
  getPageDOM(index: number): Element | undefined {
    return this.#pages?.at(index)
  }

  /** The element that holds the page's blocks. */
  getContainer(index: number): Element {
    return new PmElement(this.getPageDOM(index)!).childContainer()!
  }

  ensurePageDOM(index: number): Element {
    return this.#pages!.ensure(index)
  }

  ensurePageBlocker(index: number): PageBlockers {
    return this.#paginator.getBlockerControl().ensurePageBlocker(index)
  }

  // Filling

  paginate(context: PaginateContext): void {
    // Without pauses, the first step does all of it.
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

    if (handled.at(-1) === this.getPageCount() - 1) this.trimEmptyPage()
    this.#announcePages(
      handled.slice(announced).filter(index => index < this.getPageCount()),
      context,
    )
  }

  *#fillDirtyPages(
    handled: number[],
    context: PaginateContext,
    canPause: () => boolean,
  ): Generator<void, void> {
    // From there they go where they fit.
    if (this.#pages?.takeDrawn()) context.addDirtyPages(this.getPageCount() - 1)
    const stretchedRow = this.#growingTable.update()
    if (stretchedRow) context.addDirtyPages(this.#paginator.findResidingPageIndex(stretchedRow))
    for (const page of this.unsettledPages.findSettled(context.hasMore)) context.addDirtyPages(page)
    this.#takeFootnotes(context)
    if (context.isPagesAllDirty()) {
      // Each time, at least the page `index` is handled.
      for (let index = 0; index < this.getPageCount(); index = handled.at(-1)! + 1) {
        yield* this.handlePage(handled, index, canPause)
      }
    }
    for (const index of context.getDirtyPages()) {
      // Drawings may float over pages that the text doesn't reach.
      if (index < this.getPageCount()) yield* this.handlePage(handled, index, canPause)
    }
  }

  /** Before the document is drawn again: the text has to be as the one that it is compared with. */
  putFootnotesBack(context: PaginateContext): void {
    const { spaceFiller } = this.#filling
    for (const page of this.footnotes.pages) context.addDirtyPages(page)
    const blocks = this.footnotes.putBack(block => spaceFiller.join(block))
    this.#addPagesOf(blocks, context)
  }

  /**
   * Takes the footnotes out of the text that was drawn since. A footnote may be drawn later than the line that refers to it,
   * whose page is filled again then.
   */
  #takeFootnotes(context: PaginateContext): void {
    const count = this.getPageCount()
    const pages = context.isPagesAllDirty()
      ? range(count)
      : new Set([...context.getDirtyPages(), count - 1])
    for (const page of pages) {
      if (page < 0 || page >= count) continue
      this.#addPagesOf(this.footnotes.takeFrom(this.getContainer(page)), context)
    }
  }

  #addPagesOf(blocks: readonly Element[], context: PaginateContext): void {
    for (const block of blocks) {
      const page = this.#paginator.findResidingPageIndex(block)
      if (page !== -1) context.addDirtyPages(page)
    }
  }

  /** Has the last page shown, which was made for drawings that float below the text, and has no text itself. */
  showEmptyPage(context: PaginateContext): void {
    const index = this.getPageCount() - 1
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
    if (index > (handled.at(-1) ?? -1)) yield* walkPages(this, index, handled, canPause)
  }

  /** The block on the page `index`, if there is one, and those behind it. `firstOn` gives the first one of a later page. */
  *blocksFrom(
    first: Element | null | undefined,
    index: number,
    firstOn = (page: number) => this.getContainer(page).firstElementChild,
  ): Generator<Element, void> {
    let block = first
    for (let page = index; page < this.getPageCount(); page++) {
      if (page > index) block = firstOn(page)
      for (; block; block = block.nextElementSibling) yield block
    }
  }

  /** Fills one page. Tells whether the next one has other content than before. */
  _handlePage(cursor: SpaceCursor): boolean {
    return new PageFilling(this.#filling, cursor).fill()
  }

  /** The paragraph's lines are other ones than before. It is a block, or stands in one. */
  drawAgain(paragraph: Element): void {
    // Blocks that were set aside are on no page, which would tell their positions.
    let pos = readOffset(this.#pages!.element) ?? 0
    const around: Element[] = []
    for (let at: Element | undefined = paragraph; at; at = pmParent(at)) {
      if (!isOffsetElement(at)) break
      pos += 1 + (readOffset(firstSegment(at)) ?? 0)
      if (at !== paragraph) around.push(at)
      keepFirstMeasures(at)
    }
    this.restingBlocks.drawAgain(paragraph, pos)
    for (const element of around) new PmElement(element).updateContentSize()
  }

  /** Drops the pages after the last one with text. */
  trimEmptyPage(): void {
    let count = this.getPageCount()
    const isEmpty = (page: number) =>
      !this.getContainer(page).firstChild && !this.footnotes.has(page)
    while (count > 1 && isEmpty(count - 1)) count--
    this.#pages?.dropFrom(count)
    this.unsettledPages.forgetFrom(count)
    this.#announceCount()
  }

  #announceCount(): void {
    const count = this.getPageCount()
    const before = this.#announcedCount
    if (count === before) return
    this.#announcedCount = count
    this.#paginator.pm.dispatchEvent('pageCountChange', count, before)
  }

  /** Notes on the pages how far down their content reaches, and moves their footnotes to the end of the page. */
  updatePageContentHeight(pages: readonly number[]): void {
    for (const index of pages) {
      let end = 0
      let height = 0
      // Columns begin beside what is above their blocks in the container, and may end earlier.
      for (const block of this.getContainer(index).children) {
        end += heightOf(block) + PmElement.fly(block)!.getBlockerPadding()
        height = Math.max(height, end)
      }
      if (this.footnotes.has(index))
        height = Math.max(height, end + this.#placeFootnotes(index, end))
      const { blocker_bottom } = this.ensurePageBlocker(index)
      const page = this.getPageDOM(index)!
      setPageNote(page, 'page_content_height', height)
      setPageNote(page, 'page_content_bottom', Math.max(height, blocker_bottom))
    }
  }

  /** At the end of the page. Gives what they take below its text. */
  #placeFootnotes(index: number, textHeight: number): number {
    const last = this.getContainer(index).lastElementChild
    const room = this.#paginator.getPageControl().getPageContentHeight(index) - textHeight
    return this.footnotes.place(index, room, last ? unseenBelow(last) : 0)
  }
}
