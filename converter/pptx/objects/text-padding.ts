import type { Sides } from '../../drawing/figure.ts'
import { readFlag } from '../../drawing/read-values.ts'
import type { TextBodyJson } from '../text/read-text-body.ts'
import { sideRoom } from '../text/side-room.ts'
import type { VerticalAlign } from './text-block.ts'
import type { TextFrame, TextSettings } from './text-frame.ts'

/** px between the text and the sides of its room */
export function paddingAround(
  text: TextBodyJson,
  { padding, height, turn, columns }: TextFrame,
  { anchorCtr, wrap }: TextSettings,
  align: VerticalAlign,
): Sides {
  const isMiddle = readFlag(anchorCtr) && wrap !== 'none' && !columns && !turn
  const side = isMiddle ? sideRoom(text) : 0
  const { top, bottom } = withinHeight(padding, height, align)
  return {
    left: padding.left + side,
    right: padding.right + side,
    top,
    bottom,
  }
}

/**
 * The engine has no text whose room is less than nothing high. Where the insets ask for that, the room is the line at
 * which the text ends or has its middle.
 */
function withinHeight(padding: Sides, height: number, align: VerticalAlign): Sides {
  const excess = padding.top + padding.bottom - height
  if (excess <= 0 || align < 0) return padding
  const ofTop = align === 0 ? excess / 2 : excess
  return { ...padding, top: padding.top - ofTop, bottom: padding.bottom - excess + ofTop }
}
