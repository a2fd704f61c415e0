import { moveNodes } from './filling/split-element.ts'
import { findKeptBlocks, type KeptBlocks } from './kept-blocks.ts'
import type { PageBuilder } from './page-builder.ts'
import { emptyBand, type SpaceInfo } from './space-info.ts'
import { findTextEnd, restBelow } from './text-end.ts'

/**
 * The two places of a walk over the pages: the band that is being filled, and the next block to place. Blocks
 * that don't fit stay where they are until their turn comes on a later page, so each is moved once. On every
 * page, those that were placed stand before the others.
 */
export class SpaceCursor {
  /** the page that is being filled */
  space_index: number
  /** the band of that page, from the top down; infinite behind all of them */
  space_sub_index = 0
  /** absent when the page has no band left */
  space_info: SpaceInfo | undefined
  /** no page before this one has a block to place */
  content_index: number
  /** the next block to place; absent when the page of the content index has none left */
  dom: Element | undefined
  /** the furthest page that blocks or parts of them were taken from, which may be far behind */
  #lastShortened = -1
  readonly #builder: PageBuilder
  /** the last block before the column that is being filled: neither it nor what is above it is kept with what follows */
  #beforeColumn: Element | undefined
  /** There is text above that column, not just beside it. */
  #isColumnLow = false
  /** the last block on each page that has its final place */
  readonly #placed = new Map<number, Element>()
  /** the next blocks to place, once a pause took them off the page of the content index */
  readonly #aside = new DocumentFragment()

  /**
   * Starts on the last page before the given one that has text, if that may go on there. The pages up to `lastHandled` have just
   * been filled and stay as they are.
   */
  constructor(builder: PageBuilder, index: number, lastHandled: number) {
    this.#builder = builder
    this.space_index = index
    this.content_index = index
    if (!this.findLastSpace(index, lastHandled)) this.updateSpace()
    this.updateContent()
    this.ensureContent()
  }

  /** Blocks are left that stand on the page, or on one before it, and don't fit there. */
  get isOverflowing(): boolean {
    return this.dom !== undefined && this.content_index <= this.space_index
  }

