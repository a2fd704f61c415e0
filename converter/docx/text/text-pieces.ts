import { ptFromPx } from '#common/css-units.ts'
import type { MarkJson } from '../../document-json.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { lettersOf } from './letters-of.ts'
import type { RunFormat, TextStyle } from './run-formats.ts'

/** Text that looks the same. */
export interface TextPiece {
  readonly text: string
  readonly format: RunFormat
  readonly marks: readonly MarkJson[]
}

/** Scripts of South Asia, which have a font of their own in each text */
const complexLetters = /([\u0900-\u0eff\u1780-\u17ff\u19e0-\u19ff]+)/

/** People line words up with rows of spaces. Between words nobody sees how wide one is. */
const rowOfSpaces = /( {3,})/

/** Splits a text of one format where some of its letters are drawn in another way than the rest. */
export function piecesOf(
  whole: TextPiece,
  style: TextStyle,
  { runs, settings }: Pick<DocxSource, 'runs' | 'settings'>,
): readonly TextPiece[] {
  let pieces = [whole]
  if (complexLetters.test(whole.text)) {
    pieces = splitAt(complexLetters, whole, letters => inComplexFont(letters, style, runs))
  }
  if (!settings.hasHalfWidthSpaces || !rowOfSpaces.test(whole.text)) return pieces
  return pieces.flatMap(piece =>
    splitAt(rowOfSpaces, piece, spaces => {
      const { format, marks } = spaces
      const width = ptFromPx(lettersOf(format).latin.of(0x20))
      return { ...spaces, marks: runs.spaced(marks, format.latin.size / 2 - width) }
    }),
  )
}

function splitAt(
  separator: RegExp,
  piece: TextPiece,
  change: (separated: TextPiece) => TextPiece,
): TextPiece[] {
  return piece.text.split(separator).flatMap((text, at) => {
    if (!text) return []
    return at % 2 ? change({ ...piece, text }) : { ...piece, text }
  })
}

const isFont = ({ _ }: MarkJson) => _ === 'font_family'

/** Whoever types such letters marks them, but programs that write texts don't. */
function inComplexFont(piece: TextPiece, style: TextStyle, runs: DocxSource['runs']): TextPiece {
  const { own } = piece.format
  const font = runs.runOf(style, own).complexFont
  if (!font || font === piece.format.font) return piece
  const fonts = makeElement('w:rFonts', { 'w:ascii': font, 'w:hAnsi': font, 'w:cs': font })
  const format = runs.of(style, makeElement('w:rPr', {}, [...(own?.children ?? []), fonts]))
  const others = piece.marks.filter(mark => !isFont(mark))
  return { ...piece, format, marks: runs.with(format.marks.filter(isFont), others) }
}
