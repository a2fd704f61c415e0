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

/** A text at a line's end, and the offset from which on its spaces hang over that. */
interface HangingSpaces<Place> {
  readonly place: Place
  readonly inline: InlineResult
  readonly from: number
}

interface LineEnd<Place> {
  /** from the last text on */
  readonly hanging: readonly HangingSpaces<Place>[]
  /** Underlined spaces are a blank to be filled in, which is seen and so has its place in the line. */
  readonly isBlank: boolean
}

/** Looks at what stands in a line, from its end on. A blank may consist of several texts; a single space is none. */
export function findLineEnd<Place>(
  fromEnd: Iterable<Place>,
  inlineOf: (place: Place) => InlineResult | undefined,
  isUnderlined: (place: Place) => boolean,
): LineEnd<Place> {
  const hanging: HangingSpaces<Place>[] = []
  /** Underlined spaces that were found last: how many, and in how many texts */
  let [spaces, texts] = [0, 0]
  for (const place of fromEnd) {
    const inline = inlineOf(place)
    if (!inline || inline.item.type === 'break') continue
    if (inline.item.type !== 'text') break
    const from = findEndingSpaces(inline.text)
    const own = inline.text.length - from
    if (own === 0) break
    hanging.push({ place, inline, from })
    ;[spaces, texts] = isUnderlined(place) ? [spaces + own, texts + 1] : [0, 0]
    if (spaces > 1) {
      // The texts of the blank were added last. Only what stands behind them hangs.
      hanging.length -= texts
      return { hanging, isBlank: hanging.length === 0 }
    }
    if (from > 0) break
  }
  return { hanging, isBlank: false }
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
