import { BinaryView, nothing } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { type DocumentHead, headPlaces } from './document-head.ts'
import type { OlderCharacters } from './older-characters.ts'
import { OrderedRanges } from './ordered-ranges.ts'
import { PlaceTable } from './place-table.ts'

/** A part of the text that stands together in the file: each change that was saved quickly adds some. */
export interface Piece {
  readonly from: number
  readonly to: number
  /** bytes from the file's beginning to its first character */
  readonly place: number
  /** bytes */
  readonly characterSize: 1 | 2
  /** changes to the formats of its characters and paragraphs */
  readonly modifiers: BinaryView
}

/** All characters of the document, and where each of them stands in the file. */
export class DocumentText {
  readonly text: string
  readonly #pieces: OrderedRanges<Piece>

  /** `older` reads the characters of a file before 1997. */
  constructor(head: DocumentHead, budget: ReadingBudget, older?: OlderCharacters) {
    const pieces = readPieces(head)
    this.#pieces = new OrderedRanges(pieces)
    const length = pieces.at(-1)?.to ?? 0
    budget.readText(length)
    this.text = pieces.map(piece => decode(piece, head.main, older)).join('')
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

const modifiersMark = 1
const piecesMark = 2

/** Set in the place of a piece whose characters have one byte each. The place is stored doubled then. */
const narrowFlag = 0x4000_0000

/** bytes of a piece: flags, its place, and the reference to its modifiers */
const pieceSize = 8

/** Before the table of pieces stand the changes that they refer to. */
function readPieces(head: DocumentHead): Piece[] {
  const table = head.table('pieces')
  if (head.isOlder && table.length === 0) return [wholeText(head)]
  const changes: BinaryView[] = []
  let at = 0
  while (table.u8(at) === modifiersMark) {
    const length = table.u16(at + 1)
    changes.push(head.modernList(table.part(at + 3, length)))
    at += 3 + length
  }
  if (table.u8(at) !== piecesMark) throw new Error('The table of text pieces is missing.')
  const places = new PlaceTable(table.part(at + 5, table.u32(at + 1)), pieceSize)
  const pieces: Piece[] = []
  for (let index = 0; index < places.count; index++) {
    const from = places.place(index)
    const to = Math.min(places.place(index + 1), mostCharacters(head))
    if (from !== (pieces.at(-1)?.to ?? 0) || to < from) {
      console.warn(`The text ends after ${from} characters, where its pieces are mixed up.`)
      break
    }
    if (to === from) continue
    const record = places.record(index)
    const place = record.u32(2)
    const isNarrow = (place & narrowFlag) !== 0
    pieces.push({
      from,
      to,
      place: isNarrow ? (place & (narrowFlag - 1)) >> 1 : place,
      characterSize: isNarrow ? 1 : head.isOlder ? head.olderCharacterSize : 2,
      modifiers: modifiersOf(record.u16(6), changes, head),
    })
  }
  return pieces
}

/**
 * Each character takes up a byte at least. What goes beyond is a damaged number, or pieces that name the same text over
 * and over.
 */
const mostCharacters = ({ main }: DocumentHead): number => main.length

/** Only files that were saved quickly had pieces before 1997. */
function wholeText(head: DocumentHead): Piece {
  const { main, stories, olderCharacterSize } = head
  const to = Math.min(stories.headerBoxes.to, mostCharacters(head))
  const place = main.u32(headPlaces.olderText)
  return { from: 0, to, place, characterSize: olderCharacterSize, modifiers: nothing }
}

/** The modifiers that a piece may hold itself, instead of naming a list: their codes by the numbers that it has for them. */
const shortModifiers = new Map([
  [0x05, 0x2403],
  [0x07, 0x2405],
  [0x08, 0x2406],
  [0x09, 0x2407],
  [0x0c, 0x260a],
  [0x18, 0x2416],
  [0x19, 0x2417],
  [0x41, 0x0800],
  [0x42, 0x0801],
  [0x4d, 0x2a0c],
  [0x55, 0x0835],
  [0x56, 0x0836],
  [0x57, 0x0837],
  [0x5a, 0x083a],
  [0x5b, 0x083b],
  [0x5c, 0x083c],
  [0x5e, 0x2a3e],
  [0x62, 0x2a42],
  [0x68, 0x2a48],
])

/** An odd `reference` is the number of a list of changes. An even one holds a single modifier and its value, one byte. */
function modifiersOf(
  reference: number,
  changes: readonly BinaryView[],
  head: DocumentHead,
): BinaryView {
  if (reference & 1) return changes[reference >> 1] ?? nothing
  const number = (reference >> 1) & 0x7f
  if (head.isOlder) return head.modernList(new BinaryView(Uint8Array.of(number, reference >> 8)))
  const code = shortModifiers.get(number)
  if (code === undefined) return nothing
  return new BinaryView(Uint8Array.of(code & 0xff, code >> 8, reference >> 8))
}
