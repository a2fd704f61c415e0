import type { AnchoredDrawing } from '../../drawing/placed-drawing.ts'
import { isDecoration } from '../docx-source.ts'
import { leavesRoomBeside } from './header-room.ts'
import { isAmongText, type Surroundings } from './text-around.ts'

/** the highest `z-index` that browsers know */
export const mostLayers = 2 ** 31 - 1

/**
 * In the order of the file, below 0 behind the text. What headers and footers hold is behind the body, but above the
 * pictures in its own lines.
 */
export function layerOf(drawing: AnchoredDrawing, around: Surroundings): number {
  const { source, story, hasLogo } = around
  const { behindText, flowsBeside, order } = drawing.anchor
  if (isDecoration(story)) {
    // The text of the page is read over what its header puts there, and that of the header over its banner.
    const isUnder = flowsBeside && !leavesRoomBeside(drawing, source.page)
    if (isUnder || isAmongText(drawing, around)) return -mostLayers
  }
  const least = hasLogo && !behindText ? 1 : 0
  const own = isDecoration(story) ? 0 : Math.min(order, mostLayers - 1)
  const layer = Math.max(least, own)
  return behindText ? layer - mostLayers : layer
}
