import type { TextMeasures } from '../measuring/text-measures.ts'
import type { InlineResult } from './line-results.ts'

/** Where the spaces begin that a text ends with: at a line's end they hang over it, and no alignment counts them. */
export function findEndingSpaces(text: string): number {
  let from = text.length
  while (from > 0 && isSpace(text.charCodeAt(from - 1))) from--
  return from
}

function isSpace(unit: number): boolean {
  return unit === 0x20 || unit === 0x3000
}

/** Several underlined spaces are a blank to be filled in, which is seen and so has its place in the line. */
export function isBlankAtEnd(text: string, isUnderlined: () => boolean): boolean {
  return text.length - findEndingSpaces(text) > 1 && isUnderlined()
}

/** px that the text takes up from the offset on. */
export function measureFrom(
  { text, displayStyle, metrics }: InlineResult,
  offset: number,
  measures: TextMeasures,
): number {
  const ruler = measures.getRuler()
  if (offset === 0 || !ruler) return metrics.width
  ruler.setStyle(displayStyle)
  const kerning = ruler.measureKerning(text.charCodeAt(offset - 1), text.charCodeAt(offset))
  return ruler.measure(text.slice(offset)).width + kerning
}
