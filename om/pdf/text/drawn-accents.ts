import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { leastLength, placeOf, restOf, type TextPart } from './line-places.ts'

/** Accents that stand by themselves, and the characters by which Unicode joins them with the letter before. */
const marks: ReadonlyMap<string, string> = new Map([
  ['`', '\u0300'],
  ['´', '\u0301'],
  ['ˆ', '\u0302'],
  ['˜', '\u0303'],
  ['¯', '\u0304'],
  ['˘', '\u0306'],
  ['˙', '\u0307'],
  ['¨', '\u0308'],
  ['˚', '\u030a'],
  ['˝', '\u030b'],
  ['ˇ', '\u030c'],
  ['¸', '\u0327'],
  ['˛', '\u0328'],
  // The arrow of a vector.
  ['\u20d7', '\u20d7'],
])

/** Letters whose dot is missing, as it is below an accent. */
const dotless: ReadonlyMap<string, string> = new Map([
  ['ı', 'i'],
  ['ȷ', 'j'],
])

/**
 * Typesetting programs draw an accent by itself, step back and draw the letter below it. Joins the two, as people
 * search for the letter with its accent, and copy it. Below a capital, the accent comes second.
 */
export function joinAccents(line: readonly TextPart[]): readonly TextPart[] {
  const joined: TextPart[] = []
  let lastText: number | undefined
  for (const part of line) {
    joined.push(part)
    if (!('str' in part) || part.str === '') continue
    if (lastText !== undefined) {
      const last = joined[lastText] as TextItem
      const pair = joinAccent(last, part) ?? joinMarkBelow(last, part)
      if (pair) {
        joined[lastText] = pair.before
        joined[joined.length - 1] = pair.piece
      }
      // All of the piece was the mark: what follows may have another one for the same letter.
      if (pair?.piece.str === '') continue
    }
    lastText = joined.length - 1
  }
  return joined
}

function joinAccent(before: TextItem, piece: TextItem) {
  const mark = marks.get(before.str.at(-1)!)
  const letter = mark && /^\p{L}/u.exec(piece.str)?.[0]
  if (!letter) return undefined
  const width = placeOf(piece, piece) - placeOf(before, piece)
  const stepBack = before.width - width
  if (stepBack < leastLength || stepBack > piece.height) return undefined
  const accented = ((dotless.get(letter) ?? letter) + mark).normalize('NFC')
  return {
    before: { ...before, str: before.str.slice(0, -1), width: Math.max(0, width) },
    piece: { ...piece, str: accented + piece.str.slice(letter.length) },
  }
}

/** A point that ends a sentence never steps back so far, as a share of the letters' size. */
const leastStepToDot = 0.2

/** A point below a narrower letter begins no further to the left of that, as a share of the letters' size. */
const mostBesideLetter = 0.1

function joinMarkBelow(before: TextItem, piece: TextItem) {
  const letter = /\p{L}$/u.exec(before.str)?.[0]
  const mark = /^[¸˛.]/.exec(piece.str)?.[0]
  if (!letter || !mark) return undefined
  const isDot = mark === '.'
  // Small letters have their cedilla before them.
  if (!isDot && !/\p{Lu}/u.test(letter)) return undefined
  const accented = (letter + (isDot ? '\u0323' : marks.get(mark))).normalize('NFC')
  const stepBack = placeOf(before, piece) + before.width - placeOf(piece, piece)
  const leastStep = isDot ? leastStepToDot * piece.height : leastLength
  // Unicode has no letter with this mark.
  if (accented.length > 1) return undefined
  if (stepBack < leastStep || stepBack > piece.height) return undefined
  // A point to the left of the whole word ends a sentence that runs from the right.
  if (isDot && stepBack > before.width + mostBesideLetter * piece.height) return undefined
  // Most letters are wider than the mark, and the library takes what is left of their width for a space. An S is so narrow
  // that a space behind it is one.
  const rest = piece.str.slice(1)
  return {
    before: { ...before, str: before.str.slice(0, -letter.length) + accented },
    piece: restOf(piece, letter === 'S' ? rest : rest.replace(/^ /, ''), stepBack),
  }
}
