import type { MarkJson } from '../../document-json.ts'
import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import type { BulletProperties } from './bullets.ts'
import { marksOf, usualSize } from './marks.ts'
import type { RunProperties } from './run-properties.ts'

/** A marker looks like the text that it stands before, but for what is said of it alone. */
export function bulletMarks(
  { font, color, size }: BulletProperties,
  text: RunProperties,
): readonly MarkJson[] {
  const textSize = text.size ?? usualSize
  const own = size && ('points' in size ? size.points : size.share * textSize)
  // Signs of symbol fonts are Unicode by now, which those fonts don't have.
  const latin = font && !isSymbolFont(font) && !font.startsWith('+') ? font : text.latin
  const look: RunProperties = {
    // A larger one would move its line down.
    size: Math.min(own ?? textSize, textSize),
    bold: text.bold,
    italic: text.italic,
    color: color ?? text.color,
    latin,
  }
  return marksOf(look)
}
