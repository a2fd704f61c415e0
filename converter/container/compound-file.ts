import { clamp } from 'es-toolkit'
import { viewOf } from '#common/view-of.ts'
import { joinBytes } from './join-bytes.ts'
import type { StreamFile, StreamFolder } from './stream-file.ts'

const signature = [0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1]

/** Sector numbers from here on are marks, such as a chain's end. */
const firstMark = 0xffff_fffa

const headerLength = 512
/** Where the header has what leads to all else. */
const header = {
  sectorShift: 0x1e,
  directory: 0x30,
  /** the size from which on a stream has sectors of its own */
  leastLarge: 0x38,
  smallTable: 0x3c,
  tableList: 0x44,
  firstOfTable: 0x4c,
} as const
/** bytes */
const smallSectorSize = 64
const directoryEntryLength = 128
const folderType = 1
const rootType = 5
const streamType = 2

interface Stream {
  readonly start: number
  readonly size: number
}

export function isCompoundFile(bytes: Uint8Array): boolean {
  return bytes.length >= headerLength && signature.every((byte, index) => bytes[index] === byte)
}

/**
 * A file system in a file, in sectors that are chained by a table. Old office files are such files,
 * and encrypted ones of any age.
 */
export class CompoundFile implements StreamFile {
  readonly #bytes: Uint8Array
  readonly #view: DataView
  readonly #sectorSize: number
  readonly #table: Uint32Array
  /** By name in small letters, in whichever folder. */
  readonly #streams = new Map<string, Stream>()
  /** Streams that lie in no folder: folders may hold whole files that are embedded in this one. */
  readonly #ownStreams = new Map<string, Stream>()
  readonly #entries: readonly Entry[]
  #miniStream: Uint8Array = new Uint8Array()
  /** how the sectors of small streams are chained; read with the first of these, of which there may be thousands */
  #smallTable: Uint32Array | undefined

