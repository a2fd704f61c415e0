import type { MarkJson } from '../../document-json.ts'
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

/** Splits a text of one format where some of its letters are drawn in another way than the rest. */
export function piecesOf(
  whole: TextPiece,
  style: TextStyle,
  runs: RunFormats,
): readonly TextPiece[] {
  if (hasHebrew(whole.text)) return [inHebrewFont(whole, runs)]
  if (!complexLetters.test(whole.text)) return [whole]
  return whole.text.split(complexLetters).flatMap((text, at) => {
    if (!text) return []
    return at % 2 ? inComplexFont({ ...whole, text }, style, runs) : { ...whole, text }
  })
}

const isFont = ({ _ }: MarkJson) => _ === 'font_family'

/** As wide as its author saw it, where the device has other letters */
function inHebrewFont(piece: TextPiece, runs: RunFormats): TextPiece {
  const { font } = piece.format
  const value = hebrewFont(font)
  if (value === font) return piece
  const marks = piece.marks.map(mark =>
    mark._ === 'font_family' ? { ...mark, value, complexScript: value } : mark,
  )
  return { ...piece, marks: runs.marks.share(marks) }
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
