import type { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { DocumentHead } from './document-head.ts'
import { findPieces } from './lost-lists.ts'
import type { OlderCharacters } from './older-characters.ts'
import { OrderedRanges } from './ordered-ranges.ts'
import type { Piece } from './text-pieces.ts'

/** All characters of the document, and where each of them stands in the file. */
export class DocumentText {
  readonly text: string
  readonly #pieces: OrderedRanges<Piece>

  /** `older` reads the characters of a file before 1997. */
  constructor(head: DocumentHead, budget: ReadingBudget, older?: OlderCharacters) {
    const pieces = findPieces(head)
    this.#pieces = new OrderedRanges(pieces)
    const length = pieces.at(-1)?.to ?? 0
    budget.readText(length)
    this.text = pieces.map(piece => decode(piece, head.main, older)).join('')
    if (!/[^\0]/.test(this.text)) throw new Error('Nothing is left of the text.')
  }

  /** Throws for a place outside of the text. */
  pieceAt(character: number): Piece {
    const piece = this.#pieces.from(character)
    if (!piece) throw new RangeError(`The text has no character ${character}.`)
    return piece
  }

  placeOf(character: number): number {
    const piece = this.pieceAt(character)
    return piece.place + (character - piece.from) * piece.characterSize
  }
}

/** Takes the place of characters that were cut off the file: it stands for nothing. */
const missing = '\u0010'
const paragraphEnd = '\r'

function decode(piece: Piece, main: BinaryView, older: OlderCharacters | undefined): string {
  const { from, to, place, characterSize } = piece
  const length = to - from
  const stored = Math.max(0, Math.floor((main.length - place) / characterSize))
  if (stored >= length) return decodeStored(place, length, characterSize, main, older)
  console.warn(`The text lacks ${length - stored} characters.`)
  const text = stored > 0 ? decodeStored(place, stored, characterSize, main, older) : ''
  return text.padEnd(length - 1, missing) + paragraphEnd
}

function decodeStored(
  place: number,
  length: number,
  characterSize: 1 | 2,
  main: BinaryView,
  older: OlderCharacters | undefined,
): string {
  if (older) return older.read(place, length, characterSize)
  if (characterSize === 2) return main.text(place, length)
  return narrow.decode(main.part(place, length).bytes)
}

const narrow = new TextDecoder('windows-1252')
