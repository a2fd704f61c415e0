import { pxFromPt } from '#common/css-units.ts'
import { TextBlock, TextLine } from '#office/text/cells/text-block.ts'
import { SheetConstants } from '../shared/constants.ts'

/** A text is laid out in so many times the height of its row, to see whether it fits with its lines closer together. */
export const looseness = 1.5
/** px above and below a text together, once its lines were moved closer. Others have `textMargin`. */
const leastMargin = 2

const known = new WeakMap<TextBlock, { readonly height: number; readonly fitted: TextBlock }>()

/**
 * The text for a row of a fixed height, in px. Lines are laid out at least as high as those of the usual font size,
 * which is more than small letters need. Where the row is too low for that, they are moved closer together, if all
 * lines fit then.
 */
export function closeLines(block: TextBlock, height: number): TextBlock {
  const surplus = block.getHeight() - (height - leastMargin)
  if (surplus <= 0) return block
  const last = known.get(block)
  if (last?.height === height) return last.fitted
  const lines = [...block]
  const closer = Math.ceil(surplus / lines.length)
  const fits = lines.length > 1 && lines.every(line => line.lineHeight - closer >= sizeOf(line))
  const fitted = fits ? lowerLines(block, closer) : block
  known.set(block, { height, fitted })
  return fitted
}

/** The largest font size in the line, in px: closer than that, letters of two lines would touch. */
function sizeOf({ fragments }: TextLine): number {
  let size = 0
  for (const fragment of fragments) {
    const font = fragment.getFont()
    // Line ends have none.
    if (font) size = Math.max(size, font.size || SheetConstants.DEFAULT_FONT_SIZE)
  }
  return pxFromPt(size)
}

function lowerLines(block: TextBlock, closer: number): TextBlock {
  const lower = new TextBlock(block.getDirection())
  for (const line of block) {
    const height = line.lineHeight - closer
    const lineBoxAscent = (line.baselineOffset * height) / line.lineHeight
    const lowerLine = new TextLine({ height, lineBoxAscent })
    for (const fragment of line) lowerLine.addTextFragment(fragment)
    lower.addTextLine(lowerLine)
  }
  return lower
}
