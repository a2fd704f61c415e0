import { partition, range } from 'es-toolkit'
import { viewOf } from '#common/view-of.ts'
import { isPlainText } from '../text/is-plain-text.ts'
import {
  findBookStart,
  findWordStart,
  hasBlankStart,
  hasWorkbookParts,
} from './compound-blank-start.ts'
import {
  addStreams,
  beginsDirectory,
  type Entry,
  folderType,
  isDirectoryPart,
  isWholeDirectory,
  listMembers,
  readEntries,
  rootType,
  type Stream,
} from './compound-directory.ts'
import {
  beginsDeck,
  hasMainStream,
  isPictures,
  mainStreamOf,
  nameStreams,
} from './compound-lost-streams.ts'
import {
  CompoundSectors,
  findLostLinks,
  firstMark,
  followChain,
  freeMark,
  listChains,
  mendLinks,
  type SectorTable,
} from './compound-sectors.ts'
import { joinBytes } from './join-bytes.ts'
import type { StreamFile, StreamFolder } from './stream-file.ts'
import { signatures as archiveSignatures } from './zip-entry.ts'

const signature = [0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1]

const headerLength = 512
/** Where the header has what leads to all else. */
const header = {
  sectorShift: 0x1e,
  /** in sectors */
  tableLength: 0x2c,
  directory: 0x30,
  leastLarge: 0x38,
  smallTable: 0x3c,
  /** in sectors */
  smallTableLength: 0x40,
  tableList: 0x44,
  firstOfTable: 0x4c,
} as const
/** bytes */
const smallSectorSize = 64
/** What these numbers of the header are in all files but a few, by which a damaged one is read */
const usualShift = 9
const usualLeastLarge = 4096

const hasSignature = (bytes: Uint8Array) => signature.every((byte, index) => bytes[index] === byte)

/** Where the first bytes are damaged, the beginning of the directory tells it. No text or archive is looked through for that. */
export function isCompoundFile(bytes: Uint8Array): boolean {
  if (bytes.length < headerLength) return false
  if (hasSignature(bytes)) return true
  if (viewOf(bytes).getUint32(0, true) === archiveSignatures.local || isPlainText(bytes))
    return false
  const size = 1 << usualShift
  for (let at = headerLength; at < bytes.length; at += size) {
    if (beginsDirectory(bytes.subarray(at, at + size))) return true
  }
  if (!hasBlankStart(bytes)) return false
  return hasWorkbookParts(bytes) || findWordStart(bytes.subarray(size)) !== undefined
}

/**
 * A file system in a file, in sectors that are chained by a table. Old office files are such files,
 * and encrypted ones of any age.
 */
