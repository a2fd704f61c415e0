import type { TextFill } from '#common/number-format/section-writer.ts'
import { toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import { type TextBlock, TextFragment, TextLine } from '#office/text/cells/text-block.ts'
import { measureTextWidth } from '#office/text/measuring/text-width.ts'

/** A text that is stretched to the width of its cell, as in "$      1,000". */
export interface FilledText {
  /** at the left edge */
  readonly head: TextLine
  /** at the right edge */
  readonly tail: TextLine
  /** What is repeated between the two, null for an empty space. */
  readonly filler: TextLine | null
}

/** The text alone is the key: its number format gives it and its filling together. */
const known = new WeakMap<TextBlock, FilledText>()

/** Null for texts of several lines or fonts, and for those from right to left. */
export function cutFilledText(text: TextBlock, fill: TextFill): FilledText | null {
  let filled = known.get(text)
  if (!filled) {
    const [line, ...others] = text
    const fragment = line?.fragments[0]
    if (!line || !fragment || others.length || line.fragments.length > 1 || fragment.getRtl()) {
      return null
    }
    const whole = fragment.getText()
    filled = {
      head: createLineLike(line, fragment, whole.slice(0, fill.at)),
      tail: createLineLike(line, fragment, whole.slice(fill.at)),
      filler: fill.char.trim() ? createLineLike(line, fragment, fill.char) : null,
    }
    known.set(text, filled)
  }
  return filled
}

function createLineLike(line: TextLine, fragment: TextFragment, text: string): TextLine {
  const font = fragment.getFont()
  const width = font && text ? measureTextWidth(text, toCanvasFont(font)) : 0
  const piece = new TextLine({ height: line.lineHeight, lineBoxAscent: line.baselineOffset })
  piece.addTextFragment(new TextFragment(text, width, font))
  return piece
}
