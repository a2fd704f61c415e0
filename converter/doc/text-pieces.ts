import { BinaryView, nothing } from '../container/binary-view.ts'
import { type DocumentHead, headPlaces } from './document-head.ts'
import { characterCodes, paragraphCodes } from './modifier-codes.ts'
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

export const modifiersMark = 1
export const piecesMark = 2

/** Set in the place of a piece whose characters have one byte each. The place is stored doubled then. */
const narrowFlag = 0x4000_0000

/** Where the text of a piece is in the main stream, by the place that is stored for it */
export const startOfPiece = (place: number): number =>
  place & narrowFlag ? (place & (narrowFlag - 1)) >> 1 : place

/** bytes; no text stands before */
const leastHead = 512

/** bytes of a piece: flags, its place, and the reference to its modifiers */
const pieceSize = 8

/** Before the table of pieces stand the changes that they refer to. */
export function readPieces(head: DocumentHead): Piece[] {
  const table = head.table('pieces')
  if (head.isOlder && table.length === 0 && !head.isQuicklySaved) return [wholeText(head)]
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
      place: startOfPiece(place) < leastHead ? placeOfLost(from, head) : startOfPiece(place),
      characterSize: isNarrow ? 1 : head.isOlder ? head.olderCharacterSize : 2,
      modifiers: modifiersOf(record.u16(6), changes, head),
    })
  }
  return pieces
}

/** Of what a damaged list places in the head, only the first piece can be found: the text begins with it. */
function placeOfLost(from: number, { main }: DocumentHead): number {
  const start = main.u32(headPlaces.textStart)
  return from === 0 && start >= leastHead ? start : main.length
}

/** Only files that were saved quickly had pieces before 1997. */
function wholeText(head: DocumentHead): Piece {
  const { main, stories, olderCharacterSize } = head
  const to = Math.min(stories.headerBoxes.to, mostCharacters(head))
  const place = main.u32(headPlaces.textStart)
  return { from: 0, to, place, characterSize: olderCharacterSize, modifiers: nothing }
}

/** The modifiers that a piece may hold itself, instead of naming a list: their codes by the numbers that it has for them. */
const shortModifiers = new Map([
  [0x05, paragraphCodes.paperAlignment],
  [0x07, paragraphCodes.keepLines],
  [0x08, paragraphCodes.keepNext],
  [0x09, paragraphCodes.pageBreakBefore],
  [0x0c, paragraphCodes.listLevel],
  [0x18, paragraphCodes.isInTable],
  [0x19, paragraphCodes.endsRow],
  [0x41, characterCodes.deleted],
  [0x42, characterCodes.inserted],
  [0x4d, characterCodes.highlight],
  [0x55, characterCodes.bold],
  [0x56, characterCodes.italic],
  [0x57, characterCodes.struck],
  [0x5a, characterCodes.smallCapitals],
  [0x5b, characterCodes.capitals],
  [0x5c, characterCodes.hidden],
  [0x5e, characterCodes.underline],
  [0x62, characterCodes.numberedColor],
  [0x68, characterCodes.script],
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

/**
 * Each character takes up a byte at least. What goes beyond is a damaged number, or pieces that name the same text over
 * and over.
 */
const mostCharacters = ({ main }: DocumentHead): number => main.length
