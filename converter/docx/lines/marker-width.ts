import { pxFromPt } from '#common/css-units.ts'
import { koreanLetter } from '#common/text/characters/korean-letter.ts'
import type { MarkJson } from '../../document-json.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { LetterWidths } from '../../fonts/letter-widths.ts'
import { bulletText } from '../numbering/bullet-sign.ts'
import type { NumberingLevel } from '../numbering/numbering-level.ts'
import { numberText } from '../numbering/written-number.ts'
import type { LineFont } from '../text/run-format.ts'

/** The marker of one item. */
export interface Marker {
  readonly level: NumberingLevel
  readonly levels: readonly NumberingLevel[]
  /** those of the levels down to its own */
  readonly numbers: readonly number[]
  readonly font: LineFont
  readonly marks: readonly MarkJson[]
}

/** How wide a round bullet is, in terms of its size, whatever font it is drawn in */
const roundBullet = 0.46

/** px */
export function markerWidth({ level, levels, numbers, font, marks }: Marker): number {
  const text = level.format === 'bullet' ? bulletText(level) : numberText(level, levels, numbers)
  if (text === '•') return pxFromPt(font.size) * roundBullet
  const spacing = Number(marks.find(({ _ }) => _ === 'letter_spacing')?.value ?? 0)
  const written = level.follower === 'space' ? `${text} ` : text
  const isBold = marks.some(({ _ }) => _ === 'strong')
  const letters = new LetterWidths(font.name, pxFromPt(font.size), isBold)
  // Chinese signs, of which hardly a font of numbers has any, are as wide as they are high. Korean ones are narrower.
  const widths = written.split(eastAsianLetters).map((part, at) => {
    const isEastAsian = at % 2 === 1
    return isEastAsian && !koreanLetter.test(part)
      ? part.length * pxFromPt(font.size)
      : letters.ofText(part)
  })
  return widths.reduce((sum, width) => sum + width, pxFromPt(spacing) * written.length)
}
