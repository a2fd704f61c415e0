import type { DrawingJson } from '../../document-json.ts'
import type { AnchoredDrawing } from '../../drawing/placed-drawing.ts'
import { round } from '../../round.ts'
import { topOnPage } from './anchor-place.ts'
import { leavesRoomBeside } from './header-room.ts'
import { flowsAround, type Surroundings } from './text-around.ts'

/** Whether text keeps clear of a drawing that stands at its own place. */
export function keepsTextOff(drawing: AnchoredDrawing, around: Surroundings): boolean {
  const { anchor, width } = drawing
  // The frame of an empty paragraph is as wide as its text.
  if (width <= 0 || anchor.overlapsText || anchor.behindText) return false
  return reachesIntoText(drawing, around) || flowsAround(drawing, around)
}

/** Whether a drawing of a header or footer has text beside or below it that belongs to the page. */
function reachesIntoText(
  drawing: AnchoredDrawing,
  { source, story, frame }: Surroundings,
): boolean {
  const { page } = source
  const { kind } = story
  // What covers most of the page is its ground.
  const isGround = drawing.height > page.contentHeight / 2 && !leavesRoomBeside(drawing, page)
  if (isGround) return false
  const top = topOnPage(drawing, page)
  // `placeByPage` tells once the whole header is read.
  if (top === undefined) return kind === 'header' && frame.depth === 0 && drawing.anchor.flowsBeside
  if (kind === 'header') return top + drawing.height > page.top
  return kind === 'footer' && top < page.top + page.contentHeight
}

/** px; this far to either side is beyond the edge of any page */
const wayOut = 10_000

/** px (2 cm): narrower room beside a drawing stays empty where the drawing's `textSide` is "roomy" */
const roomyWidth = 75.6

/** Lengths are px. */
interface ObstaclePlace {
  /** of the drawing, from the left edge of the text */
  readonly left: number
  /** from where the drawing's own place counts */
  readonly top: number
  readonly textWidth: number
  readonly isOnEachPage: boolean
}

/** A drawing with text only above and below it is an obstacle as wide as the page, wherever it stands itself. */
export function makeObstacle(
  { anchor, width, height }: AnchoredDrawing,
  { left, top, textWidth, isOnEachPage }: ObstaclePlace,
): NonNullable<DrawingJson['obstacle']> {
  const { distance, textSide } = anchor
  const [start, end] = [left - distance.left, left + width + distance.right]
  const isRoomy = Math.max(start, textWidth - end) >= roomyWidth
  // Tables stand over what a header holds beside the text, but below its banners.
  const needsRoom = textSide === 'roomy' || isOnEachPage
  const flowsBeside = anchor.flowsBeside && (isRoomy || !needsRoom)
  const isAtLeft = left + width / 2 < textWidth / 2
  const isOnLargest = textSide === 'largest' || textSide === 'roomy'
  const side = isOnLargest ? (isAtLeft ? 'right' : 'left') : textSide
  return {
    left: flowsBeside && side !== 'right' ? round(start) : -wayOut,
    top: round(top - distance.top),
    right: flowsBeside && side !== 'left' ? round(end) : wayOut,
    bottom: round(top + height + distance.bottom),
  }
}
