import { viewOf } from '#common/view-of.ts'
import { BinaryView } from '../container/binary-view.ts'
import type { StreamFile } from '../container/stream-file.ts'
import {
  type DocumentHead,
  headPlaces,
  olderSignatures,
  secondTableFlag,
  signature,
  type TableName,
  tableNumbers,
  tablesStream,
} from './document-head.ts'
import { narrowFlag, piecesMark } from './text-pieces.ts'

/** A table, as the head of a Word file names it. */
type TablePlace = ReturnType<DocumentHead['placeOf']>

/** What the head of a file since 1997 begins with */
const usualHead = {
  version: 0xc1,
  language: 0x409,
  /** how many numbers of two and four bytes stand in it, and how many tables */
  shorts: 14,
  longs: 22,
  tables: 93,
} as const
const longsAt = headPlaces.lists + 2 + usualHead.shorts * 2
const tablesAt = longsAt + 2 + usualHead.longs * 4
/** the lengths of the texts, of which the body is the first and the headers are the third */
const storiesAt = longsAt + 2 + 12
const headersAt = storiesAt + 8
/** bytes of the head that are written anew; what is behind them may be whole */
const lostSize = 512

/** The file as it is, unless its text has lost its head: then with a new one. */
export function withHead(file: StreamFile): StreamFile {
  const stored = file.read('WordDocument')
  if (!stored || stored.length < lostSize) return file
  const main = new BinaryView(stored)
  if (main.u16(0) === signature || olderSignatures.has(main.u16(0))) return file
  const flags = file.hasOwn(tablesStream(secondTableFlag)) ? secondTableFlag : 0
  const mended = mendHead(main, new BinaryView(file.read(tablesStream(flags)) ?? new Uint8Array()))
  if (!mended) return file
  viewOf(mended).setUint16(headPlaces.flags, flags, true)
  return {
    read: name => (name === 'WordDocument' ? mended : file.read(name)),
    hasOwn: name => file.hasOwn(name),
    folder: name => file.folder(name),
  }
}

/**
 * The main stream with a new head in place of a damaged one. Its tables are known by what they have in common with the text, and
 * by their order. Undefined where there is no text.
 */
function mendHead(main: BinaryView, tables: BinaryView): Uint8Array | undefined {
  const counts = countRising(tables)
  const pieces = findPieces(main, tables, counts)
  if (!pieces) return undefined
  const end = (pieces.length - piecesHead - 4) / pieceSize
  const textLength = tables.u32(pieces.at + piecesHead + end * 4)
  const sections = findSections(main, tables, counts, textLength)
  const characterPages = findPages(main, tables, counts, sections ? endOf(sections) : 0)
  const paragraphPages = characterPages && findPages(main, tables, counts, endOf(characterPages))
  const headerTexts =
    sections && characterPages && findHeaders(tables, endOf(sections), characterPages.at)
  const headersEnd = headerTexts ? tables.u32(endOf(headerTexts) - 8) + 1 : 0
  const headersLength = headersEnd < textLength ? headersEnd : 0
  const places: Partial<Record<TableName, TablePlace | undefined>> = {
    styles: { at: 0, length: sections?.at ?? characterPages?.at ?? pieces.at },
    sections,
    headerTexts,
    characterPages,
    paragraphPages,
    pieces,
    fonts: fontsAt(tables, endOf(pieces)),
  }

  const bytes = main.bytes.slice()
  bytes.fill(0, 0, lostSize)
  const view = viewOf(bytes)
  view.setUint16(0, signature, true)
  view.setUint16(2, usualHead.version, true)
  view.setUint16(headPlaces.language, usualHead.language, true)
  view.setUint16(headPlaces.lists, usualHead.shorts, true)
  view.setUint16(longsAt, usualHead.longs, true)
  view.setUint16(tablesAt, usualHead.tables, true)
  // Texts behind the body are followed by one more sign.
  const bodyLength = headersLength > 0 ? textLength - headersLength - 1 : textLength
  view.setUint32(storiesAt, Math.max(0, bodyLength), true)
  view.setUint32(headersAt, headersLength, true)
  for (const [name, place] of Object.entries(places)) {
    const at = tablesAt + 2 + tableNumbers[name as TableName] * 8
    view.setUint32(at, place?.at ?? 0, true)
    view.setUint32(at + 4, place?.length ?? 0, true)
  }
  return bytes
}

