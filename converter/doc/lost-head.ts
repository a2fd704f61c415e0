import { viewOf } from '#common/view-of.ts'
import { recordType } from '../art/records.ts'
import { attempt } from '../attempt.ts'
import { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { StreamFile } from '../container/stream-file.ts'
import {
  bytesBeforeStories,
  DocumentHead,
  headPlaces,
  olderSignatures,
  secondTableFlag,
  signature,
  type TableName,
  tableNumbers,
  tablesStream,
  wideFlag,
} from './document-head.ts'
import { DocumentText } from './document-text.ts'
import { findFormatPages, findPieces } from './lost-lists.ts'
import { modifiersMark, piecesMark, startOfPiece } from './text-pieces.ts'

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
const storiesAt = longsAt + 2 + bytesBeforeStories
const headersAt = storiesAt + 8
/** bytes of the head that are written anew; what is behind them may be whole */
const lostSize = 512

/** The file as it is, unless its text has lost its head: then with a new one. */
export function withHead(file: StreamFile, budget: ReadingBudget): StreamFile {
  const stored = file.read('WordDocument')
  if (!stored || stored.length < lostSize) return file
  const main = new BinaryView(stored)
  if (isHead(main, file)) return file
  const flags = findTables(file, main)
  const tables = flags !== undefined && file.read(tablesStream(flags))
  const bytes = tables ? mendHead(main, new BinaryView(tables)) : mendOlderHead(main)
  if (!bytes) return file
  if (tables) viewOf(bytes).setUint16(headPlaces.flags, flags, true)
  const mended: StreamFile = {
    read: name => (name === 'WordDocument' ? bytes : file.read(name)),
    hasOwn: name => file.hasOwn(name),
    folder: name => file.folder(name),
  }
  placeHeaders(new DocumentHead(mended), budget)
  return mended
}

/** Heads since 1997 differ only in how many tables they name. Each text has a body, and its head leads to it. */
function isHead(main: BinaryView, file: StreamFile): boolean {
  if (olderSignatures.has(main.u16(0))) {
    const length = main.u32(headPlaces.olderStories)
    return length > 0 && length <= main.length
  }
  const hasLists =
    main.u16(headPlaces.lists) === usualHead.shorts && main.u16(longsAt) === usualHead.longs
  if (main.u16(0) !== signature || !hasLists || main.u32(storiesAt) === 0) return false
  const head = new DocumentHead(file)
  return attempt('The beginning', () => findPieces(head)) !== undefined
}

const tablePlace = (name: TableName): number => tablesAt + 2 + tableNumbers[name] * 8

/**
 * The flag of the stream with the tables. Where a file has two, one is from before its last change: the drawings are only in the
 * other one where the head says, behind its lost part.
 */
function findTables(file: StreamFile, main: BinaryView): number | undefined {
  const found = [0, secondTableFlag].filter(flags => file.hasOwn(tablesStream(flags)))
  if (found.length < 2) return found[0]
  const place = tablePlace('drawings')
  const at = place + 4 <= main.length ? main.u32(place) : 0
  return found.find(flags => {
    const tables = new BinaryView(file.read(tablesStream(flags)) ?? new Uint8Array())
    return at + 4 <= tables.length && tables.u16(at + 2) === recordType.allDrawings
  })
}

/**
 * Parts the headers from the body, where no other texts follow them: then each of them ends with a paragraph. Otherwise they
 * stay behind the body, as those other texts do.
 */
function placeHeaders(head: DocumentHead, budget: ReadingBudget): void {
  const table = head.table('headerTexts')
  if (table.length === 0) return
  const { text } = new DocumentText(head, budget)
  const length = table.u32(table.length - 8) + 1
  // One more sign follows them.
  const from = text.length - length - 1
  if (length === 1 || from <= 0) return
  for (let at = 0; at < table.length - 4; at += 4) {
    if (text[from + table.u32(at) - 1] !== '\r') return
  }
  const view = viewOf(head.main.bytes)
  view.setUint32(storiesAt, from, true)
  view.setUint32(headersAt, length, true)
}

/**
 * The main stream with a new head in place of a damaged one. Its tables are known by what they have in common with the text, and
 * by their order. Undefined where there is no text.
 */
function mendHead(main: BinaryView, tables: BinaryView): Uint8Array | undefined {
  const counts = countRising(tables)
  const pieces = findPiecesTable(main, tables, counts)
  if (!pieces) return undefined
  const { textLength } = pieces
  const sections = findSections(main, tables, counts, textLength)
  const characterPages = findPages(main, tables, counts, sections ? endOf(sections) : 0)
  const paragraphPages = characterPages && findPages(main, tables, counts, endOf(characterPages))
  const headerTexts = sections && characterPages && findHeaders(tables, sections, characterPages.at)
  const fonts = findFonts(tables, endOf(pieces))
  const places: Partial<Record<TableName, TablePlace | undefined>> = {
    styles: { at: 0, length: sections?.at ?? characterPages?.at ?? pieces.at },
    sections,
    headerTexts,
    characterPages,
    paragraphPages,
    pieces,
    fonts,
    settings: fonts && { at: endOf(fonts), length: settingsSize },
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
  view.setUint32(storiesAt, textLength, true)
  for (const [name, place] of Object.entries(places)) {
    const at = tablePlace(name as TableName)
    view.setUint32(at, place?.at ?? 0, true)
    view.setUint32(at + 4, place?.length ?? 0, true)
  }
  return bytes
}

/** What the head of a file before 1997 begins with, and where its text does */
const olderHead = { signature: 0xa5dc, version: 0x65, text: 768 } as const

/** The same for a file before 1997, whose tables are in the main stream. Pages of formats are found without theirs. */
function mendOlderHead(main: BinaryView): Uint8Array | undefined {
  const [, { numbers, to }] = findFormatPages(main, { from: olderHead.text, to: main.length })
  const last = numbers.at(-1)
  if (last === undefined) return undefined
  const isWide = hasWideText(main, numbers)
  const pieces = findPiecesTable(main, main, countRising(main))
  const textLength = pieces?.textLength ?? (to - olderHead.text) / (isWide ? 2 : 1)
  const places: Partial<Record<TableName, TablePlace | undefined>> = {
    styles: findOlderStyles(main),
    pieces,
    fonts: findOlderFonts(main, pieces ? endOf(pieces) : (last + 1) * pageSize),
  }

  const bytes = main.bytes.slice()
  bytes.fill(0, 0, lostSize)
  const view = viewOf(bytes)
  view.setUint16(0, olderHead.signature, true)
  view.setUint16(2, olderHead.version, true)
  view.setUint16(headPlaces.language, usualHead.language, true)
  view.setUint16(headPlaces.flags, isWide ? wideFlag : 0, true)
  view.setUint32(headPlaces.textStart, olderHead.text, true)
  view.setUint32(headPlaces.olderStories, textLength, true)
  for (const [name, place] of Object.entries(places)) {
    const at = headPlaces.olderTables + tableNumbers[name as TableName] * 8
    view.setUint32(at, place?.at ?? 0, true)
    view.setUint32(at + 4, place?.length ?? 0, true)
  }
  return bytes
}

/** Whether characters have two bytes, by the first sign at the end of a paragraph that is whole. The pages are those of paragraphs. */
function hasWideText(main: BinaryView, pages: readonly number[]): boolean {
  for (const page of pages) {
    const count = main.u8((page + 1) * pageSize - 1)
    for (let index = 1; index <= count; index++) {
      const end = main.u32(page * pageSize + index * 4)
      if (main.u8(end - 1) === paragraphEnd) return false
      if (main.u16(end - 2) === paragraphEnd) return true
    }
  }
  return false
}

const paragraphEnd = 0x0d

/** The styles begin a page of the stream. Behind their number stand some that are the same in all files. */
function findOlderStyles(main: BinaryView): TablePlace | undefined {
  for (let at = pageSize; at + 16 <= main.length; at += pageSize) {
    const isTable = main.u16(at + 4) === 8 && main.u16(at + 6) === 1 && main.u16(at + 10) === 15
    if (isTable) return { at, length: main.length - at }
  }
  return undefined
}

/** bytes before the fonts in which other tables may stand, at most */
const olderFontsDistance = 8192
/** bytes of a font with the shortest name, and those before that */
const leastOlderFont = 7
const olderNameOffset = 6

/** The fonts begin with the length of their table. */
function findOlderFonts(main: BinaryView, from: number): TablePlace | undefined {
  const last = Math.min(from + olderFontsDistance, main.length - leastOlderFont)
  for (let at = from; at < last; at++) {
    const end = at + main.u16(at)
    if (end > main.length || end - at < leastOlderFont) continue
    let next = at + 2
    while (next + leastOlderFont < end && main.u8(next + olderNameOffset) >= 0x20) {
      next += 1 + main.u8(next)
    }
    if (next === end && main.u8(end - 1) === 0) return { at, length: end - at }
  }
  return undefined
}

const endOf = ({ at, length }: TablePlace): number => at + length

/** bytes before the list of pieces: a mark and its length */
const piecesHead = 5
/** bytes of a piece with its place in the text */
const pieceSize = 12

function findPiecesTable(
  main: BinaryView,
  tables: BinaryView,
  counts: Uint32Array,
): (TablePlace & { readonly textLength: number }) | undefined {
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
    const isInText = (_: unknown, index: number) =>
      startOfPiece(tables.u32(places + (count + 1) * 4 + index * 8 + 2)) < main.length
    if (!Array.from({ length: count }).every(isInText)) continue
    const references = Array.from({ length: count }, (_, index) =>
      tables.u16(places + (count + 1) * 4 + index * 8 + 6),
    )
    const start = startOfChanges(tables, at, references)
    const textLength = tables.u32(places + count * 4)
    return { at: start, length: places + length - start, textLength }
  }
  return undefined
}

/** bytes of a change with the mark and the length before it, at most */
const longestChange = 1024

/** The changes that pieces refer to by odd numbers stand before them, and without them, deleted text would come up. */
function startOfChanges(tables: BinaryView, end: number, references: readonly number[]): number {
  let start = end
  const count = references.reduce(
    (most, one) => (one & 1 ? Math.max(most, (one + 1) / 2) : most),
    0,
  )
  for (let found = 0; found < count; found++) {
    const least = Math.max(0, start - longestChange)
    let at = start - 3
    while (
      at >= least &&
      (tables.u8(at) !== modifiersMark || at + 3 + tables.u16(at + 1) !== start)
    )
      at--
    if (at < least) return end
    start = at
  }
  return start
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

/** The list of pages with formats: each begins and ends with the places that the list has for it. */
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
      if (page === 0 || page + pageSize > main.length) return false
      // Its last byte says how many runs have their places at its beginning.
      const end = main.u8(page + pageSize - 1) * 4
      const [from, to] = [tables.u32(at + index * 4), tables.u32(at + index * 4 + 4)]
      return end < pageSize && main.u32(page) === from && main.u32(page + end) === to
    }
    if (isPage(0) && isPage(count - 1)) return { at, length: 4 + count * 8 }
  }
  return undefined
}

