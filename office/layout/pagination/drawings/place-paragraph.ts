import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { firstLineOf } from '../../lines/element-results.ts'
import { findDrawingsOver } from '../../lines/line-over.ts'
import { moveAside, moveDown } from '../../lines/obstacle-places.ts'
import type { ParagraphRooms, Surroundings } from '../../lines/paragraph-rooms.ts'
import type { Stretch } from '../../lines/room-beside.ts'
import { type ColumnPlace, coversFullColumns, placeOnPage } from '../columns/drawings-in-columns.ts'
import { beganPage } from '../noted-ends/noted-page-starts.ts'
import type { BlockPlace } from './block-place.ts'
import type { DrawingPlaces, Refusal } from './drawing-places.ts'
import type { PlacedObstacle } from './placed-obstacles.ts'
import { areSameSurroundings } from './same-surroundings.ts'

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

export const noClearance: Clearance = { gap: 0 }

interface PlacedParagraph {
  readonly block: Element
  readonly node: Node
  readonly page: DrawingPlaces
  /** px from the page's text to the paragraph's column */
  readonly aside: number
  readonly rooms: ParagraphRooms
}

/** Takes in the drawings that the paragraph brings along, and has its lines keep clear of all that stand beside it. */
export function placeParagraph(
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
  const hasObstacle = drawings.some(({ obstacle }) => obstacle)
  if (staysSo && !hasObstacle && !(drawings.length > 0 && beganPage(node))) return noClearance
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
export function placeRest(paragraph: PlacedParagraph, top: number): Clearance {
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
