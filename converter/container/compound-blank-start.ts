import { maxBy, range } from 'es-toolkit'
import { viewOf } from '#common/view-of.ts'
import { mainStreamOf } from './compound-lost-streams.ts'

/*
 * Workbooks whose first sectors are zeros. Those that have lost their directory and the beginning of their table there, as most
 * programs but Excel put them first, have all streams in a single chain.
 */

/** Bytes of the header, which are never all zeros */
const headerSize = 512

export const hasBlankStart = (bytes: Uint8Array): boolean =>
  bytes.subarray(0, headerSize).every(byte => byte === 0)

/** What each part of a workbook begins with, before its kind: the type and the size of a record, and the version */
const partHead = [0x09, 0x08, 0x10, 0, 0, 0x06]
const globalsKind = 5
/** The record that names a sheet and where it begins. Its size is that of the name and of what stands before this. */
const sheetRecord = { type: 0x85, start: 4, nameLength: 10, isWide: 11, leastSize: 8 } as const
/** Streams of fewer bytes lie together in another one. */
const leastStream = 4096

export const hasWorkbookParts = (bytes: Uint8Array): boolean => listParts(bytes).size > 0

/**
 * Where the workbook begins in a chain that has the second sector first. It is told by the places of its sheets. Gives none where
 * there are other texts, as it may be embedded in them.
 */
export function findBookStart(chain: Uint8Array, sectorSize: number): number | undefined {
  const parts = listParts(chain)
  const start = findListedStart(chain, parts, sectorSize)
  const isOther = (place: number) => mainStreamOf(chain.subarray(place, place + sectorSize))
  for (let place = 0; place < chain.length; place += sectorSize) {
    if (place !== start && isOther(place)) return undefined
  }
  const isAlone = [...parts].every(([place, kind]) => kind !== globalsKind || place === start)
  return isAlone ? start : undefined
}

/** The kinds of the parts of workbooks, by their places. */
function listParts(bytes: Uint8Array): Map<number, number> {
  const parts = new Map<number, number>()
  const [first] = partHead
  for (let at = bytes.indexOf(first!); at !== -1; at = bytes.indexOf(first!, at + 1)) {
    if (partHead.every((byte, index) => bytes[at + index] === byte)) {
      parts.set(at, bytes[at + partHead.length]!)
    }
  }
  return parts
}

/** The list of sheets has their places from the workbook's beginning on. */
function findListedStart(
  bytes: Uint8Array,
  parts: ReadonlyMap<number, number>,
  sectorSize: number,
): number | undefined {
  const { type } = sheetRecord
  let end = 0
  for (let at = bytes.indexOf(type); at !== -1; at = bytes.indexOf(type, Math.max(end, at + 1))) {
    const list = listSheets(bytes, at)
    const { sheets } = list
    end = list.end
    if (sheets.length === 0) continue
    // Where the chain has parts of the table, too, it tells the places behind them alone.
    const countRight = (start: number) =>
      sheets.length - 1 - sheets.findLastIndex(sheet => !parts.has(start + sheet))
    const start = maxBy(range(0, Math.min(at, leastStream), sectorSize), countRight)
    if (start !== undefined && countRight(start) > 0) return start
  }
  return undefined
}

/** The places that records in a row give for sheets, and where the row ends. */
function listSheets(bytes: Uint8Array, from: number) {
  const view = viewOf(bytes)
  const { type, start, nameLength, isWide, leastSize } = sheetRecord
  const sheets: number[] = []
  let at = from
  while (at + isWide < bytes.length && view.getUint16(at, true) === type) {
    const size = view.getUint16(at + 2, true)
    const nameSize = view.getUint8(at + nameLength) << (view.getUint8(at + isWide) & 1)
    if (size !== leastSize + nameSize) break
    sheets.push(view.getUint32(at + start, true))
    at += 4 + size
  }
  return { sheets, end: at }
}
