import { cssFont, measuringContext } from '#common/measuring-context.ts'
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

/** px that the engine keeps free at either side of a marker */
const markerPadding = 2

/** px that the engine's own marker needs */
export function markerWidth(text: string, marks: readonly MarkJson[]): number {
  const context = measuringContext()
  if (!context) return 0
  const value = (name: string) => marks.find(({ _ }) => _ === name)?.value
  context.font = cssFont(Number(value('font_size')) / 0.75, String(value('font_family')))
  return context.measureText(text).width + 2 * markerPadding
}