/** Where headers begin stands before the formats: six places for lines above notes, six for each section, and two more. */
function findHeaders(
  tables: BinaryView,
  sections: TablePlace,
  end: number,
): TablePlace | undefined {
  const count = (sections.length - 4) / (4 + sectionSize)
  const length = (6 + count * 6 + 2) * 4
  const at = end - length
  return at >= endOf(sections) && tables.u32(at) === 0 ? { at, length } : undefined
}

/** bytes; later programs write more */
const settingsSize = 500

/** bytes between the pieces of the text and the fonts, at most */
const fontsDistance = 512
/** bytes of a font with the shortest name */
const leastFont = 40

function findFonts(tables: BinaryView, from: number): TablePlace | undefined {
  const last = Math.min(from + fontsDistance, tables.length - 4)
  for (let at = from; at <= last; at++) {
    let left = tables.u16(at)
    if (left === 0 || tables.u16(at + 2) !== 0) continue
    let end = at + 4
    for (; left > 0 && isFont(tables, end); left--) end += 1 + tables.u8(end)
    if (left === 0) return { at, length: end - at }
  }
  return undefined
}

/** Each font begins with its length, and ends with the zero behind its name. */
function isFont(tables: BinaryView, at: number): boolean {
  if (at >= tables.length) return false
  const end = at + 1 + tables.u8(at)
  return end - at >= leastFont && end <= tables.length && tables.u16(end - 2) === 0
}

/** How many numbers in a row are each larger than the one before, from each place on */
function countRising(view: BinaryView): Uint32Array {
  const counts = new Uint32Array(view.length + 4)
  for (let at = view.length - 8; at >= 0; at--) {
    if (view.u32(at) < view.u32(at + 4)) counts[at] = counts[at + 4]! + 1
  }
  return counts
}