export class CompoundFile implements StreamFile {
  readonly #header: DataView
  /** Whether its header is lost, and mostly what stands behind that. */
  readonly #isBlank: boolean
  /** the size from which on a stream has sectors of its own */
  readonly #leastLarge: number
  /** the first sector of the table that chains small ones */
  readonly #smallTableStart: number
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
    this.#isBlank = hasBlankStart(bytes)
    const sectorShift = this.#header.getUint16(header.sectorShift, true)
    this.#sectors = new CompoundSectors(bytes, 1 << (sectorShift === 12 ? sectorShift : usualShift))
    const isOverwritten = sectorShift !== 12 && sectorShift !== usualShift
    const numberAt = (at: number) => (isOverwritten ? firstMark : this.#header.getUint32(at, true))
    this.#leastLarge = Math.min(numberAt(header.leastLarge), usualLeastLarge)
    this.#smallTableStart = numberAt(header.smallTable)
    this.#table = this.#readTable()
    this.#entries = this.#readDirectory()
    this.#table = this.#mendTable()
    addStreams(this.#streams, this.#entries)
    const [root] = this.#entries
    // Where the root is lost, the folder of an embedded file may come first.
    if (root && root.type !== folderType) {
      addStreams(this.#ownStreams, listMembers(this.#entries, root))
    }
    if (root?.type === rootType) this.#miniStream = this.#readLarge(root)
    const isWhole = isWholeDirectory(this.#entries)
    if (isWhole && (this.hasOwn('EncryptedPackage') || hasMainStream(this.#readStart))) return
    this.#findLostStreams()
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
    return this.#isSmall(stream) ? this.#readSmall(stream) : this.#readLarge(stream)
  }

  #isSmall({ size }: Stream): boolean {
    const isLost = this.#leastLarge === 0 && this.#miniStream.length > 0
    return size < (isLost ? usualLeastLarge : this.#leastLarge)
  }

  #readLarge({ start, size }: Stream): Uint8Array {
    const count = Math.ceil(size / this.#sectors.size)
    return this.#sectors.join(this.#follow(start, count)).subarray(0, size)
  }

  /** Small streams share one large stream, in smaller sectors with a table of their own. */
  #readSmall({ start, size }: Stream): Uint8Array {
    const count = Math.min(Math.ceil(size / smallSectorSize), this.#smallCount)
    const sectors = followChain(this.#readSmallTable(), start, count)
    return this.#joinSmall(sectors).subarray(0, size)
  }

  #joinSmall(sectors: readonly number[]): Uint8Array {
    const sectorAt = (sector: number) =>
      this.#miniStream.subarray(sector * smallSectorSize, (sector + 1) * smallSectorSize)
    return joinBytes(sectors.map(sectorAt))
  }

  get #smallCount(): number {
    return Math.ceil(this.#miniStream.length / smallSectorSize)
  }

  #readSmallTable(): SectorTable {
    if (this.#smallTable) return this.#smallTable
    const length = Math.ceil((this.#smallCount * 4) / this.#sectors.size)
    const known = this.#sectors.numbersOf(this.#follow(this.#smallTableStart, length))
    const table = new Uint32Array(Math.max(known.length, this.#smallCount)).fill(firstMark)
    table.set(known)
    const starts = this.#entries
      .filter(entry => entry.type !== rootType && entry.size > 0 && this.#isSmall(entry))
      .map(({ start }) => start)
    const lost = findLostLinks(table, starts)
    this.#smallTable = lost ? mendLinks(table, lost, this.#smallCount, starts) : table
    return this.#smallTable
  }

  #readTable(): SectorTable {
    const first: number[] = []
    for (let at: number = header.firstOfTable; at < headerLength; at += 4) {
      first.push(this.#header.getUint32(at, true))
    }
    return this.#sectors.readTable(first, this.#header.getUint32(header.tableList, true))
  }

  #mendTable(): SectorTable {
    const { count } = this.#sectors
    const smallTable = this.#smallTableStart
    const starts = this.#entries
      .filter(({ type, size }) => type === rootType || size >= usualLeastLarge)
      .map(({ start }) => start)
    const lost = findLostLinks(this.#table, [...starts, smallTable], this.#countWhole())
    if (!lost) return this.#table
    const length = Math.min(this.#header.getUint32(header.smallTableLength, true), count)
    return mendLinks(this.#table, lost, count, [
      ...starts,
      ...this.#sectors.findAll(isDirectoryPart),
      ...Array.from({ length }, (_, index) => smallTable + index),
    ])
  }

  #follow(start: number, count = this.#sectors.count): number[] {
    return followChain(this.#table, start, Math.min(count, this.#sectors.count))
  }

  #readDirectory(): readonly Entry[] {
    const start = this.#header.getUint32(header.directory, true)
    const entries = readEntries(this.#sectors.join(this.#follow(start)))
    if (isWholeDirectory(entries)) return entries
    const lost = findLostLinks(this.#table, [start])
    // Sectors that are free may have an older one.
    const parts = this.#sectors
      .findAll(isDirectoryPart)
      .filter(part => this.#table[part] !== freeMark || lost?.[part])
    const isRoot = (part: number) => beginsDirectory(this.#sectors.join([part]))
    const root = isRoot(start) ? start : (parts.find(isRoot) ?? start)
    const chain = lost ? [root] : this.#follow(root)
    const known = new Set(chain)
    const [before, behind] = partition(
      parts.filter(part => !known.has(part)),
      part => part < root,
    )
    return readEntries(this.#sectors.join([...chain, ...behind, ...before]))
  }

  /** Of a stream that lies in no folder, the first sector at least. */
  readonly #readStart = (name: string): Uint8Array | undefined => {
    const stream = this.#ownStreams.get(name)
    if (!stream) return undefined
    return this.#isSmall(stream) ? this.#readSmall(stream) : this.#sectors.join([stream.start])
  }

  /** Streams whose entries are damaged still have their chains of sectors, and what they begin with. */
  #findLostStreams(): void {
    const inFolders = new Set<Entry>()
    for (const entry of this.#entries) {
      if (entry.type === folderType) listMembers(this.#entries, entry, inFolders)
    }
    const [root] = this.#entries
    const hasRoot = root?.type === rootType
    const isCutOff =
      !hasRoot && this.#header.getUint32(header.directory, true) >= this.#sectors.count
    const chains = listChains(this.#table, this.#sectors.count)
    const [first = []] = chains
    if (!hasRoot && this.#isBlank) {
      const word = findWordStart(this.#sectors.join(range(this.#sectors.count)))
      if (word !== undefined) {
        const start = word / this.#sectors.size
        const size = this.#follow(start).length * this.#sectors.size
        this.#ownStreams.set('worddocument', { start, size: Math.max(size, usualLeastLarge) })
        return
      }
      this.#findBook(first)
      return
    }
    // The table is mostly cut off, too: then the text of a presentation follows its pictures in one chain.
    const isDeck = isCutOff && isPictures(this.#sectors.join(first.slice(0, 1)))
    const deck = isDeck ? first.findIndex(sector => beginsDeck(this.#sectors.join([sector]))) : 0
    if (deck > 0) chains.splice(0, 1, first.slice(0, deck), first.slice(deck))
    const miniStart = hasRoot ? root.size > 0 && root.start : this.#findMiniStream(chains)
    const sizeOf = (sectors: readonly number[]) => {
      const size = sectors.length * this.#sectors.size
      // Of a large stream, less may be left.
      const isEnd = isCutOff && sectors.at(-1) === this.#sectors.count - 1
      return isEnd ? Math.max(size, usualLeastLarge) : size
    }
    const large = chains
      .filter(([start]) => start !== miniStart)
      .map(sectors => ({
        start: sectors[0]!,
        size: sizeOf(sectors),
        content: this.#sectors.join(sectors),
      }))
    const small = listChains(this.#readSmallTable(), this.#smallCount).map(sectors => ({
      start: sectors[0]!,
      size: Math.min(sectors.length * smallSectorSize, usualLeastLarge - 1),
      content: this.#joinSmall(sectors),
    }))
    // Sectors of both sizes count from 0.
    const placeOf = (stream: Stream) => (this.#isSmall(stream) ? -1 - stream.start : stream.start)
    const ofFolders = new Set(
      Array.from(inFolders)
        .filter(({ size }) => size > 0)
        .map(placeOf),
    )
    const nameless = [...large.filter(stream => !this.#isSmall(stream)), ...small].filter(
      stream => !ofFolders.has(placeOf(stream)),
    )
    // Where other streams are cut off, too, any text but the first one may be that of an embedded file.
    const texts =
      isCutOff && !this.#haveAllBegun()
        ? nameless.filter(({ content }) => !isPictures(content)).slice(0, 1)
        : nameless
    const read = (name: string) => this.#readStream(this.#ownStreams.get(name))
    for (const [name, stream] of nameStreams(nameless, texts, read)) {
      this.#ownStreams.set(name, stream)
    }
    if (hasRoot || isCutOff || hasMainStream(this.#readStart)) return
    // A text that begins the chain was left out above, as it may be that of an embedded file.
    if (!mainStreamOf(this.#sectors.join(first.slice(0, 1)))) this.#findBook(first)
  }

  /** Streams run together in the `first` chain where the beginning of the table is lost. */
  #findBook(first: readonly number[]): void {
    const start = findBookStart(this.#sectors.join(first), this.#sectors.size)
    if (start === undefined) return
    const sectors = first.slice(start / this.#sectors.size)
    const size = Math.max(sectors.length * this.#sectors.size, usualLeastLarge)
    this.#ownStreams.set('workbook', { start: sectors[0]!, size })
  }

  /** How many sectors there were, at most, in a file that is cut off */
  #countWhole(): number | undefined {
    if (this.#header.getUint32(header.directory, true) < this.#sectors.count) return undefined
    return (this.#header.getUint32(header.tableLength, true) * this.#sectors.size) / 4
  }

  /** Whether the table tells that nothing but the directory begins behind the end of a file that is cut off. */
  #haveAllBegun(): boolean {
    if (this.#table.length < this.#countWhole()! || this.#table.includes(firstMark)) return false
    const directory = this.#header.getUint32(header.directory, true)
    return listChains(this.#table, this.#table.length).every(
      ([start]) => start! < this.#sectors.count || start === directory,
    )
  }

  /** Its length is known from its table. Returns its first sector. */
  #findMiniStream(chains: readonly (readonly number[])[]): number | undefined {
    const table = this.#sectors.numbersOf(this.#follow(this.#smallTableStart))
    const size = (table.findLastIndex(next => next !== freeMark) + 1) * smallSectorSize
    const length = Math.ceil(size / this.#sectors.size)
    const named = new Set(
      this.#entries.filter(entry => !this.#isSmall(entry)).map(({ start }) => start),
    )
    const chain = chains.findLast(one => one.length === length && !named.has(one[0]!))
    if (chain) this.#miniStream = this.#sectors.join(chain).subarray(0, size)
    this.#smallTable = undefined
    return chain?.[0]
  }
}
