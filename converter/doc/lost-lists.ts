import { attempt } from '../attempt.ts'
import { type BinaryView, nothing } from '../container/binary-view.ts'
import { type DocumentHead, headPlaces, type TextRange } from './document-head.ts'
import { type Piece, readPieces } from './text-pieces.ts'

/* Tells what the lists of a Word file say of its text, where they are damaged. Unless the file was saved quickly, the text lies in
   its order in the main stream, in blocks that it shares with the pages of formats. */

const blockSize = 512

/** The pieces of the text, as they are listed if that agrees with the head. */
export function findPieces(head: DocumentHead): readonly Piece[] {
  const listed = attempt('The list of text pieces', () => readPieces(head))
  if (listed && isWhole(listed, head)) return listed
  const found = piecesByPlace(head)
  // Of a text that is cut off, nothing tells how long it is.
  const isCutOff = !listed && found.length > 0 && textRange(head).to > head.main.length
  if (isCutOff || isWhole(found, head)) return found
  if (!listed) throw new Error('The list of text pieces is missing.')
  return listed
}

function isWhole(pieces: readonly Piece[], head: DocumentHead): boolean {
  const { body, headerBoxes } = head.stories
  const { from, to } = textRange(head)
  // One more sign follows the texts beside the body.
  const length = headerBoxes.to > body.to ? headerBoxes.to + 1 : headerBoxes.to
  const isInside = (piece: Piece) => piece.place >= from && endOf(piece) <= to
  return pieces.at(-1)?.to === length && pieces.every(isInside)
}

const endOf = ({ from, to, place, characterSize }: Piece): number =>
  place + (to - from) * characterSize

/** Where the text lies in the main stream. Empty where only the lists tell. */
function textRange({ main, isOlder, isQuicklySaved }: DocumentHead): TextRange {
  if (isOlder || isQuicklySaved) return { from: 0, to: 0 }
  return { from: main.u32(headPlaces.textStart), to: main.u32(headPlaces.textEnd) }
}

function piecesByPlace(head: DocumentHead): Piece[] {
  const { main } = head
  const range = textRange(head)
  const end = Math.min(range.to, main.length)
  const pieces: Piece[] = []
  for (let place = range.from; place < end; ) {
    const next = Math.min(end, place - (place % blockSize) + blockSize)
    const block = main.part(place, next - place)
    const { characterSize, length } = readPage(block, range)
      ? { characterSize: 1 as const, length: 0 }
      : measureText(block.bytes, next === range.to)
    const last = pieces.at(-1)
    const from = last?.to ?? 0
    if (last?.characterSize === characterSize && endOf(last) === place) {
      pieces[pieces.length - 1] = { ...last, to: from + length }
    } else if (length > 0) {
      pieces.push({ from, to: from + length, place, characterSize, modifiers: nothing })
    }
    place = next
  }
  return pieces
}

/** Codes that no text has. Where its characters have two bytes, most blocks have some in one of these. */
const isNoSign = (byte: number): boolean =>
  byte === 0 || byte === 6 || byte === 10 || (byte > 14 && byte < 19) || (byte > 21 && byte < 30)

/** How many characters a block holds. Zeros fill it up, unless it `isLast`. */
function measureText(block: Uint8Array, isLast: boolean): { characterSize: 1 | 2; length: number } {
  const used = block.findLastIndex(byte => byte !== 0) + 1
  const end = isLast && used > 0 ? block.length : used
  const isWide = block.subarray(0, end).some(isNoSign)
  return isWide
    ? { characterSize: 2, length: Math.ceil(end / 2) }
    : { characterSize: 1, length: end }
}

/** The part of the text that a page of formats is for: its last byte says how many places stand at its beginning, in order. */
function readPage(page: BinaryView, { from, to }: TextRange): TextRange | undefined {
  const count = page.length === blockSize ? page.u8(blockSize - 1) : 0
  if (count === 0 || (count + 1) * 4 + count >= blockSize) return undefined
  let last = from - 1
  for (let index = 0; index <= count; index++) {
    const place = page.u32(index * 4)
    if (place <= last || place > to) return undefined
    last = place
  }
  return { from: page.u32(0), to: last }
}

/** All pages with one kind of formats */
export interface FormatPages {
  readonly numbers: number[]
  /** the end of the text that they are for, in bytes from the file's beginning */
  to: number
}

/**
 * The pages of formats for characters, and those for paragraphs. Each kind has the whole text in its order, and characters come
 * first.
 */
export function findFormatPages(
  main: BinaryView,
  range: TextRange,
): readonly [FormatPages, FormatPages] {
  const found = [
    { numbers: [], to: range.from },
    { numbers: [], to: range.from },
  ] satisfies [FormatPages, FormatPages]
  const first = Math.ceil(range.from / blockSize)
  for (let page = first; (page + 1) * blockSize <= main.length; page++) {
    const part = readPage(main.part(page * blockSize, blockSize), range)
    const kind: FormatPages | undefined = part && found.find(({ to }) => to === part.from)
    if (!kind) continue
    kind.numbers.push(page)
    kind.to = part!.to
  }
  return found
}

/** Before 1997, no page was left behind that counts no more when a file was saved quickly. */
export function rangeOfFormats(head: DocumentHead): TextRange {
  const { main, isOlder } = head
  return isOlder ? { from: main.u32(headPlaces.textStart), to: main.length } : textRange(head)
}
