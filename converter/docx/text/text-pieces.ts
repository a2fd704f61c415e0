import type { MarkJson } from '../../document-json.ts'
import { arabicFont } from '../../fonts/arabic-font.ts'
import { hasHebrew, hebrewFont } from '../../fonts/hebrew-font.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { RunFormat, TextStyle } from './run-format.ts'
import type { RunFormats } from './run-formats.ts'

/** Text that looks the same. */
export interface TextPiece {
  readonly text: string
  readonly format: RunFormat
  readonly marks: readonly MarkJson[]
}

/** Scripts of South Asia, which have a font of their own in each text */
const complexLetters = /([\u0900-\u0eff\u1780-\u17ff\u19e0-\u19ff]+)/

/** Not all programs say of such words that they run from right to left. */
const arabicLetters = /[\u0600-\u06ff\u0750-\u077f\ufb50-\ufdff\ufe70-\ufefc]/

/** Splits a text of one format where some of its letters are drawn in another way than the rest. */
export function piecesOf(
  whole: TextPiece,
  style: TextStyle,
  runs: RunFormats,
): readonly TextPiece[] {
  const letters = ownLettersOf(whole)
  if (letters) return [letters === whole.format.font ? whole : inFont(letters, whole, style, runs)]
  if (!complexLetters.test(whole.text)) return [whole]
  return whole.text.split(complexLetters).flatMap((text, at) => {
    if (!text) return []
    return at % 2 ? inComplexFont({ ...whole, text }, style, runs) : { ...whole, text }
  })
}

const isFont = ({ _ }: MarkJson) => _ === 'font_family'

/** The font that has the letters as wide as the author saw them, where the device has others */
function ownLettersOf({ text, format }: TextPiece): string | undefined {
  if (hasHebrew(text)) return hebrewFont(format.font)
  return arabicLetters.test(text) ? arabicFont(format.font) : undefined
}

function inFont(value: string, piece: TextPiece, style: TextStyle, runs: RunFormats): TextPiece {
  const family = piece.marks.find(isFont) ?? style.base.family
  if (family.value === value) return piece
  const others = piece.marks.filter(mark => !isFont(mark))
  const own = { ...family, value, complexScript: value } as MarkJson
  return { ...piece, marks: runs.marks.with([own], others) }
}

/** Whoever types such letters marks them, but programs that write texts don't. */
function inComplexFont(piece: TextPiece, style: TextStyle, runs: RunFormats): TextPiece {
  const { own } = piece.format
  const font = runs.runOf(style, own).complexFont
  if (!font || font === piece.format.font) return piece
  const fonts = makeElement('w:rFonts', { 'w:ascii': font, 'w:hAnsi': font, 'w:cs': font })
  const format = runs.of(style, makeElement('w:rPr', {}, [...(own?.children ?? []), fonts]))
  const others = piece.marks.filter(mark => !isFont(mark))
  return { ...piece, format, marks: runs.marks.with(format.marks.filter(isFont), others) }
}
