import { smallCapitals } from '#common/text/engine-measures.ts'
import { cleanText, writtenBreaks } from '../../clean-text.ts'
import { capitalFont, hasOtherLetters } from '../../fonts/capital-fonts.ts'
import { complexWords } from '../../fonts/complex-words.ts'
import { showIcons } from '../../fonts/icons.ts'
import { isSymbolFont, symbolText, withSigns } from '../../fonts/symbol-fonts.ts'
import { inCapitals } from '../../in-capitals.ts'
import { round } from '../../round.ts'
import { fontOf, usualSize } from './marks.ts'
import type { RunProperties } from './run-properties.ts'

/** Letters of a run that are drawn alike, or a single tab or line break */
interface TextPiece {
  readonly text: string
  readonly look: RunProperties
}

/** Parts a text where its letters are drawn in another way, and turns them into those that are seen. */
export function splitText(
  text: string,
  look: RunProperties,
  language: string | undefined,
): TextPiece[] {
  const pieces = text.replace(writtenBreaks, '\n').split(/([\t\n])/)
  return pieces.filter(Boolean).flatMap(piece => {
    if (piece === '\t' || piece === '\n') return [{ text: piece, look }]
    return splitScripts(asUnicode(piece, look), look)
      .flatMap(one => splitCapitals(one.text, one.look, language))
      .map(one => withWideSigns(one, language))
  })
}

/**
 * Signs that are wider in Chinese and Japanese fonts than in Latin ones. The apostrophe of an English word stays
 * Latin.
 */
const sharedSigns = /[‘’“”…—]/
const apostrophe = /\w’\w/

function withWideSigns(piece: TextPiece, language = ''): TextPiece {
  const isWide = /^(?:zh|ja)/i.test(language) && sharedSigns.test(piece.text)
  if (!isWide || apostrophe.test(piece.text)) return piece
  return { ...piece, look: { ...piece.look, hasWideSigns: true } }
}

/** The engine takes one font for Latin letters and those of complex scripts, files have two. */
function splitScripts(text: string, look: RunProperties): TextPiece[] {
  const { complexScript, latin } = look
  if (!complexScript || complexScript === latin) return [{ text, look }]
  return text.split(complexWords).flatMap((piece, at): TextPiece[] => {
    if (!piece) return []
    return [{ text: piece, look: at % 2 ? { ...look, latin: complexScript } : look }]
  })
}

/** Codes of symbol and icon fonts become the Unicode characters that look like them. */
function asUnicode(text: string, { latin, symbols }: RunProperties): string {
  const clean = cleanText(text)
  if (latin && isSymbolFont(latin)) return symbolText(latin, clean)
  const shown = [latin, symbols].reduce<string>(
    (text, font) => (font ? showIcons(font, text) : text),
    clean,
  )
  return symbols ? withSigns(shown, symbols) : shown
}

/** Small letters become capitals of a smaller size where the text has small capitals. */
function splitCapitals(
  text: string,
  own: RunProperties,
  language: string | undefined,
): TextPiece[] {
  const font = capitalFont(fontOf(own))
  const isNarrower = font && font.share < 1 && !hasOtherLetters(text)
  const look = isNarrower ? { ...own, letterShare: round(font.share) } : own
  const isPlain = !look.capitals || look.capitals === 'none'
  const capitals = isPlain ? font?.capitals : look.capitals
  if (capitals === 'all') return [{ text: inCapitals(text, language), look }]
  if (capitals !== 'small') return [{ text, look }]
  return text.split(/(\p{Ll}+)/u).flatMap((piece, at): TextPiece[] => {
    if (!piece) return []
    const size = (look.size ?? usualSize) * smallCapitals
    return [{ text: inCapitals(piece, language), look: at % 2 ? { ...look, size } : look }]
  })
}
