import type { DrawingConfig, Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import { placeTolerance } from '../../lines/obstacle-places.ts'
import { leavesRoomBeside } from '../larger-than-pages.ts'
import type { BlockPlace } from './block-place.ts'
import { boxOf, isObstacleOver } from './drawing-boxes.ts'

/**
 * Whether a paragraph has to go to the next page, as its drawings would be cut off at the paper's end here, or lie on the footer.
 * Some are meant to lie on the footer: those whose paragraph would leave more than half of the paper empty, or more than the
 * height of its drawings, if it went.
 */
export function endsTooLow(
  drawings: readonly DrawingConfig[],
  origin: number,
  place: BlockPlace,
): boolean {
  const { top, paperBottom, footerTop } = place
  const boxes = withGroups(drawings)
  const lowest = Math.max(0, ...boxes.map(({ bottom }) => bottom))
  if (lowest === 0) return false
  if (origin + lowest > paperBottom + placeTolerance) return true
  if (isMostlyEmpty(place)) return false
  const height = lowest - Math.min(...boxes.map(box => box.top))
  return origin + lowest > footerTop + placeTolerance && footerTop - top < height
}

/**
 * Whether drawings lie on the footer here, but have room above that on the next page. So a paragraph goes there that began a page
 * for its author. This counts drawings that let text pass, too.
 */
export function haveRoomOnNext(
  drawings: readonly DrawingConfig[],
  origin: number,
  { footerTop }: BlockPlace,
): boolean {
  const bottoms = drawings.flatMap(one => (one.alignment === 'over' ? boxOf(one).bottom : []))
  const lowest = Math.max(0, ...bottoms)
  const room = footerTop + placeTolerance
  return lowest <= room && origin + lowest > room
}

/** Whether more than half of the paper is below the block's place. */
const isMostlyEmpty = ({ top, paperTop, paperBottom }: BlockPlace): boolean =>
  paperBottom - top > (paperBottom - paperTop) / 2

/** px that drawings with text beside them stand higher for the paper to hold them, instead of leaving most of it empty */
export function findExcess(
  drawings: readonly DrawingConfig[],
  origin: number,
  place: BlockPlace,
): number {
  const { top, paperTop, paperBottom } = place
  const boxes = withGroups(drawings)
  const excess = Math.max(0, ...boxes.map(({ bottom }) => origin + bottom - paperBottom))
  if (excess === 0 || top <= 0 || !isMostlyEmpty(place)) return 0
  const isHeld = boxes.every(box => origin + box.top - excess >= paperTop)
  return isHeld && drawings.every(({ obstacle }) => !obstacle || leavesRoomBeside(obstacle))
    ? excess
    : 0
}

/** The drawings that keep text out, and those in one group with them: only the first of a group has an obstacle, for all. */
export function withGroups(drawings: readonly DrawingConfig[]): Obstacle[] {
  const orders = new Set(drawings.filter(isObstacleOver).map(({ order }) => order))
  const isMember = ({ alignment, order }: DrawingConfig) =>
    alignment === 'over' && orders.has(order)
  return drawings.filter(isMember).map(boxOf)
}
