import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'
import { findDrawingsOver } from '../../lines/line-over.ts'
import { moveAside, moveDown } from '../../lines/obstacle-places.ts'
import type { ParagraphRooms } from '../../lines/paragraph-rooms.ts'
import type { ColumnPlace } from '../columns/drawings-in-columns.ts'
import type { BlockPlace } from './block-place.ts'
import { DrawingPlaces } from './drawing-places.ts'
import { type Clearance, noClearance, placeParagraph, placeRest } from './place-paragraph.ts'
import { boxOfTable, findGap } from './table-gap.ts'

/**
 * Drawings that text flows around stand where their paragraph begins, and may be higher than that: then the
 * blocks around it keep clear of them, too. Where those stand is only known while the page is filled.
 */
export class TextAroundDrawings {
  readonly #rooms: ParagraphRooms | undefined
  readonly #pages = new Map<number, DrawingPlaces>()

  constructor(draw: DrawPlugin) {
    this.#rooms = draw.pm.getPlugin('line_breaker')?.rooms
  }

  /** The page is filled from its top on. `drawings` are those of its header and footer. */
  beginPage(index: number, drawings: readonly DrawingConfig[], paperTop: number): void {
    this.#pages.delete(index)
    if (drawings.length > 0) this.#ensurePage(index).keepClearOf(drawings, paperTop)
  }

  /** The page is filled from its top again, around the drawings that have come to rest. */
  beginAgain(index: number): void {
    this.#pages.get(index)?.beginAgain()
  }

  /** Takes in the drawings that the block brings along. Gives what it needs to keep clear of those that are there. */
  place(block: Element, place: BlockPlace, columns?: ColumnPlace): Clearance {
    const node = peekRecord(block)?.node
    if (!node || !this.#rooms || node.is('PageBreak')) return noClearance
    const page = this.#ensurePage(place.page)
    page.countBlock()
    const aside = columns?.column.left ?? 0
    if (!node.is('Paragraph')) {
      const table = moveAside(boxOfTable(block, node, place.top), aside)
      const gap = findGap(table, page.obstacles)
      page.addTable(moveDown(table, gap))
      return { gap }
    }
    const paragraph = { block, node, page, aside, rooms: this.#rooms }
    return previousSegment(block)
      ? placeRest(paragraph, place.top)
      : placeParagraph(paragraph, place, columns)
  }

  #ensurePage(index: number): DrawingPlaces {
    const known = this.#pages.get(index)
    if (known) return known
    const added = new DrawingPlaces()
    this.#pages.set(index, added)
    return added
  }

  /** px from the top of the page's content to the end of the lowest drawing */
  bottomOf(page: number): number {
    return this.#pages.get(page)?.obstacles.bottom ?? 0
  }

  /** Neither the page nor the paragraph has any drawing that lines would keep clear of. */
  hasTextOnly(page: number, paragraph: Element): boolean {
    const node = peekRecord(paragraph)?.node
    if (!node || this.bottomOf(page) > 0 || findDrawingsOver(node).length > 0) return false
    return this.#rooms?.getSurroundings(node).stretches.length === 0
  }

  /**
   * The page is full, and the blocks have no room there. Tells whether the page has to be filled
   * from its top again, since text has made room for drawings that go to the next page.
   */
  endPage(index: number, blocks: readonly Element[]): boolean {
    const page = this.#pages.get(index)
    for (const node of nodesBeginningIn(blocks)) page?.leave(node)
    return page?.end() ?? false
  }

  /** The column is full, and the blocks go to the next one. */
  endColumn(index: number, blocks: readonly Element[]): void {
    const page = this.#pages.get(index)
    for (const node of nodesBeginningIn(blocks)) page?.leaveColumn(node)
  }
}

const nodesBeginningIn = (blocks: readonly Element[]): Node[] =>
  blocks.flatMap(block => (previousSegment(block) ? [] : (peekRecord(block)?.node ?? [])))