  /**
   * Before a pause, takes the blocks that don't fit off their page. The browser would lay all of them out
   * there, and show them below its end.
   */
  setAside(): void {
    if (!this.#aside.firstChild) moveNodes(this.dom ?? null, null, this.#aside)
  }

  /** Gives the next block, or the part of it that fits, its place on the page. Tells whether it stood on another one. */
  placeContent(block: Element): boolean {
    const from = this.content_index
    const isMoved = from !== this.space_index
    this.dom = block
    this.nextContent()
    if (isMoved) {
      this.noteShortened(from)
      const last = this.#placed.get(this.space_index)
      if (last) last.after(block)
      else this.#builder.getContainer(this.space_index).prepend(block)
    }
    this.#placed.set(this.space_index, block)
    return isMoved
  }

  /** Something was taken from the page. */
  noteShortened(page: number): void {
    this.#lastShortened = Math.max(this.#lastShortened, page)
  }

  get lastShortened(): number {
    return this.#lastShortened
  }

  /**
   * Goes to the page on which the text before `index` ends, if it may go on there. Tells whether the cursor stands at that
   * end: else its page is filled from the top.
   */
  findLastSpace(index: number, lastHandled: number): boolean {
    const { page, last } = findTextEnd(this.#builder, index, lastHandled)
    this.space_index = page
    this.content_index = page
    if (!last) return false
    const { band, space, placed } = restBelow(last, page, this.#builder)
    this.space_sub_index = band
    this.space_info = space
    if (placed) this.#placed.set(page, placed)
    return true
  }

  /** Takes the band that the indexes name, as if nothing stood in it. */
  updateSpace(): void {
    const blockers = this.#builder.ensurePageBlocker(this.space_index)
    this.space_info = emptyBand(blockers, this.space_sub_index)
  }

  /** px between the top of the page's content and the next block */
  get top(): number {
    const band = this.#builder.ensurePageBlocker(this.space_index).subpages[this.space_sub_index]
    return band && this.space_info ? band[1] - this.space_info.space : 0
  }

  /** the last block on the page that has its final place */
  get lastPlaced(): Element | undefined {
    return this.#placed.get(this.space_index)
  }

  /** Nothing on the page has its final place. */
  get isAtTop(): boolean {
    return !this.#placed.has(this.space_index)
  }

  /** Back to the top of the page, whose blocks are all to be placed again. */
  returnToTop(): void {
    const first = this.#builder.getContainer(this.space_index).firstElementChild
    if (this.dom && first) this.takeBack(first)
    if (!this.dom) {
      // All blocks were placed, so the next one is the first on this page.
      this.content_index = this.space_index
      this.dom = first ?? undefined
    }
    this.#beforeColumn = undefined
    this.#placed.delete(this.space_index)
    this.space_sub_index = 0
    this.updateSpace()
  }

  /**
   * The placed blocks from this one on are to be placed again, before the next one. Something has to stand above them: only
   * `returnToTop` takes all of a page back, as it also forgets that anything was placed.
   */
  takeBack(first: Element): void {
    const last = this.#placed.get(this.space_index)
    if (!last || !this.dom) return
    const above = first.previousElementSibling
    const blocks = new DocumentFragment()
    moveNodes(first, last.nextSibling, blocks)
    this.dom.before(blocks)
    this.dom = first
    if (above) this.#placed.set(this.space_index, above)
  }

  /** What is placed from now on isn't kept with what is there. `isLow`: some of that is above it, not just beside it. */
  partFromAbove(isLow: boolean): void {
    this.#beforeColumn = this.lastPlaced
    this.#isColumnLow = isLow
  }

  /** The band goes on with a column, or below columns. */
  enterColumn(column: Omit<SpaceInfo, 'subpage_empty'>): void {
    this.space_info = { ...column, subpage_empty: true }
  }

  /** Footnotes from the page before take some of the band. */
  reserve(px: number): void {
    const band = this.space_info
    if (band && px > 0) this.space_info = { ...band, space: band.space - px }
  }

  /** A block stands in the band, which has `space` px left. */
  fillUpTo(space: number): void {
    this.space_info = { page_empty: false, subpage_empty: false, space, padding: 0 }
  }

  /** What stands on the page because the next block, which has no room there, was to follow. */
  findKept(): KeptBlocks {
    return findKeptBlocks({
      last: this.lastPlaced,
      next: this.dom,
      above: this.#beforeColumn,
      isLow: this.#beforeColumn !== undefined && this.#isColumnLow,
    })
  }

  /** The block has no room on the page: takes back what is kept with it. Gives all that leaves, the block included. */
  takeKeptBack(block: Element): readonly Element[] {
    const leaving = [block]
    const { first, hasTextAbove } = this.findKept()
    if (!first || !hasTextAbove) return leaving
    this.takeBack(first)
    for (let at: Element | null = first; at && at !== block; at = at.nextElementSibling) {
      leaving.push(at)
    }
    return leaving
  }

  /** To the next band of the page, or behind all of them. What was left of the band stays free above the next block. */
  nextSpace(skipsPage = false): void {
    const left = this.space_info
    this.space_sub_index = skipsPage ? Number.POSITIVE_INFINITY : this.space_sub_index + 1
    this.updateSpace()
    const band = this.space_info
    if (left && band)
      this.space_info = { ...band, padding: left.padding + left.space + band.padding }
  }

  /** Where the page has no band left, to the top of the next one. */
  ensureSpace(): void {
    if (this.space_info) return
    this.#beforeColumn = undefined
    this.space_index++
    this.space_sub_index = 0
    this.updateSpace()
  }

  /** Finds the first block on the page of the content index that has no final place. */
  updateContent(): void {
    this.dom = this.#firstToPlace(this.content_index) ?? undefined
  }

  #firstToPlace(page: number): Element | null {
    const placed = this.#placed.get(page)
    return placed ? placed.nextElementSibling : this.#builder.getContainer(page).firstElementChild
  }

  nextContent(): void {
    this.dom = this.dom?.nextElementSibling ?? undefined
  }

  /** The next block to place and those behind it, also on later pages. */
  blocksAhead(): Iterable<Element> {
    return this.#builder.blocksFrom(this.dom, this.content_index, page => this.#firstToPlace(page))
  }

  /** Where the page has no block left, to the first one of a later page. */
  ensureContent(): void {
    const last = this.#builder.getPageCount() - 1
    while (!this.dom && this.content_index < last) {
      this.content_index++
      this.updateContent()
    }
  }

  ensureValue(): void {
    this.ensureSpace()
    this.ensureContent()
  }
}
