import { viewOf } from '#common/view-of.ts'
import {
  addStreams,
  type Entry,
  folderType,
  listMembers,
  readEntries,
  rootType,
  type Stream,
} from './compound-directory.ts'
import { CompoundSectors, type SectorTable } from './compound-sectors.ts'
import { joinBytes } from './join-bytes.ts'
import type { StreamFile, StreamFolder } from './stream-file.ts'

const signature = [0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1]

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

export function isCompoundFile(bytes: Uint8Array): boolean {
  return bytes.length >= headerLength && signature.every((byte, index) => bytes[index] === byte)
}

/**
 * A file system in a file, in sectors that are chained by a table. Old office files are such files,
 * and encrypted ones of any age.
 */
export class CompoundFile implements StreamFile {
  readonly #header: DataView
  readonly #sectors: CompoundSectors
  readonly #table: SectorTable
  /** By name in small letters, in whichever folder. */
  readonly #streams = new Map<string, Stream>()
  /** Streams that lie in no folder: folders may hold whole files that are embedded in this one. */
  readonly #ownStreams = new Map<string, Stream>()
  readonly #entries: readonly Entry[]
  #miniStream: Uint8Array = new Uint8Array()
  /** how the sectors of small streams are chained; read with the first of these, of which there may be thousands */
  #smallTable: SectorTable | undefined

  constructor(bytes: Uint8Array) {
    if (!isCompoundFile(bytes)) throw new Error('This is no compound file.')
    this.#header = viewOf(bytes)
    const sectorShift = this.#header.getUint16(header.sectorShift, true)
    if (sectorShift !== 9 && sectorShift !== 12) throw new Error('The sector size is unknown.')
    this.#sectors = new CompoundSectors(bytes, 1 << sectorShift)
    this.#table = this.#readTable()
    this.#entries = readEntries(this.#readChain(this.#header.getUint32(header.directory, true)))
    const [root] = this.#entries
    if (!root) return
    addStreams(this.#streams, this.#entries)
    addStreams(this.#ownStreams, listMembers(this.#entries, root))
    if (root.type === rootType) {
      this.#miniStream = this.#readChain(root.start).subarray(0, root.size)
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
    const isSmall = stream.size < this.#header.getUint32(header.leastLarge, true)
    const content = isSmall
      ? this.#readSmall(stream.start)
      : this.#sectors.join(this.#sectors.chainOfStream(this.#table, stream.start, stream.size))
    return content.subarray(0, stream.size)
  }

  #readTable(): SectorTable {
    const first: number[] = []
    for (let at: number = header.firstOfTable; at < headerLength; at += 4) {
      first.push(this.#header.getUint32(at, true))
    }
    const firstList = this.#header.getUint32(header.tableList, true)
    return this.#sectors.numbersOf(this.#sectors.listOfTable(first, firstList))
  }

  #readChain(start: number): Uint8Array {
    return this.#sectors.join(this.#sectors.chain(this.#table, start))
  }

  /** Small streams share one large stream, in smaller sectors with a table of their own. */
  #readSmall(start: number): Uint8Array {
    this.#smallTable ??= this.#sectors.numbersOf(
      this.#sectors.chain(this.#table, this.#header.getUint32(header.smallTable, true)),
    )
    const mostSectors = this.#miniStream.length / smallSectorSize
    return joinBytes(
      this.#sectors
        .chain(this.#smallTable, start, mostSectors)
        .map(sector =>
          this.#miniStream.subarray(sector * smallSectorSize, (sector + 1) * smallSectorSize),
        ),
    )
  }
}