const endOf = ({ at, length }: TablePlace): number => at + length

/** bytes before the list of pieces: a mark and its length */
const piecesHead = 5
/** bytes of a piece with its place in the text */
const pieceSize = 12

function findPieces(
  main: BinaryView,
  tables: BinaryView,
  counts: Uint32Array,
): TablePlace | undefined {
  for (let at = 0; at + piecesHead + 4 + pieceSize <= tables.length; at++) {
    if (tables.u8(at) !== piecesMark || tables.u32(at + piecesHead) !== 0) continue
    const length = tables.u32(at + 1)
    const count = (length - 4) / pieceSize
    const isTable =
      count >= 1 && Number.isInteger(count) && at + piecesHead + length <= tables.length
    if (!isTable) continue
    const places = at + piecesHead
    if (counts[places]! < count || tables.u32(places + count * 4) > main.length) continue
    // Each piece has its place in the main stream behind two other bytes.
    const isInText = (index: number) => {
      const place = tables.u32(places + (count + 1) * 4 + index * 8 + 2)
      const isNarrow = (place & narrowFlag) !== 0
      return (isNarrow ? (place & (narrowFlag - 1)) >> 1 : place) < main.length
    }
    if (isInText(0) && isInText(count - 1)) return { at, length: length + piecesHead }
  }
  return undefined
}

/** bytes of what is said of a section, the last four of which are ones */
const sectionSize = 12

function findSections(
  main: BinaryView,
  tables: BinaryView,
  counts: Uint32Array,
  textLength: number,
): TablePlace | undefined {
  for (let at = 0; at + 8 + sectionSize <= tables.length; at++) {
    if (tables.u32(at) !== 0) continue
    for (let count = 1; count <= counts[at]!; count++) {
      const entry = at + (count + 1) * 4
      if (tables.u32(entry - 4) > textLength || entry + sectionSize > tables.length) break
      const isSection =
        tables.u32(entry - 4) === textLength &&
        tables.u32(entry + 8) === 0xffff_ffff &&
        tables.u32(entry + 2) < main.length
      if (isSection) return { at, length: 4 + count * (4 + sectionSize) }
    }
  }
  return undefined
}

const pageSize = 512

/** The list of pages with formats: each begins with the place that the list has for it. */
function findPages(
  main: BinaryView,
  tables: BinaryView,
  counts: Uint32Array,
  from: number,
): TablePlace | undefined {
  for (let at = from; at + 12 <= tables.length; at++) {
    const count = counts[at]!
    const numbers = at + (count + 1) * 4
    if (count === 0 || numbers + count * 4 > tables.length) continue
    const isPage = (index: number) => {
      const page = tables.u32(numbers + index * 4) * pageSize
      const isThere = page > 0 && page + pageSize <= main.length
      return isThere && main.u32(page) === tables.u32(at + index * 4)
    }
    if (isPage(0) && isPage(count - 1)) return { at, length: 4 + count * 8 }
  }
  return undefined
}

/** Where headers begin stands between these tables. */
function findHeaders(tables: BinaryView, at: number, end: number): TablePlace | undefined {
  const length = end - at
  const isTable = length >= 12 && length % 4 === 0 && tables.u32(at) === 0
  return isTable ? { at, length } : undefined
}

/** They follow the pieces of the text. Each font begins with its length. */
function fontsAt(tables: BinaryView, at: number): TablePlace | undefined {
  if (at + 4 > tables.length) return undefined
  let end = at + 4
  for (let left = tables.u16(at); left > 0 && end < tables.length; left--) end += 1 + tables.u8(end)
  return { at, length: Math.min(end, tables.length) - at }
}

/** How many numbers in a row are each larger than the one before, from each place on */
function countRising(view: BinaryView): Uint32Array {
  const counts = new Uint32Array(view.length + 4)
  for (let at = view.length - 8; at >= 0; at--) {
    if (view.u32(at) < view.u32(at + 4)) counts[at] = counts[at + 4]! + 1
  }
  return counts
}
