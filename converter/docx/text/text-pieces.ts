import { arabicLetter } from '#common/text/characters/right-to-left-letters.ts'
import type { MarkJson } from '../../document-json.ts'
import { arabicFont } from '../../fonts/arabic-font.ts'
import { hasHebrew, hebrewFont } from '../../fonts/hebrew-font.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { RunFormat, TextStyle } from './run-format.ts'
import type { RunFormats } from './run-formats.ts'

/** A stretch of text that looks the same from end to end. */
export interface TextPiece {
  readonly text: string
  readonly format: RunFormat
  readonly marks: readonly MarkJson[]
}

/** Letters of South and Southeast Asia, for which a run names a font of their own (`w:cs`) */
const complexLetters = /([\u0900-\u0eff\u1780-\u17ff\u19e0-\u19ff]+)/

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
    // `split` puts what the expression's group matches at the odd places.
    return at % 2 ? inComplexFont({ ...whole, text }, style, runs) : { ...whole, text }
  })
}

const isFont = ({ _ }: MarkJson) => _ === 'font_family'

/** The font in which Hebrew or Arabic text is as wide as its author saw it; undefined for all other text. */
function ownLettersOf({ text, format }: TextPiece): string | undefined {
  if (hasHebrew(text)) return hebrewFont(format.font)
  // Not all programs mark Arabic words as text that runs from right to left.
  return arabicLetter.test(text) ? arabicFont(format.font) : undefined
}

function inFont(value: string, piece: TextPiece, style: TextStyle, runs: RunFormats): TextPiece {
  const family = piece.marks.find(isFont) ?? style.base.family
  if (family.value === value) return piece
  const others = piece.marks.filter(mark => !isFont(mark))
  const own = { ...family, value, complexScript: value } as MarkJson
  return { ...piece, marks: runs.marks.with([own], others) }
}

/**
 * Gives letters of South and Southeast Asia the font that their run names for them. Word processors mark what people type
 * in these letters (`w:cs`), but programs that generate files don't.
 */
function inComplexFont(piece: TextPiece, style: TextStyle, runs: RunFormats): TextPiece {
  const { own } = piece.format
  const font = runs.runOf(style, own).complexFont
  if (!font || font === piece.format.font) return piece
  const fonts = makeElement('w:rFonts', { 'w:ascii': font, 'w:hAnsi': font, 'w:cs': font })
  const format = runs.of(style, makeElement('w:rPr', {}, [...(own?.children ?? []), fonts]))
  const others = piece.marks.filter(mark => !isFont(mark))
  return { ...piece, format, marks: runs.marks.with(format.marks.filter(isFont), others) }
}
