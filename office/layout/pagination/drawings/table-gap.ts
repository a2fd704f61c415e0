import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { tableState } from '#office/schema/node-state.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import { placeTolerance } from '../../lines/obstacle-places.ts'
import { repeatedHeightOf } from '../filling/repeated-heading.ts'
import { largerThanPages, leavesRoomBeside } from '../larger-than-pages.ts'
import type { PlacedObstacles } from './placed-obstacles.ts'

/**
 * px that a table goes down for the obstacles that it would meet, of which those that end first come first. The space that a
 * drawing keeps free above itself doesn't count: a table right above the drawing's paragraph reaches into it, too. Of the
 * drawings in headers and footers, a table only keeps clear of banners without room beside them, and only with its top.
 */
export function findGap(table: Obstacle, obstacles: PlacedObstacles): number {
  let gap = 0
  for (const obstacle of obstacles.below(table.top)) {
    const { left, right, bottom, drawing, isOfPage } = obstacle
    const isUnder = isOfPage && leavesRoomBeside(obstacle)
    const isBeside = isUnder || left >= table.right || right <= table.left
    const end = isOfPage ? table.top + 2 * placeTolerance : table.bottom
    const isMet = drawing.top < end + gap - placeTolerance && bottom > table.top + gap
    if (isMet && !isBeside) gap = bottom - table.top
  }
  return gap
}

/** px: where the table would stand with nothing in its way */
export function boxOfTable(block: Element, node: Node, top: number): Obstacle {
  const width = node.is('Table') ? (tableState(node).width ?? 0) : Number.POSITIVE_INFINITY
  // A table may be the frame of a paragraph, which runs on behind drawings that the words keep clear of.
  const left = Number(node.attrs.wordsLeft ?? 0)
  const right = Math.min(width, Number(node.attrs.wordsRight ?? width))
  return { left, top, right, bottom: top + heightWithRest(block) }
}

/** px of the table with what goes on on further pages, up to more than a page holds; without the space above it */
function heightWithRest(block: Element): number {
  let height = repeatedHeightOf(block)
  for (let at: Element | undefined = block; at && height < largerThanPages; at = nextSegment(at)) {
    height += PmElement.fly(at)!.getContentHeight()
  }
  return height
}
