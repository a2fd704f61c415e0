import { pxFromPt } from '#common/css-units.ts'
import { findFont } from '#common/fonts/font-table.ts'
import { isEastAsian } from '../../fonts/font-lines.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import type { GatheredParagraph } from '../text/gathered-paragraph.ts'
import type { LineFont } from '../text/run-format.ts'
import { gridOf } from './line-heights.ts'
import { spacedLine, wholeTwips } from './spaced-line.ts'

/**
 * px by which a marker makes its line higher than the others: signs mostly reach further up or down than the letters of the
 * text, and count like these. One that is lowered by `lowered` px reaches up less, and is given no more room below.
 */
export function riseForMarker(
  paragraph: GatheredParagraph,
  marker: LineFont,
  lowered: number,
  source: DocxSource,
): number {
  const { lineFont: letters, properties } = paragraph
  const [own, other] = [reachOf(letters), reachOf(marker)]
  const above = other.above - lowered
  if (above <= own.above && other.below <= own.below) return 0
  const whole =
    wholeTwips(Math.max(own.above, above)) + wholeTwips(Math.max(own.below, other.below))
  const grid = gridOf(paragraph, source)
  const heightFor = (single: number) => spacedLine(single, properties.line, grid)
  return round(heightFor(whole) - heightFor(letters.lineHeight))
}

/** px above and below the baseline. The gap that a font asks for is above; what East Asian fonts get is at both sides. */
function reachOf({ name, size, lineHeight }: LineFont) {
  const font = findFont(name)
  const { ascent = 0, descent = 0 } = font ?? {}
  const gap = isEastAsian(font) ? 0 : (font?.gap ?? 0)
  const share = pxFromPt(size) / 1000
  const below = descent * share + Math.max(0, lineHeight - (ascent + descent + gap) * share) / 2
  return { above: lineHeight - below, below }
}
