import { bytesOf, viewOf } from '#common/view-of.ts'
import { checksumOf } from './checksum.ts'
import { unpackEntry, unpackStart } from './unpack-entry.ts'
import {
  headerPlaces,
  longestHeader,
  maximalEntryCount,
  maximalPartSize,
  packing,
  readLongFields,
  signatures,
  startOfPacked,
  type ZipEntry,
} from './zip-entry.ts'

/** A flag in an entry's header: its sizes stand behind it, as its program didn't know them before. */
const sizesBehind = 8
/** Bytes that a packed one becomes at most in nearly all files */
const usualGrowth = 64
/** The first byte of all signatures, "P" */
const signatureStart = 0x50

/** Bytes that may be unpacked to tell whether they are right. That takes about a second. */
const mostChecked = 64 * 1024 * 1024

/** What a directory still tells. */
interface ListedEntries {
  /** those whose own headers say the same */
  readonly sound: readonly ZipEntry[]
  readonly doubtful: readonly ZipEntry[]
  /** It lists all entries. What else the archive holds was deleted. */
  readonly isWhole: boolean
}

/** by archive: each is asked for several times */
const known = new WeakMap<Uint8Array, readonly ZipEntry[]>()

/**
 * The entries of an archive of which something is damaged: the directory, or what each entry says of itself. Throws when
 * there are none.
 */
export function findEntries(bytes: Uint8Array, listed: ListedEntries): readonly ZipEntry[] {
  let entries = known.get(bytes)
  if (!entries) {
    const found = new Map<string, ZipEntry>()
    for (const entry of walkEntries(bytes)) {
      if (found.size >= maximalEntryCount) throw new Error('The archive has too many entries.')
      // The first one counts: an archive inside of this one may have the same names.
      if (!found.has(entry.name)) found.set(entry.name, entry)
    }
    const settled = settleEntries(bytes, listed.doubtful, found)
    const byName = listed.isWhole ? new Map<string, ZipEntry>() : found
    for (const entry of [...settled, ...listed.sound]) byName.set(entry.name, entry)
    if (byName.size === 0) throw new Error('The archive has no entries.')
    entries = [...byName.values()]
    console.warn(`The file is damaged: ${entries.length} of its parts were found.`)
    known.set(bytes, entries)
  }
  return entries
}

/** Whether an entry's own header, and what follows its packed bytes, agree with the directory. They do in any sound file. */
export function isAsListed(bytes: Uint8Array, entry: ZipEntry): boolean {
  const view = viewOf(bytes)
  const start = startOfPacked(view, entry.offset)
  if (start === undefined) return false
  const { name, method, sizes } = readHeader(bytes, view, entry.offset)
  const end = start + entry.packedSize
  return (
    name === entry.name &&
    method === entry.method &&
    (!sizes?.packedSize ||
      (sizes.packedSize === entry.packedSize &&
        sizes.size === entry.size &&
        sizes.checksum === entry.checksum)) &&
    [0, numbersLength, longNumbersLength].some(length => isRecord(view, end + length))
  )
}

/**
 * Damage has hit either what the directory says of these, or their own headers: the checksum tells which one is right.
 * Where neither is, the names still say what links lead to, so that nothing else takes their places.
 */
function settleEntries(
  bytes: Uint8Array,
  doubtful: readonly ZipEntry[],
  found: ReadonlyMap<string, ZipEntry>,
): ZipEntry[] {
  const view = viewOf(bytes)
  const byOffset = new Map(Array.from(found.values(), entry => [entry.offset, entry]))
  let left = mostChecked
  const isIntact = (entry: ZipEntry | undefined) => {
    // Zeros say of any entry that it is empty.
    if (!entry?.size || entry.size > left) return false
    left -= entry.size
    try {
      const { bytes: content, surplus } = unpackEntry(bytes, entry)
      left -= surplus
      return content.length === entry.size && checksumOf(content) === entry.checksum
    } catch {
      return false // It isn't there, or packed in an unknown way.
    }
  }
  return doubtful.flatMap(entry => {
    const isInPlace = startOfPacked(view, entry.offset) !== undefined
    const own = [byOffset.get(entry.offset), found.get(entry.name)].find(
      one => one && (one.name === entry.name || one.checksum === entry.checksum),
    )
    const intact = [entry, own, upToNext(bytes, entry)].find(isIntact)
    const right = intact ?? (isInPlace ? entry : (own ?? entry))
    return Array.from(new Set([own?.name ?? entry.name, entry.name]), name => ({ ...right, name }))
  })
}

/** The entry as the directory tells it, where the next record shows its end: its own header may be gone. */
function upToNext(bytes: Uint8Array, entry: ZipEntry): ZipEntry | undefined {
  const least = entry.offset + headerPlaces.name + entry.packedSize
  const end = findRecord(viewOf(bytes.subarray(0, least + longestHeader)), least)
  return end === undefined ? undefined : { ...entry, start: end - entry.packedSize }
}

