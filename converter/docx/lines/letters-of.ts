/*
 * Gives the letter widths of a run format or a line's font, and keeps what it has built in
 * WeakMaps keyed by the object itself. A second call with the same object gets the same widths,
 * while an equal but separate object is measured anew.
 */
import { pxFromPt } from '#common/css-units.ts'
import { LetterWidths } from '../../fonts/letter-widths.ts'
import type { LineFont, RunFormat } from '../text/run-format.ts'

interface FormatLetters {
  readonly latin: LetterWidths
  readonly eastAsian: LetterWidths
}

const known = new WeakMap<RunFormat, FormatLetters>()
const knownByFont = new WeakMap<LineFont, LetterWidths>()

/** How wide the letters of a format are. */
export function lettersOf(format: RunFormat): FormatLetters {
  let letters = known.get(format)
  if (!letters) {
    const isBold = format.marks.some(({ _ }) => _ === 'strong')
    letters = {
      latin: lettersIn(format.latin, isBold),
      eastAsian: lettersIn(format.eastAsian, isBold),
    }
    known.set(format, letters)
  }
  return letters
}

/** How wide the letters of a font are. */
export function lettersInFont(font: LineFont): LetterWidths {
  let letters = knownByFont.get(font)
  if (!letters) {
    // A font has no marks that could say "strong", so these are widths of letters that aren't
    // bold.
    letters = lettersIn(font, false)
    knownByFont.set(font, letters)
  }
  return letters
}

const lettersIn = ({ name, size }: LineFont, isBold: boolean): LetterWidths =>
  new LetterWidths(name, pxFromPt(size), isBold)
