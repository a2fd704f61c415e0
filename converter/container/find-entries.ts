import { bytesOf, viewOf } from '#common/view-of.ts'
import { unpackStart } from './unpack-entry.ts'
import {
  headerPlaces,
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
/** The first byte of all signatures, "P" */
const signatureStart = 0x50

/** by archive: each is asked for several times */
const known = new WeakMap<Uint8Array, readonly ZipEntry[]>()

/**
 * The entries of an archive whose directory is damaged or cut off, as their own headers tell them. `listed` are those
 * that the directory still knows, and `misplaced` those that aren't where it has them. Throws when there are none.
 */
export function findEntries(
  bytes: Uint8Array,
  listed: readonly ZipEntry[],
  misplaced: readonly ZipEntry[],
): readonly ZipEntry[] {
  let entries = known.get(bytes)
  if (!entries) {
    const byName = new Map<string, ZipEntry>()
    for (const entry of walkEntries(bytes)) {
      if (byName.size >= maximalEntryCount) throw new Error('The archive has too many entries.')
      // The first one counts: an archive inside of this one may have the same names.
      if (!byName.has(entry.name)) byName.set(entry.name, entry)
    }
    for (const entry of listed) byName.set(entry.name, entry)
    if (byName.size === 0) throw new Error('The archive has no entries.')
    console.warn(`The file is damaged: ${byName.size} of its parts were found.`)
    // Of those that are lost, the names still say what links lead to: nothing else takes their places.
    const lost = misplaced.filter(({ name }) => !byName.has(name))
    // Those with content come last, and count.
    entries = [...lost, ...byName.values()]
    known.set(bytes, entries)
  }
  return entries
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
  return method === packing.deflated
    ? unpackStart(packed, maximalPartSize).bytes.length
    : packed.length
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
