import { type CellFont, toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import { measureTextWidth } from '#office/text/measuring/text-width.ts'
import type { CellTextDesc } from '../cell/cell-text-desc.ts'
import { SheetConstants } from '../shared/constants.ts'

/** UTF-16 units. In longer texts a word that is broken hardly matters. */
const mostLetters = 500
/** px of a letter for each pt of its font. Hardly any is wider. */
const widestLetter = 2

interface LongestWord {
  readonly font: CellFont
  readonly word: string
  width?: number
}

const known = new WeakMap<CellTextDesc, LongestWord>()

/**
 * Spaces end a word, and so do hyphens, which stay with what is before them. Lines also end between the letters of
 * Chinese, Japanese and Korean, and within a row of letters of scripts that put no spaces between words.
 */
const words =
  /[^\s\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Hang}\p{sc=Thai}\p{sc=Laoo}\p{sc=Khmr}\p{sc=Mymr}-]+-*/gu

/** px of the word with the most letters; 0 for a long text, and for a word that surely has room. */
export function measureLongestWord(desc: CellTextDesc, font: CellFont, room: number): number {
  let longest = known.get(desc)
  if (longest?.font !== font) {
    longest = { font, word: desc.v.length > mostLetters ? '' : findLongestWord(desc.v) }
    known.set(desc, longest)
  }
  const { word } = longest
  // Measuring is slow with each new font, and most words are short.
  if (word.length * widestLetter * (font.size || SheetConstants.DEFAULT_FONT_SIZE) <= room) return 0
  longest.width ??= Math.ceil(measureTextWidth(word, toCanvasFont(font)))
  return longest.width
}

function findLongestWord(text: string): string {
  let longest = ''
  for (const [word] of text.matchAll(words)) if (word.length > longest.length) longest = word
  return longest
}
