import type { TextDirection } from '#common/text/characters/text-direction.ts'
import { tolerance } from '#common/text/lines/line-box-metrics.ts'
import { runsLeftToRight } from '#office/text/embedding-levels.ts'
import { measureFontMetrics } from '../measuring/font-metrics.ts'
import { measureTextWidth } from '../measuring/text-width.ts'
import {
  CELL_TEXT_DEFAULT_STYLE,
  type CellFontOptions,
  getFontVariant,
  toCanvasFont,
} from './cell-fonts.ts'
import { TextBlock, TextFragment, TextLine } from './text-block.ts'

/** Line ends, tabs, and what else the line breaker treats in a way of its own. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it looks for
const needsBreaker = /[\u0000-\u001f\u007f-\u009f\u00ad\u2028\u2029]/

/**
 * What most cells hold, a short text that stands on one line, without the work of breaking lines. Gives
 * nothing for other texts.
 */
export function layoutSingleLine(
  text: string,
  { font, forceBold, forceItalic }: CellFontOptions,
  direction: TextDirection,
  width: number,
): TextBlock | undefined {
  if (!text || !runsLeftToRight(text, direction) || needsBreaker.test(text)) return undefined
  const ownFont = getFontVariant(font, forceBold, forceItalic)
  const cssFont = toCanvasFont(ownFont)
  const textWidth = measureTextWidth(text, cssFont)
  if (textWidth > width + tolerance) return undefined

  const line = new TextLine(measureLineBox(cssFont))
  line.addTextFragment(new TextFragment(text, textWidth, ownFont))
  const block = new TextBlock(direction)
  block.addTextLine(line)
  return block
}

/** No line is lower than the default font asks for. */
function measureLineBox(font: string): { height: number; lineBoxAscent: number } {
  const own = measureFontMetrics({ font })
  const least = measureFontMetrics(CELL_TEXT_DEFAULT_STYLE)
  const lineBoxAscent = Math.max(own.lineBoundingBoxAscent, least.lineBoundingBoxAscent)
  const descent = Math.max(own.lineBoundingBoxDescent, least.lineBoundingBoxDescent)
  return { height: lineBoxAscent + descent, lineBoxAscent }
}
