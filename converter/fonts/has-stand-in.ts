import { isStandIn } from '#common/fonts/drawn-font.ts'
import { findFont } from '#common/fonts/font-table.ts'
import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'

/** A full stop or a bullet in another font makes no line longer. */
const inWords = /[\p{L}\p{N}]/u

/** Whether a text that a file has in this font is drawn in other letters than its author saw. */
export function hasStandIn(text: string, font: string): boolean {
  // Few fonts have Hebrew and Arabic letters: whatever a text names, each device draws them in one of its own.
  return rightToLeftLetter.test(text) || (inWords.test(text) && isStandIn(font))
}

/** Whether nothing is known of how wide its letters were. */
export const isInUnknownFont = (text: string, font: string): boolean =>
  inWords.test(text) && hasStandIn(text, font) && findFont(font) === undefined
