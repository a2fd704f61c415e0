import type { DrawingConfig, Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { firstLineOf } from '../../lines/element-results.ts'
import { findDrawingsOver } from '../../lines/line-over.ts'
import { moveAside, moveDown } from '../../lines/obstacle-places.ts'
import type { ParagraphRooms, Surroundings } from '../../lines/paragraph-rooms.ts'
import type { Stretch } from '../../lines/room-beside.ts'
import { type ColumnPlace, coversFullColumns, placeOnPage } from '../columns/drawings-in-columns.ts'
import type { BlockPlace } from './block-place.ts'
import { DrawingPlaces, type Refusal } from './drawing-places.ts'
import type { PlacedObstacle } from './placed-obstacles.ts'
import { areSameSurroundings } from './same-surroundings.ts'
import { boxOfTable, findGap } from './table-gap.ts'

/** What a block needs to keep clear of the drawings on its page. */
export interface Clearance extends Refusal {
  /** the block's lines are other ones than before and have to be drawn again */
  readonly isStale?: boolean
  /** px that it has to stand lower */
  readonly gap: number
}

/**
 * To keep the rest of a paragraph clear of the drawings on its page, all of its lines are broken anew, those on the pages before
 * included. With more lines before than this, that takes too long, and the rest lies under the drawings.
 */
const mostLinesBefore = 2000

const noClearance: Clearance = { gap: 0 }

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

interface PlacedParagraph {
  readonly block: Element
  readonly node: Node
  readonly page: DrawingPlaces
  /** px from the page's text to the paragraph's column */
  readonly aside: number
  readonly rooms: ParagraphRooms
}

function placeParagraph(
  paragraph: PlacedParagraph,
  place: BlockPlace,
  columns: ColumnPlace | undefined,
): Clearance {
  const { block, node, page, aside, rooms } = paragraph
  const own = findDrawingsOver(node)
  const drawings = columns ? own.map(drawing => placeOnPage(drawing, columns)) : own
  const before = rooms.getSurroundings(node)
  // Nearly all paragraphs have nothing beside them, neither now nor where they stood before: these are done at once.
  const isAlone = page.obstacles.bottom === 0 && before.stretches.length === 0
  const down = drawings.length > 0 ? place.drawingsTop - place.top : 0
  const staysSo = isAlone && before.drawingsDown === down
  if (staysSo && !drawings.some(({ obstacle }) => obstacle)) return noClearance
  const start = place.top + PmElement.fly(block)!.getTopPaddingHeight()
  const findStart = (others: readonly PlacedObstacle[]) =>
    place.top + rooms.findStart(node, countFrom(start, others, aside))
  const coversColumns = columns && drawings.some(drawing => coversFullColumns(drawing, columns))
  const origin = page.placeDrawings(node, drawings, findStart, { ...place, coversColumns })
  if (typeof origin !== 'number') return { ...noClearance, ...origin }

  const obstacles = countFrom(start, page.obstacles.below(place.top), aside)
  const stretches = obstacles.length > 0 ? [{ firstLine: 0, obstacles }] : []
  return surround(paragraph, { drawingsDown: origin - place.top, stretches })
}

/** What the page before had no room for may meet other drawings than what stands there. */
function placeRest(paragraph: PlacedParagraph, top: number): Clearance {
  const { block, node, page, aside, rooms } = paragraph
  const before = rooms.getSurroundings(node)
  const firstLine = firstLineOf(block)
  const isAlone = page.obstacles.bottom === 0 && before.stretches.length === 0
  if (isAlone || !firstLine || firstLine > mostLinesBefore) return noClearance
  /** the lines with which the paragraph's parts on the pages before begin: what these have beside them stays as it is */
  const cuts = new Set([0])
  for (let at = previousSegment(block); at; at = previousSegment(at)) {
    cuts.add(firstLineOf(at) ?? 0)
  }
  const obstacles = countFrom(
    top + PmElement.fly(block)!.getTopPaddingHeight(),
    page.obstacles.below(top),
    aside,
  )
  const known = before.stretches.filter(stretch => cuts.has(stretch.firstLine))
  const isBeside = obstacles.length > 0 || reachesOver(known, block)
  const stretches = isBeside ? [...known, { firstLine, obstacles }] : known
  return surround(paragraph, { ...before, stretches })
}

/** Has the paragraph break its lines by what is around it, unless they stay as they are. */
function surround({ block, node, rooms }: PlacedParagraph, surroundings: Surroundings): Clearance {
  // Obstacles below a whole paragraph don't matter to its lines.
  const height = nextSegment(block) ? Number.POSITIVE_INFINITY : heightOf(block)
  if (areSameSurroundings(surroundings, rooms.getSurroundings(node), height)) return noClearance
  rooms.setSurroundings(node, surroundings)
  return { ...noClearance, isStale: true }
}

const nodesBeginningIn = (blocks: readonly Element[]): Node[] =>
  blocks.flatMap(block => (previousSegment(block) ? [] : (peekRecord(block)?.node ?? [])))

/** The obstacles as a block's lines count them: from `start` down, and from its column, `aside` px from the page's text. */
const countFrom = (
  start: number,
  obstacles: readonly PlacedObstacle[],
  aside: number,
): Obstacle[] => obstacles.map(obstacle => moveAside(moveDown(obstacle, -start), -aside))

/** Whether what the paragraph has beside it on the pages before is higher than its lines there. */
function reachesOver(stretches: readonly Stretch[], rest: Element): boolean {
  let height = 0
  for (let at = previousSegment(rest); at; at = previousSegment(at)) {
    height += PmElement.fly(at)!.getContentHeight()
    const firstLine = firstLineOf(at) ?? 0
    const stretch = stretches.find(each => each.firstLine === firstLine)
    if (stretch) return stretch.obstacles.some(({ bottom }) => bottom > height)
  }
  return false
}
