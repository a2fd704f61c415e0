import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import { kindOf, type NumberedPiece, withAmounts } from './piece-kinds.ts'

/** Puts the pieces of a line, which go on to the right, in the order in which they are read. */
export function inWordOrder(
  pieces: readonly TextItem[],
  isFromRight = beginsAtRight(pieces),
): readonly TextItem[] {
  return isFromRight ? readFromRight(pieces) : readFromLeft(pieces)
}

/**
 * What tells that a line without words is read from the right: Arabic digits, or a sign as in "6 ,5", where the comma
 * belongs to the number to the right of it
 */
const numbersFromRight = new RegExp(`${rightToLeftLetter.source}|\\s[,;:]\\p{N}`, 'u')
/** "a@b.com :", where the colon belongs to the word to the right of it. */
const signBeforeWordFromRight = /\p{L}\s+[.,:;!?]$/u
/** "Server .1", whose number and its dot are read first */
const itemFromRight = /\s[.)]\p{N}+$/u

/** Whether the line is read from the right: as the words at both of its ends are, or else most of its letters. */
function beginsAtRight(pieces: readonly TextItem[]): boolean {
  if (pieces.every(piece => kindOf(piece) === 'sign')) return true
  const isWord = (piece: TextItem) => /left|right/.test(kindOf(piece))
  if (!pieces.some(isWord)) return numbersFromRight.test(textOf(pieces))
  const ends = [pieces.find(isWord), pieces.findLast(isWord)].map(piece => piece && kindOf(piece))
  if (ends[0] === ends[1]) return ends[0] === 'right'
  if (itemFromRight.test(textOf(pieces))) return true
  const firstFromRight = pieces.findIndex(piece => kindOf(piece) === 'right')
  if (signBeforeWordFromRight.test(textOf(pieces.slice(0, firstFromRight)))) return true
  const letters = textOf(pieces).match(/\p{L}/gu) ?? []
  return letters.filter(letter => rightToLeftLetter.test(letter)).length * 2 >= letters.length
}

export const textOf = (pieces: readonly TextItem[]): string => pieces.map(({ str }) => str).join('')

/** Turns passages in Hebrew or Arabic round, each from its first to its last word in these scripts. */
function readFromLeft(pieces: readonly TextItem[]): readonly TextItem[] {
  const read: TextItem[] = []
  let passage: TextItem[] = []
  const endPassage = () => {
    const end = passage.findLastIndex(piece => kindOf(piece) === 'right') + 1
    read.push(...readFromRight(passage.slice(0, end)), ...passage.slice(end))
    passage = []
  }
  for (const piece of pieces) {
    const kind = kindOf(piece)
    if (kind === 'left') endPassage()
    if (kind === 'right' || passage.length > 0) passage.push(piece)
    else read.push(piece)
  }
  endPassage()
  return read
}

/** Turns the line round, but for words from the left and numbers. */
function readFromRight(line: readonly TextItem[]): readonly TextItem[] {
  const groups: TextItem[][] = []
  let words: TextItem[] | null = null
  let last: NumberedPiece | undefined
  let signs: TextItem[] = []
  for (const piece of withAmounts(line)) {
    if (piece.kind === 'sign') {
      signs.push(piece.item)
      continue
    }
    if (words && last && areJoined(last, signs, piece)) {
      words.push(...signs, piece.item)
    } else {
      words = [piece.item]
      groups.push(...signs.map(turned), words)
    }
    last = piece
    signs = []
  }
  groups.push(...signs.map(turned))
  return groups.reverse().flat()
}

const turned = (sign: TextItem) => [{ ...sign, str: Array.from(sign.str).reverse().join('') }]

/** Dots between a title and its page */
const leader = /([.…·_-])(?:\s*\1){3}/

/** Keep two numbers together, as in 12.5 or 10:30. */
const joint = /^[.,:/٫٬]$/
const hyphenOrPlus = /^[-+]$/

/** The "." of "1. Server": in a text from the right, it stands to the left of the number. */
const markOfItem = /^\s+[.)]$/

function areJoined(
  { kind: before, isArabic }: NumberedPiece,
  signs: readonly TextItem[],
  { kind: after }: NumberedPiece,
): boolean {
  const between = textOf(signs)
  if (before === 'right' || after === 'right' || leader.test(between)) return false
  if (after === 'number' && markOfItem.test(between)) return false
  if (signs.length === 0 || before === 'left' || after === 'left') return true
  if (signs.length > 1) return false
  return joint.test(between) || (!isArabic && hyphenOrPlus.test(between))
}