  constructor(bytes: Uint8Array) {
    if (!isCompoundFile(bytes)) throw new Error('This is no compound file.')
    this.#bytes = bytes
    this.#view = viewOf(bytes)
    const sectorShift = this.#view.getUint16(header.sectorShift, true)
    if (sectorShift !== 9 && sectorShift !== 12) throw new Error('The sector size is unknown.')
    this.#sectorSize = 1 << sectorShift
    this.#table = this.#numbersOf(this.#tableSectors())
    const directory = this.#chain(this.#table, this.#view.getUint32(header.directory, true))
    this.#entries = readEntries(this.#join(directory))
    const [root] = this.#entries
    if (!root) return
    addStreams(this.#streams, this.#entries)
    addStreams(this.#ownStreams, listMembers(this.#entries, root))
    if (root.type === rootType) {
      this.#miniStream = this.#join(this.#chain(this.#table, root.start)).subarray(0, root.size)
    }
  }

  hasOwn(name: string): boolean {
    return this.#ownStreams.has(name.toLowerCase())
  }

  /** Prefers a stream that lies in no folder. */
  read(name: string): Uint8Array | undefined {
    const key = name.toLowerCase()
    return this.#readStream(this.#ownStreams.get(key) ?? this.#streams.get(key))
  }

  folder(name: string): StreamFolder | undefined {
    const [root] = this.#entries
    return root && this.#folderIn(listMembers(this.#entries, root), name)
  }

  #folderIn(members: readonly Entry[], name: string): StreamFolder | undefined {
    const key = name.toLowerCase()
    const folder = members.find(entry => entry.type === folderType && entry.name === key)
    if (!folder) return undefined
    const own = listMembers(this.#entries, folder)
    const streams = addStreams(new Map(), own)
    return {
      read: stream => this.#readStream(streams.get(stream.toLowerCase())),
      folder: inner => this.#folderIn(own, inner),
    }
  }

  #readStream(stream: Stream | undefined): Uint8Array | undefined {
    if (!stream) return undefined
    const isSmall = stream.size < this.#view.getUint32(header.leastLarge, true)
    const content = isSmall
      ? this.#readSmall(stream.start)
      : this.#join(this.#chain(this.#table, stream.start))
    return content.subarray(0, stream.size)
  }

  /** The first sectors of the table are named in the header, more of them in a chain of lists. */
  #tableSectors(): number[] {
    const sectors: number[] = []
    for (let at: number = header.firstOfTable; at < headerLength; at += 4) {
      sectors.push(this.#view.getUint32(at, true))
    }
    const listLength = this.#sectorSize / 4 - 1
    const maximalCount = sectors.length + this.#bytes.length / this.#sectorSize
    let list = this.#view.getUint32(header.tableList, true)
    while (list < firstMark && sectors.length <= maximalCount) {
      const numbers = this.#numbersOf([list])
      sectors.push(...numbers.subarray(0, listLength))
      list = numbers[listLength]!
    }
    return sectors.filter(sector => sector < firstMark)
  }

  /** Small streams share one large stream, in smaller sectors with a table of their own. */
  #readSmall(start: number): Uint8Array {
    this.#smallTable ??= this.#numbersOf(
      this.#chain(this.#table, this.#view.getUint32(header.smallTable, true)),
    )
    const mostSectors = this.#miniStream.length / smallSectorSize
    return joinBytes(
      this.#chain(this.#smallTable, start, mostSectors).map(sector =>
        this.#miniStream.subarray(sector * smallSectorSize, (sector + 1) * smallSectorSize),
      ),
    )
  }

  /** Of a damaged chain, what can be followed. One without an end would hold more sectors than there are. */
  #chain(
    table: Uint32Array,
    start: number,
    mostSectors = this.#bytes.length / this.#sectorSize,
  ): number[] {
    const sectors: number[] = []
    for (let sector = start; sector < firstMark; sector = table[sector] ?? firstMark) {
      if (sectors.length > mostSectors) break
      sectors.push(sector)
    }
    return sectors
  }

  /** The header takes the room of one sector, before that with number 0. */
  #startOf(sector: number): number {
    return (sector + 1) * this.#sectorSize
  }

  /** The numbers that stand in these sectors. Those that are cut off lead nowhere. */
  #numbersOf(sectors: readonly number[]): Uint32Array {
    const count = this.#sectorSize / 4
    const numbers = new Uint32Array(sectors.length * count).fill(firstMark)
    for (const [index, sector] of sectors.entries()) {
      const start = this.#startOf(sector)
      const end = Math.min(start + this.#sectorSize, this.#bytes.length - 3)
      for (let at = start, number = index * count; at < end; at += 4) {
        numbers[number++] = this.#view.getUint32(at, true)
      }
    }
    return numbers
  }

  /** Most streams lie in one piece, which is no copy then: nobody may write into it. */
  #join(sectors: readonly number[]): Uint8Array {
    const size = this.#sectorSize
    const [first = 0] = sectors
    if (sectors.every((sector, at) => sector === first + at)) {
      const start = this.#startOf(first)
      return this.#bytes.subarray(start, start + sectors.length * size)
    }
    const joined = new Uint8Array(sectors.length * size)
    // What is cut off leaves a gap, so that all behind it keeps its place.
    let end = 0
    for (const [index, sector] of sectors.entries()) {
      const part = this.#bytes.subarray(this.#startOf(sector), this.#startOf(sector + 1))
      joined.set(part, index * size)
      if (part.length > 0) end = index * size + part.length
    }
    return joined.subarray(0, end)
  }
}

interface Entry extends Stream {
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
  before: 0x44,
  after: 0x48,
  member: 0x4c,
  start: 0x74,
  size: 0x78,
} as const
/** without the zero at its end */
const longestName = 62

function readEntries(directory: Uint8Array): Entry[] {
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

/** The entries of a folder are a tree of neighbours, which hangs below the folder's own entry. */
function listMembers(entries: readonly Entry[], { member }: Entry): Entry[] {
  const found = new Set<Entry>()
  const waiting = [member]
  for (let number = waiting.pop(); number !== undefined; number = waiting.pop()) {
    const entry = entries[number]
    if (!entry || found.has(entry)) continue
    found.add(entry)
    waiting.push(...entry.neighbours)
  }
  return [...found]
}

function addStreams(streams: Map<string, Stream>, entries: readonly Entry[]): Map<string, Stream> {
  for (const entry of entries) if (entry.type === streamType) streams.set(entry.name, entry)
  return streams
}
