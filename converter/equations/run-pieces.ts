import { smallCapitals } from '#common/text/engine-measures.ts'
import { cleanText } from '../clean-text.ts'
import { withSigns } from '../fonts/symbol-fonts.ts'
import { inCapitals } from '../in-capitals.ts'
import { childElement, elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import { type EquationPiece, narrowRoom, ownLook, upright } from './equation-pieces.ts'
import { lettersOfKind } from './letter-kinds.ts'
import { isOff } from './part-properties.ts'
import { plainLetters } from './plain-letters.ts'

/** The texts of a run. Letters lean, but for the names of functions and for ordinary words; numbers and signs stand upright. */
export function runPieces(run: XmlElement, script?: EquationPiece['script']): EquationPiece[] {
  const pieces: EquationPiece[] = []
  const kind = childElement(run, 'm:rPr')
  const isOrdinary = run.name === 'w:r' || childElement(kind, 'm:nor') !== undefined
  const own = ownLook(run)
  const signFont = childElement(own, 'a:sym')?.attributes.typeface
  for (const child of elements(run)) {
    if (child.name === 'w:br') pieces.push({ text: '\n', script, look: upright(own) })
    if (child.name !== 'm:t' && child.name !== 'w:t') continue
    const stored = cleanText(ownText(child))
    const shown = signFont ? withSigns(stored, signFont) : stored
    const parts = isOrdinary ? inOwnCapitals(shown, own) : inMathLetters(shown, own, kind)
    // One by one: a text may have more parts than a call has room for arguments.
    for (const part of parts) pieces.push({ script, ...part })
  }
  return pieces
}

/**
 * Unicode's invisible "function application", between the name of a function and its argument. Before brackets it
 * needs no room.
 */
const functionSign = /\u2061(?![([{|])/g

type LookingText = Pick<EquationPiece, 'text' | 'look'>

/** What `m:sty` says of letters: plain, bold, italic or both. They lean where it says nothing. */
const boldStyles: ReadonlySet<string | undefined> = new Set(['b', 'bi'])
const uprightStyles: ReadonlySet<string | undefined> = new Set(['p', 'b'])

/** `kind` is what a formula says of the text (`m:rPr`). */
function inMathLetters(
  shown: string,
  own: XmlElement | undefined,
  kind: XmlElement | undefined,
): LookingText[] {
  const style = childElement(kind, 'm:sty')?.attributes['m:val']
  const letterKind = childElement(kind, 'm:scr')?.attributes['m:val']
  const isBoldStyle = boldStyles.has(style)
  const isUpright = uprightStyles.has(style) || isWrittenUpright(own)
  const written = shown.replaceAll('-', '\u2212')
  const text = lettersOfKind(written, letterKind, isBoldStyle).replace(functionSign, narrowRoom)
  return plainLetters(text).flatMap(letters => {
    const isBold = letters.isBold || isBoldStyle
    return Array.from(letters.text.matchAll(leaningOrNot), ([part]): LookingText => {
      const usual = !isUpright && leaningLetter.test(part) ? 'italic' : 'upright'
      return { text: part, look: { own, slant: letters.slant ?? usual, ...(isBold && { isBold }) } }
    })
  })
}

/** Slides may say by the look of a run that it isn't italic. In Word files only `m:sty` tells. */
const isWrittenUpright = (own: XmlElement | undefined): boolean =>
  own?.name === 'a:rPr' && isOff(own.attributes.i ?? 'on')

/** Only letters of these scripts are italic. Script, double-struck and other mathematical letters aren't in them. */
const leaningLetter = /^[\p{sc=Latin}\p{sc=Greek}\p{sc=Cyrillic}]/u
const leaningOrNot =
  /[\p{sc=Latin}\p{sc=Greek}\p{sc=Cyrillic}]+|[^\p{sc=Latin}\p{sc=Greek}\p{sc=Cyrillic}]+/gu

/** A text in the capitals that slides ask for; those of Word files are in the look that their text gets. */
function inOwnCapitals(text: string, own: XmlElement | undefined): LookingText[] {
  const { cap, lang } = own?.name === 'a:rPr' ? own.attributes : {}
  if (cap === 'all') return [{ text: inCapitals(text, lang), look: { own } }]
  if (cap !== 'small') return [{ text, look: { own } }]
  // Every second part is small letters.
  return text.split(/(\p{Ll}+)/u).flatMap((part, at) => {
    if (!part) return []
    const look = at % 2 ? { own, share: smallCapitals } : { own }
    return [{ text: inCapitals(part, lang), look }]
  })
}
