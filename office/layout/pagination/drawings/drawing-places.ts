import type { DrawingConfig, Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { moveDown, placeTolerance } from '../../lines/obstacle-places.ts'
import { beganPage } from '../noted-ends/noted-page-starts.ts'
import type { BlockPlace } from './block-place.ts'
import { findClearPlace } from './clear-place.ts'
import { isObstacleOver, solidBoxOf } from './drawing-boxes.ts'
import { endsTooLow, findExcess, haveRoomOnNext } from './lowest-drawings.ts'
import { type PlacedObstacle, PlacedObstacles } from './placed-obstacles.ts'

/** Why a paragraph can't stand where its turn came. */
export interface Refusal {
  /** Its drawings have no room on the page, so it goes to the next one with them. */
  readonly isTooHigh?: boolean
  /** A drawing of its own stands beside what is above: the page has to be filled from its top again. */
  readonly startsAgain?: boolean
}

/**
 * How many blocks of a page or cell may be placed in all once it was filled again for a drawing that stands beside what is
 * above its paragraph. Pages that people make need some hundred. After that, drawings stand no higher than their paragraphs.
 */
const mostPlacedAgain = 1500

/** Of the tables above it, a drawing keeps clear of the last ones only: others may number thousands. */
const mostTables = 100

/** Where drawings stand on a page, or in a cell, while it is being filled. */
export class DrawingPlaces {
  readonly obstacles = new PlacedObstacles()
  /**
   * The paragraphs with drawings beside what is above them, and what these count from. The drawings stay there
   * when the text that makes room for them moves their paragraph: so everything comes to rest.
   */
  readonly #settled = new Map<Node, number>()
  /** the settled paragraphs whose turn came since the page was begun, or begun again */
  readonly #reached = new Set<Node>()
  /** the paragraphs that go to the next page, as their drawings have no room here */
  readonly #sentOn = new Set<Node>()
  /** the paragraphs that go to the next column or page, as their drawings would end too low here */
  readonly #tooLow = new Set<Node>()
  /** the last tables that were placed: drawings of paragraphs further down stay below them */
  #tables: Obstacle[] = []
  /** the paragraphs that went to another column though text had made room for their drawings already */
  readonly #moved = new Set<Node>()
  #placedAgain = 0

  /** Takes in the drawings of the page's header and footer that the text flows around. */
  keepClearOf(drawings: readonly DrawingConfig[], paperTop: number): void {
    const obstacles = placeObstacles(drawings, 0, paperTop)
    this.obstacles.set(
      undefined,
      obstacles.map(each => ({ ...each, isOfPage: true })),
    )
  }

  /** Called for each block before it is placed, for `mostPlacedAgain`. */
  countBlock(): void {
    if (this.#settled.size > 0) this.#placedAgain++
  }

  addTable(table: Obstacle): void {
    this.#tables.push(table)
    if (this.#tables.length > mostTables) this.#tables.shift()
  }

  /**
   * Gives what the paragraph's drawings count from. `findStart` tells where its text begins beside those that
   * are there.
   */
  placeDrawings(
    paragraph: Node,
    drawings: readonly DrawingConfig[],
    findStart: (others: readonly PlacedObstacle[]) => number,
    place: BlockPlace,
  ): number | Refusal {
    const { top, paperTop } = place
    if (drawings.length === 0) return top
    const settled = this.#settled.get(paragraph)
    if (settled !== undefined) {
      this.#reached.add(paragraph)
      return settled
    }
    const isSentOn = this.#sentOn.has(paragraph) || this.#tooLow.has(paragraph)
    if (top > 0 && isSentOn) return { isTooHigh: true }
    this.obstacles.delete(paragraph)

    const origin = this.#findOrigin(drawings, findStart, place)
    const staysInText = drawings.some(drawing => drawing.staysInText)
    const edges = staysInText ? { ...place, paperBottom: place.textBottom } : place
    const isTooLow =
      endsTooLow(drawings, origin, edges) ||
      (beganPage(paragraph) && haveRoomOnNext(drawings, origin, place))
    if (top > 0 && isTooLow) {
      this.#tooLow.add(paragraph)
      return { isTooHigh: true }
    }
    const own = placeObstacles(drawings, origin, paperTop).map(each => spareAbove(each, top))
    const highest = Math.min(top, ...own.filter(({ bottom }) => bottom > 0).map(each => each.top))
    const coversColumns = place.coversColumns && !this.#moved.has(paragraph)
    // No text above the paragraph is beside its drawings, so none has to make room for them.
    if (!coversColumns && (top <= 0 || highest > top - placeTolerance)) {
      this.obstacles.set(paragraph, own)
      return origin
    }
    if (this.#placedAgain > mostPlacedAgain) {
      // Down to the paragraph's own top
      const lower = origin + top - highest
      this.obstacles.set(paragraph, placeObstacles(drawings, lower, paperTop))
      return lower
    }
    this.#settled.set(paragraph, origin)
    this.obstacles.set(paragraph, own)
    return { startsAgain: true }
  }

  /** px: where the paragraph would begin if its text had nothing to keep clear of, or the next place free for its drawings */
  #findOrigin(
    drawings: readonly DrawingConfig[],
    findStart: (others: readonly PlacedObstacle[]) => number,
    place: BlockPlace,
  ): number {
    const { top, drawingsTop, paperTop } = place
    const boxes = drawings.filter(isObstacleOver).map(solidBoxOf)
    const others = this.obstacles.below(top + Math.min(0, ...boxes.map(box => box.top)))
    // Drawings of the text stand over those of headers and footers.
    const own = others.filter(({ isOfPage }) => !isOfPage)
    const inTheWay = { drawings: own.map(({ drawing }) => drawing), tables: this.#tables }
    const findPlace = (start: number) => findClearPlace(boxes, inTheWay, start, paperTop)
    const staysThere =
      drawings.every(drawing => drawing.mayOverlap || !drawing.obstacle) ||
      findPlace(drawingsTop) === drawingsTop
    const clear = staysThere ? drawingsTop : findPlace(findStart(others))
    return clear - findExcess(drawings, clear, place)
  }

  /** The paragraph has no room here after all. */
  leave(paragraph: Node): void {
    this.#reached.delete(paragraph)
    this.obstacles.delete(paragraph)
  }

  /** It goes to the next column, and its drawings with it. */
  leaveColumn(paragraph: Node): void {
    this.leave(paragraph)
    this.#tooLow.delete(paragraph)
    if (this.#settled.delete(paragraph)) this.#moved.add(paragraph)
  }

  /**
   * Tells whether the page has to be filled from its top again: text has made room for drawings whose paragraphs go to
   * the next page.
   */
  end(): boolean {
    const missing = [...this.#settled.keys()].filter(paragraph => !this.#reached.has(paragraph))
    for (const paragraph of missing) {
      this.#settled.delete(paragraph)
      this.#sentOn.add(paragraph)
    }
    return missing.length > 0
  }

  /** The page is filled from its top again. Only settled drawings are there from the start on. */
  beginAgain(): void {
    this.obstacles.keep(this.#settled)
    this.#reached.clear()
    this.#tables = []
  }
}

/**
 * The obstacle without the space that the drawing keeps free above itself, where that reaches over the paragraph's `top`: the
 * text above needn't move for it.
 */
function spareAbove(obstacle: PlacedObstacle, top: number): PlacedObstacle {
  const isBelow = obstacle.top < top && obstacle.drawing.top > top - placeTolerance
  return isBelow ? { ...obstacle, top } : obstacle
}

function placeObstacles(
  drawings: readonly DrawingConfig[],
  origin: number,
  paperTop: number,
): PlacedObstacle[] {
  return drawings.flatMap(config => {
    const { alignment, obstacle } = config
    if (!obstacle) return []
    const from = alignment === 'over-page' ? paperTop : origin
    const drawing = moveDown(solidBoxOf(config), from)
    return [{ ...moveDown(obstacle, from), drawing, isOfPage: false }]
  })
}
