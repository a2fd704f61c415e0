import { pxFromPt } from '#common/css-units.ts'
import { findFont } from '#common/fonts/font-table.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import type { GatheredParagraph } from '../text/gathered-paragraph.ts'
import type { LineFont } from '../text/run-format.ts'
import { gridOf } from './line-heights.ts'
import { spacedLine } from './spaced-line.ts'

/**
 * px by which a marker makes its line higher than the others: signs mostly reach further up or down than the letters of the
 * text, and count like these.
 */
export function riseForMarker(
  paragraph: GatheredParagraph,
  marker: LineFont,
  source: DocxSource,
): number {
  const { lineFont: letters, properties } = paragraph
  const belowLetters = belowBaseline(letters)
  const belowMarker = belowBaseline(marker)
  const above = Math.max(letters.lineHeight - belowLetters, marker.lineHeight - belowMarker)
  const whole = above + Math.max(belowLetters, belowMarker)
  const grid = gridOf(paragraph, source)
  const heightFor = (own: number) => spacedLine(own, properties.line, grid)
  return round(heightFor(whole) - heightFor(letters.lineHeight))
}

/** px. The gap that a font asks for is above its letters; what East Asian fonts get is at both sides. */
function belowBaseline({ name, size, lineHeight }: LineFont): number {
  const { ascent = 0, descent = 0, gap = 0 } = findFont(name) ?? {}
  const share = pxFromPt(size) / 1000
  return descent * share + Math.max(0, lineHeight - (ascent + descent + gap) * share) / 2
}
