import { maxBy, range } from 'es-toolkit'
import { bytesOf, viewOf } from '#common/view-of.ts'
import { mainStreamOf } from './compound-lost-streams.ts'

/*
 * Files whose first sectors are lost, and mostly zeros. Workbooks that have lost their directory and the beginning of their table
 * there, as most programs but Excel put them first, have all streams in a single chain. Small Word files lose both and the head of
 * their text.
 */

/** Bytes of the header, which are never all zeros */
const headerSize = 512

export const hasBlankStart = (bytes: Uint8Array): boolean =>
  bytes.subarray(0, headerSize).every(byte => byte === 0)

/** What each part of a workbook begins with: the type and the size of a record, the version, and which kind it is */
const partStart = { record: 0x10_0809, version: 0x600, length: 8 } as const
const partPlaces = { version: 4, kind: 6 } as const
const globalsKind = 5
/** The record that names a sheet and where it begins. Its size is that of the name and of what stands before this. */
const sheetRecord = { type: 0x85, start: 4, nameLength: 10, isWide: 11, leastSize: 8 } as const
/** Streams of fewer bytes lie together in another one. */
const leastStream = 4096

export const hasWorkbookParts = (bytes: Uint8Array): boolean =>
  findPart(viewOf(bytes), 0) !== undefined

/**
 * Where the workbook begins in a chain that has the second sector first. It is told by the places of its sheets. Gives none where
 * there are other texts, as it may be embedded in them.
 */
export function findBookStart(chain: Uint8Array, sectorSize: number): number | undefined {
  const view = viewOf(chain)
  const start = findListedStart(view, sectorSize)
  if (start === undefined) return undefined
  for (let place = 0; place < chain.length; place += sectorSize) {
    if (place !== start && mainStreamOf(chain.subarray(place, place + sectorSize))) return undefined
  }
  for (let at = findPart(view, 0); at !== undefined; at = findPart(view, at + 1)) {
    if (at !== start && view.getUint8(at + partPlaces.kind) === globalsKind) return undefined
  }
  return start
}

function findPart(view: DataView, from: number): number | undefined {
  const bytes = bytesOf(view)
  const first = partStart.record & 0xff
  let at = bytes.indexOf(first, from)
  while (at !== -1 && !isPart(view, at)) at = bytes.indexOf(first, at + 1)
  return at === -1 ? undefined : at
}

const isPart = (view: DataView, at: number): boolean =>
  at + partStart.length <= view.byteLength &&
  view.getUint32(at, true) === partStart.record &&
  view.getUint16(at + partPlaces.version, true) === partStart.version

/** The list of sheets has their places from the workbook's beginning on. */
function findListedStart(view: DataView, sectorSize: number): number | undefined {
  const bytes = bytesOf(view)
  const { type } = sheetRecord
  let end = 0
  for (let at = bytes.indexOf(type); at !== -1; at = bytes.indexOf(type, Math.max(end, at + 1))) {
    const list = listSheets(view, at)
    const { sheets } = list
    end = list.end
    if (sheets.length === 0) continue
    // Where the chain has parts of the table, too, it tells the places behind them alone.
    const countRight = (start: number) =>
      sheets.length - 1 - sheets.findLastIndex(sheet => !isPart(view, start + sheet))
    const start = maxBy(range(0, Math.min(at, leastStream), sectorSize), countRight)
    if (start !== undefined && countRight(start) > 0) return start
  }
  return undefined
}

/** The places that records in a row give for sheets, and where the row ends. */
function listSheets(view: DataView, from: number) {
  const { type, start, nameLength, isWide, leastSize } = sheetRecord
  const sheets: number[] = []
  let at = from
  while (at + isWide < view.byteLength && view.getUint16(at, true) === type) {
    const size = view.getUint16(at + 2, true)
    const nameSize = view.getUint8(at + nameLength) << (view.getUint8(at + isWide) & 1)
    if (size !== leastSize + nameSize) break
    sheets.push(view.getUint32(at + start, true))
    at += 4 + size
  }
  return { sheets, end: at }
}

/** In Word files, pages of formats stand behind the text. The last byte of each says how many places it has. */
const pageSize = 512
/** The signs at the end of a paragraph and of a cell, which stand nowhere else, and that of a section, which may */
const paragraphEnds: readonly number[] = [0x0d, 0x07]
const sectionEnd = 0x0c

/** bytes of a file whose table fits into the lost sectors, at most: there, each has the links of 128 */
const longestWord = (leastStream / pageSize) * 128 * pageSize

/**
 * Where the text of a Word file begins with its head, in all sectors from the second one on. Its pages of formats count from there
 * and tell where paragraphs end: at the right beginning, one ends at each of these places, and none elsewhere. Gives none where
 * there are other texts, as above.
 */
export function findWordStart(bytes: Uint8Array): number | undefined {
  if (bytes.length > longestWord) return undefined
  const sectors = range(0, bytes.length, pageSize)
  const heads = sectors.filter(at => mainStreamOf(bytes.subarray(at, at + pageSize)))
  if (heads.length > 1 || hasWorkbookParts(bytes)) return undefined
  const isBlank = (at: number) => bytes.subarray(at, at + pageSize).every(byte => byte === 0)
  const starts = heads.length > 0 ? heads : range(0, leastStream, pageSize).filter(isBlank)
  // The first two have formats of characters and of paragraphs, unless there are many. Others may be those of an embedded file.
  const pages = sectors.filter(at => placesOfPage(bytes, at).length > 0).slice(0, 2)
  const found = starts.filter(start =>
    pages.some(page => {
      const text = bytes.subarray(start, Math.max(start, page))
      const places = placesOfPage(bytes, page)
      return endsAt(text, places, 1) || endsAt(text, places, 2)
    }),
  )
  return found.length === 1 ? found[0] : undefined
}

/** Empty for a sector that is no page of formats. */
function placesOfPage(bytes: Uint8Array, at: number): number[] {
  const count = bytes[at + pageSize - 1] ?? 0
  if (count === 0 || (count + 1) * 4 + count >= pageSize) return []
  const view = viewOf(bytes)
  const places = range(count + 1).map(index => view.getUint32(at + index * 4, true))
  const isRising = places.every((place, index) => place > (places[index - 1] ?? 0) && place <= at)
  return isRising ? places : []
}

/** Whether paragraphs end at these places alone. Characters that are zeros are lost, and say nothing. */
function endsAt(text: Uint8Array, places: readonly number[], characterSize: 1 | 2): boolean {
  const ends = new Set(places)
  let count = 0
  for (let at = places[0]!; at < places.at(-1)!; at += characterSize) {
    const sign = text[at]! + (characterSize === 2 ? text[at + 1]! * 256 : 0)
    const isEnd = ends.has(at + characterSize)
    if (sign === 0 || (sign === sectionEnd && !isEnd)) continue
    if (isEnd !== (sign === sectionEnd || paragraphEnds.includes(sign))) return false
    if (isEnd) count++
  }
  // One alone may stand there by chance.
  return count > 1
}
