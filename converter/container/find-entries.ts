import { sortBy } from 'es-toolkit'
import { bytesOf, viewOf } from '#common/view-of.ts'
import { checksumOf } from './checksum.ts'
import type { ReadingBudget } from './reading-budget.ts'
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

/** by archive: each is asked for several times */
const known = new WeakMap<Uint8Array, readonly ZipEntry[]>()

/**
 * The entries of an archive of which something is damaged: the directory, or what each entry says of itself. `listed` is
 * what the directory still tells; if that `isWhole`, what else the archive holds was deleted. Throws when there are none.
 */
export function findEntries(
  bytes: Uint8Array,
  listed: readonly ZipEntry[],
  isWhole: boolean,
  budget: ReadingBudget,
): readonly ZipEntry[] {
  let entries = known.get(bytes)
  if (!entries) {
    const found = [...walkEntries(bytes)]
    const settled = settleEntries(bytes, listed, found, budget)
    const byName = isWhole ? new Map<string, ZipEntry>() : firstBy(found, 'name')
    for (const entry of settled) byName.set(entry.name, entry)
    if (byName.size === 0) throw new Error('The archive has no entries.')
    entries = [...byName.values()]
    console.warn(`The file is damaged: ${entries.length} of its parts were found.`)
    known.set(bytes, entries)
  }
  return entries
}

/** The first one counts: an archive inside of this one may have the same names. */
function firstBy<Key extends 'name' | 'checksum'>(entries: readonly ZipEntry[], key: Key) {
  return new Map<ZipEntry[Key], ZipEntry>(entries.toReversed().map(entry => [entry[key], entry]))
}

/** Whether an entry's own header, and what follows its packed bytes, agree with the directory. They do in any sound file. */
export function isAsListed(bytes: Uint8Array, entry: ZipEntry): boolean {
  const view = viewOf(bytes)
  const start = startOfPacked(view, entry.offset)
  if (start === undefined) return false
  const { name, method, sizes } = readHeader(bytes, view, entry.offset)
  const end = start + entry.packedSize
  if (end + longNumbersLength > view.byteLength) return false
  const isSizeBehind = placesOfSize.some(place => view.getUint32(end + place, true) === entry.size)
  // Where another record follows later, but no sizes before it, the header has lost the length of its name.
  const places = isSizeBehind ? [0, numbersLength, longNumbersLength] : [0]
  return (
    name === entry.name &&
    method === entry.method &&
    places.some(place => isRecord(view, end + place)) &&
    (sizes
      ? sizes.packedSize === 0 ||
        (sizes.packedSize === entry.packedSize &&
          sizes.size === entry.size &&
          sizes.checksum === entry.checksum)
      : isSizeBehind)
  )
}

/**
 * Where the directory and an entry's own header differ, damage has hit one of them: the checksum tells which one is right.
 * Of an entry that is lost, the name still says what links lead to, so that nothing else takes its place.
 */
function settleEntries(
  bytes: Uint8Array,
  listed: readonly ZipEntry[],
  found: readonly ZipEntry[],
  budget: ReadingBudget,
): ZipEntry[] {
  const sound = new Set(listed.filter(entry => isAsListed(bytes, entry)))
  const soundNames = new Set(Array.from(sound, ({ name }) => name))
  const soundOffsets = new Set(Array.from(sound, ({ offset }) => offset))
  const byOffset = new Map(found.map(entry => [entry.offset, entry]))
  const byName = firstBy(found, 'name')
  // Many parts have the same content: the one that is looked for is none of those that the directory tells rightly.
  const byChecksum = firstBy(sortBy(found, [({ offset }) => soundOffsets.has(offset)]), 'checksum')
  const end = performance.now() + budget.checkingTime
  const isIntact = (entry: ZipEntry | undefined) => {
    // Zeros say of any entry that it is empty.
    if (!entry?.size || entry.size > maximalPartSize || performance.now() > end) return false
    try {
      const content = unpackEntry(bytes, entry).bytes
      return content.length === entry.size && checksumOf(content) === entry.checksum
    } catch {
      return false // It isn't there, or packed in an unknown way.
    }
  }
  const findOwn = ({ name, checksum, packedSize, offset }: ZipEntry) => {
    const there = byOffset.get(offset)
    const named = byName.get(name)
    const same = [there, named, byChecksum.get(checksum)].find(one => one?.checksum === checksum)
    if (checksum && same) return same
    if (there?.name === name) return there
    const isOlder = checksum && named?.checksum && named.packedSize !== packedSize
    return isOlder ? undefined : named
  }
  const settled = listed.flatMap(entry => {
    if (sound.has(entry)) return [entry]
    const own = findOwn(entry)
    if (!own) return [[entry, upToNext(bytes, entry)].find(isIntact) ?? entry]
    const moved = { ...entry, name: own.name, offset: own.offset }
    const right = isAsListed(bytes, moved)
      ? moved
      : ([moved, own, upToNext(bytes, entry)].find(isIntact) ?? moved)
    if (!own.name || own.name === entry.name) return [{ ...right, name: entry.name }]
    // Either name may be the damaged one, which may have become that of another part.
    const names = [own.name, entry.name].filter(name => !soundNames.has(name))
    return names.map(name => ({ ...right, name }))
  })
  budget.checkingTime = end - performance.now()
  return settled
}

/** The entry as the directory tells it, where the next record shows its end: its own header may be gone. */
function upToNext(bytes: Uint8Array, entry: ZipEntry): ZipEntry {
  const least = entry.offset + headerPlaces.name + entry.packedSize
  const end = findRecord(viewOf(bytes.subarray(0, least + longestHeader)), least)
  return end === undefined ? entry : { ...entry, start: end - entry.packedSize }
}

function* walkEntries(bytes: Uint8Array): Generator<ZipEntry> {
  const view = viewOf(bytes)
  let offset = findHeader(view, 0)
  for (let count = 0; offset !== undefined; count++) {
    if (count >= maximalEntryCount) throw new Error('The archive has too many entries.')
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
    name: new TextDecoder().decode(bytes.subarray(name, Math.min(fields, offset + longestHeader))),
    method: shortAt(headerPlaces.method),
    sizes: hasSizes ? sizes : undefined,
  }
}

/** Bytes of the checksum and the two sizes behind an entry: 4 each, or 8 for each size of a large one */
const numbersLength = 12
const longNumbersLength = 20
/** Where the size may stand behind an entry: with or without a signature, and after a packed size of 4 or 8 bytes */
const placesOfSize = [8, 12, 16]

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
