import { clamp } from 'es-toolkit'
import { viewOf } from '#common/view-of.ts'
import { firstMark } from './compound-sectors.ts'

const directoryEntryLength = 128
export const folderType = 1
export const rootType = 5
const streamType = 2
const noType = 0

export interface Stream {
  readonly start: number
  readonly size: number
}

export interface Entry extends Stream {
  /** in small letters */
  readonly name: string
  readonly type: number
  /** the numbers of the entries around this one in its folder */
  readonly neighbours: readonly number[]
  /** the number of one of those in this folder */
  readonly member: number
}

/** Where an entry of the directory has what it says. Its name comes first, and has 64 bytes. */
const entryPlaces = {
  nameLength: 0x40,
  type: 0x42,
  /** of the entry in the tree of its folder: red or black */
  color: 0x43,
  before: 0x44,
  after: 0x48,
  member: 0x4c,
  start: 0x74,
  size: 0x78,
} as const
/** without the zero at its end */
const longestName = 62

export function readEntries(directory: Uint8Array): Entry[] {
  const view = viewOf(directory)
  const decoder = new TextDecoder('utf-16le')
  return Array.from({ length: Math.floor(directory.length / directoryEntryLength) }, (_, index) => {
    const at = index * directoryEntryLength
    const numberAt = (place: number) => view.getUint32(at + place, true)
    const nameLength = view.getUint16(at + entryPlaces.nameLength, true) - 2
    const nameEnd = at + clamp(nameLength, 0, longestName)
    return {
      name: decoder.decode(directory.subarray(at, nameEnd)).toLowerCase(),
      type: view.getUint8(at + entryPlaces.type),
      neighbours: [numberAt(entryPlaces.before), numberAt(entryPlaces.after)],
      member: numberAt(entryPlaces.member),
      start: numberAt(entryPlaces.start),
      size: numberAt(entryPlaces.size),
    }
  })
}

/** Whether it begins with the root, and has all entries that others name. */
export function isWholeDirectory(entries: readonly Entry[]): boolean {
  const isThere = (number: number) =>
    number >= firstMark || (entries[number]?.type ?? noType) !== noType
  return (
    entries[0]?.type === rootType &&
    entries.every(
      ({ type, neighbours, member }) =>
        type === noType || (isThere(member) && neighbours.every(isThere)),
    )
  )
}

/** Whether a sector may be a part of the directory, as no others have such numbers at the places of names and types. */
export function isDirectoryPart(sector: Uint8Array): boolean {
  const view = viewOf(sector)
  let count = 0
  for (let at = 0; at + directoryEntryLength <= sector.length; at += directoryEntryLength) {
    const type = view.getUint8(at + entryPlaces.type)
    const nameLength = view.getUint16(at + entryPlaces.nameLength, true)
    if (type === noType && nameLength === 0) continue
    const isKnown = type === folderType || type === streamType || type === rootType
    if (!isKnown || view.getUint8(at + entryPlaces.color) > 1) return false
    if (nameLength % 2 > 0 || nameLength < 2 || nameLength > longestName + 2) return false
    const hasName =
      view.getUint16(at, true) !== 0 && view.getUint16(at + nameLength - 2, true) === 0
    // Programs on the Mac give the root an empty name.
    if (!hasName && (type !== rootType || nameLength > 2)) return false
    count++
  }
  return count > 0
}

/** Whether a sector has the root, which comes first. */
export function beginsDirectory(sector: Uint8Array): boolean {
  return sector[entryPlaces.type] === rootType && isDirectoryPart(sector)
}

/** The entries of a folder are a tree of neighbours, which hangs below the folder's own entry. Leaves out those in `found`. */
export function listMembers(
  entries: readonly Entry[],
  { member }: Entry,
  found = new Set<Entry>(),
): Entry[] {
  const members: Entry[] = []
  const waiting = [member]
  for (let number = waiting.pop(); number !== undefined; number = waiting.pop()) {
    const entry = entries[number]
    if (!entry || found.has(entry)) continue
    found.add(entry)
    members.push(entry)
    waiting.push(...entry.neighbours)
  }
  return members
}

export function addStreams(
  streams: Map<string, Stream>,
  entries: readonly Entry[],
): Map<string, Stream> {
  for (const entry of entries) if (entry.type === streamType) streams.set(entry.name, entry)
  return streams
}