function* walkEntries(bytes: Uint8Array): Generator<ZipEntry> {
  const view = viewOf(bytes)
  let offset = findHeader(view, 0)
  while (offset !== undefined) {
    const start = startOfPacked(view, offset)
    if (start === undefined) return
    const { name, method, sizes = findSizes(view, start) } = readHeader(bytes, view, offset)
    // An entry that is cut off counts as long as the whole archive.
    const packedSize = sizes?.packedSize ?? bytes.length
    const size =
      method === packing.stored
        ? Math.min(packedSize, bytes.length - start)
        : (sizes?.size ?? measure(bytes.subarray(start), method))
    yield { name, method, packedSize, size, checksum: sizes?.checksum ?? 0, offset }
    const end = Math.min(start + packedSize, bytes.length)
    offset = findHeader(
      view,
      isRecord(view, end) ? end : Math.max(start, end - mostMoved(end - start)),
    )
  }
}

/**
 * Bytes by which an entry may be shorter or longer than it was. Transfers as text drop one of some 65,000: this leaves room
 * for more.
 */
function mostMoved(size: number): number {
  return 4 + (size >> 12)
}

function readHeader(bytes: Uint8Array, view: DataView, offset: number) {
  const shortAt = (place: number) => view.getUint16(offset + place, true)
  const longAt = (place: number) => view.getUint32(offset + place, true)
  const name = offset + headerPlaces.name
  const fields = name + shortAt(headerPlaces.nameLength)
  const end = fields + shortAt(headerPlaces.fieldsLength)
  const sizes = {
    checksum: longAt(headerPlaces.checksum),
    packedSize: longAt(headerPlaces.packedSize),
    size: longAt(headerPlaces.size),
    offset,
  }
  readLongFields(view, fields, Math.min(end, bytes.length), sizes)
  const hasSizes = sizes.packedSize > 0 || !(shortAt(headerPlaces.flags) & sizesBehind)
  return {
    name: new TextDecoder().decode(bytes.subarray(name, fields)),
    method: shortAt(headerPlaces.method),
    sizes: hasSizes ? sizes : undefined,
  }
}

/** Bytes of the checksum and the two sizes behind an entry: 4 each, or 8 for each size of a large one */
const numbersLength = 12
const longNumbersLength = 20

/**
 * The sizes that stand behind an entry, where it ends as they say. Undefined for one that is cut off.
 *
 * A signature, which some programs leave out, is followed by the checksum, the packed size and the size. Then comes the next
 * record.
 */
function findSizes(
  view: DataView,
  start: number,
): Pick<ZipEntry, 'checksum' | 'packedSize' | 'size'> | undefined {
  for (let at = findRecord(view, start); at !== undefined; at = findRecord(view, at + 1)) {
    const hasSignature = view.getUint32(at, true) === signatures.descriptor
    // Without a signature, what was found is the record after the sizes.
    const end = hasSignature ? at : at - numbersLength
    const checksum = hasSignature ? at + 4 : end
    const sizes = checksum + 4
    if (end < start || sizes + 8 > view.byteLength) continue
    const packedSize = view.getUint32(sizes, true)
    if (Math.abs(packedSize - (end - start)) > mostMoved(packedSize)) continue
    const isLong =
      hasSignature &&
      !isRecord(view, checksum + numbersLength) &&
      isRecord(view, checksum + longNumbersLength)
    return {
      checksum: view.getUint32(checksum, true),
      packedSize,
      size: view.getUint32(sizes + (isLong ? 8 : 4), true),
    }
  }
  return undefined
}

function measure(packed: Uint8Array, method: number): number {
  if (method !== packing.deflated) return packed.length
  // Looking for the end in room for the longest of all takes a second.
  const usual = Math.min(packed.length * usualGrowth, maximalPartSize)
  const { length } = unpackStart(packed, usual).bytes
  return length < usual ? length : unpackStart(packed, maximalPartSize).bytes.length
}

const recordSignatures: ReadonlySet<number> = new Set(Object.values(signatures))

function isRecord(view: DataView, at: number): boolean {
  return at + 4 <= view.byteLength && recordSignatures.has(view.getUint32(at, true))
}

function findRecord(view: DataView, from: number): number | undefined {
  const bytes = bytesOf(view)
  let at = bytes.indexOf(signatureStart, from)
  while (at !== -1 && !isRecord(view, at)) at = bytes.indexOf(signatureStart, at + 1)
  return at === -1 ? undefined : at
}

function findHeader(view: DataView, from: number): number | undefined {
  let at = findRecord(view, from)
  while (at !== undefined && view.getUint32(at, true) !== signatures.local) {
    at = findRecord(view, at + 1)
  }
  return at
}
