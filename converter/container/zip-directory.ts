import { viewOf } from '#common/view-of.ts'
import { findEntries, isAsListed } from './find-entries.ts'
import { ReadingBudget } from './reading-budget.ts'
import {
  longestHeader,
  maximalEntryCount,
  packing,
  readLongFields,
  signatures,
  startOfPacked,
  type ZipEntry,
} from './zip-entry.ts'

/** Where an entry of the directory has what it says. Behind the name come other fields, and then a comment. */
export const entryPlaces = {
  method: 10,
  checksum: 16,
  packedSize: 20,
  size: 24,
  nameLength: 28,
  fieldsLength: 30,
  commentLength: 32,
  offset: 42,
  name: 46,
} as const
/** The same for the archive's last record, and for the longer one that may stand before it */
export const endPlaces = { count: 10, size: 12, offset: 16 } as const
const end64Places = { count: 32, size: 40, offset: 48 } as const
/** where the record between them has the place of the longer one */
const end64Place = 8
/** bytes of the archive's last records, without a comment */
export const endLength = 22
const end64Length = 56
const end64LocatorLength = 20

export const endSignature = 0x06054b50
const end64Signature = 0x06064b50
const end64LocatorSignature = 0x07064b50

/** The archive's end has two bytes for the number of entries. Larger numbers lose their upper bits there. */
const countMask = 0xffff

/** Whether these bytes begin as archives do, with "PK". */
export const isZip = (bytes: Uint8Array): boolean => bytes[0] === 0x50 && bytes[1] === 0x4b

interface Directory {
  readonly start: number
  /** bytes that stand before the archive: its own offsets don't count them */
  readonly shift: number
  /** of entries, by its last two bytes */
  readonly count: number
}

/**
 * The archive's directory, made anew where it is damaged. Read here because the ZIP library unpacks at once whatever
 * it finds, and would go through the whole directory again for every single file. Throws when there are no entries.
 */
export function readZipDirectory(
  bytes: Uint8Array,
  budget = new ReadingBudget(),
): readonly ZipEntry[] {
  const view = viewOf(bytes)
  const directory = findDirectory(view)
  const { entries, end } = directory ? listEntries(bytes, view, directory) : { entries: [], end: 0 }
  // Where an archive has lost its end, the last directory may be that of another archive in it.
  const isOwn = !directory || !isEntry(view, directory.shift)
  if (!isOwn) return findEntries(bytes, [], false, budget)
  const hasAll = entries.length > 0 && (entries.length & countMask) === directory?.count
  if (hasAll && entries.every(entry => isAsListed(bytes, entry))) return entries
  // Where no record follows, the last entry isn't as long as it says, and may be none of those that there are.
  return findEntries(bytes, entries, hasAll && isZip(bytes.subarray(end)), budget)
}

/** Whether the archive that begins here is an entry of another, which has lost its directory. */
function isEntry(view: DataView, archive: number): boolean {
  for (let at = archive - 1; at >= Math.max(0, archive - longestHeader); at--) {
    if (startOfPacked(view, at) === archive) return true
  }
  return false
}

function listEntries(bytes: Uint8Array, view: DataView, { start, shift }: Directory) {
  const entries: ZipEntry[] = []
  let at = start
  while (isListed(view, at)) {
    if (entries.length >= maximalEntryCount) throw new Error('The archive has too many entries.')
    const name = at + entryPlaces.name
    const fields = name + view.getUint16(at + entryPlaces.nameLength, true)
    const comment = fields + view.getUint16(at + entryPlaces.fieldsLength, true)
    const entry = {
      name: new TextDecoder().decode(bytes.subarray(name, fields)),
      method: view.getUint16(at + entryPlaces.method, true),
      checksum: view.getUint32(at + entryPlaces.checksum, true),
      packedSize: view.getUint32(at + entryPlaces.packedSize, true),
      size: view.getUint32(at + entryPlaces.size, true),
      offset: view.getUint32(at + entryPlaces.offset, true),
    }
    readLongFields(view, fields, Math.min(comment, view.byteLength), entry)
    entry.offset += shift
    if (entry.method === packing.stored) entry.size = entry.packedSize
    entries.push(entry)
    at = comment + view.getUint16(at + entryPlaces.commentLength, true)
  }
  return { entries, end: at }
}

function isListed(view: DataView, at: number): boolean {
  return (
    at >= 0 &&
    at + entryPlaces.name <= view.byteLength &&
    view.getUint32(at, true) === signatures.entry
  )
}

function findDirectory(view: DataView): Directory | undefined {
  const record = findEnd(view)
  if (record === undefined) return undefined
  const { size, offset, end, count } = readEnd(view, record)
  const start = [end - size, offset].find(place => isListed(view, place)) ?? view.byteLength
  return { start, shift: Math.max(0, start - offset), count: count & countMask }
}

/** The end record is last, but for a comment of up to 64 KB. */
function findEnd(view: DataView): number | undefined {
  const last = view.byteLength - endLength
  for (let at = last; at >= Math.max(0, last - 0xffff); at--) {
    if (view.getUint32(at, true) === endSignature) return at
  }
  return undefined
}

/** What doesn't fit into the end record stands in a longer one before it, and some programs always write both. */
function readEnd(view: DataView, end: number) {
  const short = {
    count: view.getUint16(end + endPlaces.count, true),
    size: view.getUint32(end + endPlaces.size, true),
    offset: view.getUint32(end + endPlaces.offset, true),
    end,
  }
  const locator = end - end64LocatorLength
  if (locator < 0 || view.getUint32(locator, true) !== end64LocatorSignature) return short
  const end64 = Number(view.getBigUint64(locator + end64Place, true))
  if (end64 + end64Length > end || view.getUint32(end64, true) !== end64Signature) return short
  return {
    count: view.getUint32(end64 + end64Places.count, true),
    size: Number(view.getBigUint64(end64 + end64Places.size, true)),
    offset: Number(view.getBigUint64(end64 + end64Places.offset, true)),
    end: end64,
  }
}
