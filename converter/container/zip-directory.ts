import { viewOf } from '#common/view-of.ts'

/** A file inside a ZIP archive, as the archive's directory tells it. */
export interface ZipEntry {
  readonly name: string
  /** one of `packing`; no other is in use in office files */
  readonly method: number
  /** bytes in the archive */
  readonly packedSize: number
  /** bytes after unpacking */
  readonly size: number
  /** where the archive holds the entry, from its own header on */
  readonly offset: number
}

/** How an entry is packed, by number */
export const packing = { stored: 0, deflated: 8 } as const

/** Bytes of the archive's records, without the names and the like behind them */
const endLength = 22
const entryLength = 46
const localLength = 30
const end64Length = 56
const end64LocatorLength = 20

const endSignature = 0x06054b50
const entrySignature = 0x02014b50
const localSignature = 0x04034b50
const end64Signature = 0x06064b50
const end64LocatorSignature = 0x07064b50

/** People's files have some hundreds. Without a limit, a list of empty ones could take all memory. */
const maximalEntryCount = 20_000
/** bytes after unpacking */
export const maximalPartSize = 128 * 1024 * 1024

/** A number that didn't fit and stands in the entry's long fields instead. */
const inLongField = 0xffffffff
/** The kind of extra data that these fields are */
const longFields = 1

/** Whether these bytes begin as archives do, with "PK". */
export const isZip = (bytes: Uint8Array): boolean => bytes[0] === 0x50 && bytes[1] === 0x4b

/**
 * The archive's directory. Read here because the ZIP library unpacks at once whatever it finds, and
 * would go through the whole directory again for every single file. Throws when there is none.
 */
export function readZipDirectory(bytes: Uint8Array): ZipEntry[] {
  const view = viewOf(bytes)
  const end = findEnd(view)
  const directory = locateDirectory(view, end)
  // Something may stand before the archive; its own offsets don't count that.
  const shift = Math.max(0, directory.end - directory.size - directory.offset)
  const entries: ZipEntry[] = []
  let at = directory.offset + shift
  while (at + entryLength <= view.byteLength && view.getUint32(at, true) === entrySignature) {
    if (entries.length >= maximalEntryCount) throw new Error('The archive has too many entries.')
    const nameLength = view.getUint16(at + 28, true)
    const extraLength = view.getUint16(at + 30, true)
    const extra = at + entryLength + nameLength
    const entry = {
      name: new TextDecoder().decode(bytes.subarray(at + entryLength, extra)),
      method: view.getUint16(at + 10, true),
      packedSize: view.getUint32(at + 20, true),
      size: view.getUint32(at + 24, true),
      offset: view.getUint32(at + 42, true),
    }
    readLongFields(view, extra, Math.min(extra + extraLength, view.byteLength), entry)
    entry.offset += shift
    entries.push(entry)
    at = extra + extraLength + view.getUint16(at + 32, true)
  }
  return entries
}

/** The entry's bytes as they stand in the archive. Throws when the archive doesn't hold them. */
export function packedBytes(bytes: Uint8Array, { name, offset, packedSize }: ZipEntry): Uint8Array {
  const view = viewOf(bytes)
  if (offset + localLength > bytes.length || view.getUint32(offset, true) !== localSignature) {
    throw new Error(`The archive doesn't hold "${name}".`)
  }
  const [nameLength, extraLength] = [offset + 26, offset + 28].map(at => view.getUint16(at, true))
  const start = offset + localLength + nameLength! + extraLength!
  if (start + packedSize > bytes.length) throw new Error(`"${name}" is cut short.`)
  return bytes.subarray(start, start + packedSize)
}

/** The end record is last, but for a comment of up to 64 KB. */
function findEnd(view: DataView): number {
  const last = view.byteLength - endLength
  for (let at = last; at >= Math.max(0, last - 0xffff); at--) {
    if (view.getUint32(at, true) === endSignature) return at
  }
  throw new Error('The archive has no directory.')
}

function locateDirectory(view: DataView, end: number) {
  const directory = {
    size: view.getUint32(end + 12, true),
    offset: view.getUint32(end + 16, true),
    end,
  }
  const locator = end - end64LocatorLength
  if (locator < 0 || view.getUint32(locator, true) !== end64LocatorSignature) return directory
  const end64 = Number(view.getBigUint64(locator + 8, true))
  if (end64 + end64Length > end || view.getUint32(end64, true) !== end64Signature) return directory
  return {
    size: Number(view.getBigUint64(end64 + 40, true)),
    offset: Number(view.getBigUint64(end64 + 48, true)),
    end: end64,
  }
}

/** Programs that write while they pack use long fields even for small files. */
function readLongFields(
  view: DataView,
  from: number,
  to: number,
  entry: { size: number; packedSize: number; offset: number },
): void {
  for (let at = from; at + 4 <= to; at += 4 + view.getUint16(at + 2, true)) {
    if (view.getUint16(at, true) !== longFields) continue
    let field = at + 4
    for (const key of ['size', 'packedSize', 'offset'] as const) {
      if (entry[key] !== inLongField || field + 8 > to) continue
      entry[key] = Number(view.getBigUint64(field, true))
      field += 8
    }
    return
  }
}
