import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { arabicLetter, rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'

/** Without digits: those go to the right in these scripts, too. */
const letterFromRight = new RegExp(`(?![\\p{N}٪٫٬])${rightToLeftLetter.source}`, 'u')
/** These only Arabic texts have. */
const arabicDigit = /[\u0660-\u0669]/

/** What a piece is: from the right, from the left, a number, or a sign that goes with its neighbours. */
type Kind = 'right' | 'left' | 'number' | 'sign'

export function kindOf({ str }: TextItem): Kind {
  if (letterFromRight.test(str)) return 'right'
  if (/\p{L}/u.test(str)) return 'left'
  return /\p{N}/u.test(str) ? 'number' : 'sign'
}

/** A piece of a line from the right */
export interface NumberedPiece {
  readonly item: TextItem
  readonly kind: Kind
  /** Whether it is a number of an Arabic text, from which "-", "%" and "$" stand apart. */
  readonly isArabic: boolean
}

/** What each piece of a line from the right is. Signs of money and per cent are part of the number beside them. */
export function withAmounts(line: readonly TextItem[]): readonly NumberedPiece[] {
  const pieces: NumberedPiece[] = []
  // Numbers are as the letter is that is read before them.
  let isAfterArabic = false
  for (const item of line.toReversed()) {
    const kind = kindOf(item)
    const isArabic = isAfterArabic || arabicDigit.test(item.str)
    if (kind === 'right') isAfterArabic = arabicLetter.test(item.str)
    else if (kind === 'left') isAfterArabic = false
    for (const part of withSignsApart(item, isArabic).toReversed()) {
      pieces.push({ item: part, kind: kindOf(part), isArabic })
    }
  }
  pieces.reverse()
  const isNumber = (piece?: NumberedPiece) => piece?.kind === 'number' && !piece.isArabic
  return pieces.map((piece, at) =>
    amount.test(piece.item.str) && (isNumber(pieces[at - 1]) || isNumber(pieces[at + 1]))
      ? { ...piece, kind: 'number' }
      : piece,
  )
}

const amount = /^[\p{Sc}%٪‰°#]+$/u
const partsOfArabicNumber = /[\p{N}٫٬]+(?:[.,:/][\p{N}٫٬]+)*|[^\p{N}٫٬]+/gu

/** What stands behind a number or a word from the left is drawn before it, mostly in one piece with it. */
function withSignsApart(piece: TextItem, isArabic: boolean): readonly TextItem[] {
  const kind = kindOf(piece)
  if (kind === 'right' || kind === 'sign') return [piece]
  const parts =
    isArabic && kind === 'number'
      ? piece.str.match(partsOfArabicNumber)!
      : piece.str.split(/(?<=^[.,:;!?]+)(?=[\p{L}\p{N}])/u)
  return parts.length === 1 ? [piece] : parts.map(str => ({ ...piece, str }))
}
