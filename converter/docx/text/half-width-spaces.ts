import { ptFromPx } from '#common/css-units.ts'
import type { DocxSettings } from '../settings.ts'
import { lettersOf } from './letters-of.ts'
import type { RunFormat } from './run-formats.ts'

/** People line words up with rows of them. Between words nobody sees how wide a space is. */
const rowOfSpaces = /( {3,})/

/** The text, and its rows of spaces apart: `pt` is how much wider each of these is where it takes half the room of a sign. */
export function splitAtSpaces(
  text: string,
  format: RunFormat,
  { hasHalfWidthSpaces }: DocxSettings,
): readonly { readonly piece: string; readonly pt: number }[] {
  if (!hasHalfWidthSpaces || !rowOfSpaces.test(text)) return [{ piece: text, pt: 0 }]
  const { latin } = format
  const wider = latin.size / 2 - ptFromPx(lettersOf(format).latin.of(0x20))
  return text
    .split(rowOfSpaces)
    .map((piece, at) => ({ piece, pt: at % 2 ? wider : 0 }))
    .filter(({ piece }) => piece)
}
