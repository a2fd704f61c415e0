import { viewOf } from '#common/view-of.ts'

/** A file inside a ZIP archive, as the archive's directory tells it. */
export interface ZipEntry {
  readonly name: string
  /** one of `packing`; no other is in use in office files */
  readonly method: number
  /** bytes in the archive */
  readonly packedSize: number
  /** Bytes after unpacking. Limits count by it, so that of a stored entry is what it has, whatever the archive says. */
  readonly size: number
  /** of what is unpacked; 0 where the archive has lost it */
  readonly checksum: number
  /** where the archive holds the entry, from its own header on */
  readonly offset: number
  /** Where its packed bytes begin, if its own header doesn't tell. */
  readonly start?: number
}

/** How an entry is packed, by number */
export const packing = { stored: 0, deflated: 8 } as const

/** People's files have some hundreds. Without a limit, a list of empty ones could take all memory. */
export const maximalEntryCount = 20_000
/** bytes after unpacking */
export const maximalPartSize = 128 * 1024 * 1024
/** Bytes. No entry's own header is longer, whatever its name. */
export const longestHeader = 1000

/** What the headers of an archive's records begin with */
export const signatures = {
  local: 0x04034b50,
  entry: 0x02014b50,
  descriptor: 0x08074b50,
} as const

/** Where an entry's own header has what it says. Behind the name come other fields, and then the packed bytes. */
export const headerPlaces = {
  flags: 6,
  method: 8,
  checksum: 14,
  packedSize: 18,
  size: 22,
  nameLength: 26,
  fieldsLength: 28,
  name: 30,
} as const

/** Where the packed bytes of an entry begin. Undefined where the archive has no header for it. */
export function startOfPacked(view: DataView, offset: number): number | undefined {
  if (offset + headerPlaces.name > view.byteLength) return undefined
  if (view.getUint32(offset, true) !== signatures.local) return undefined
  const nameLength = view.getUint16(offset + headerPlaces.nameLength, true)
  const fieldsLength = view.getUint16(offset + headerPlaces.fieldsLength, true)
  return offset + headerPlaces.name + nameLength + fieldsLength
}

/** The entry's bytes as they stand in the archive, which may be cut off. Throws when it doesn't hold them. */
export function packedBytes(bytes: Uint8Array, entry: ZipEntry): Uint8Array {
  const { name, offset, packedSize, start = startOfPacked(viewOf(bytes), offset) } = entry
  if (start === undefined) throw new Error(`The archive doesn't hold "${name}".`)
  return bytes.subarray(start, start + packedSize)
}

/** A number that didn't fit and stands in the entry's long fields instead. */
const inLongField = 0xffffffff
/** The kind of extra data that these fields are */
const longFields = 1

/** Programs that write while they pack use long fields even for small files. */
export function readLongFields(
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
