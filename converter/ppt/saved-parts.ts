import { type ArtRecord, readRecord, readRecords, recordSize } from '../art/records.ts'
import { BinaryView, nothing } from '../container/binary-view.ts'
import type { StreamFile, StreamFolder } from '../container/stream-file.ts'
import { isRecordAt } from './intact-records.ts'
import {
  documentNumber,
  isPage,
  listParts,
  placeParts,
  type Save,
  splitSaves,
} from './lost-parts.ts'
import { deckRecord } from './record-types.ts'

export const deckStream = 'PowerPoint Document'

/** A file saved for programs of 1995, too, has what later ones read in a folder. */
export function deckFolder(file: StreamFile): StreamFolder {
  return file.folder('PP97_DUALSTORAGE') ?? file
}

/** in the stream that says who saved the file, where the newest edit is */
const newestEditOffset = 16
/** in an edit */
const formerEditOffset = 8
const placesOffset = 12
const documentOffset = 16
const encryptionOffset = 28

/**
 * Where the parts of a presentation are, by their numbers. Saving adds changed parts to the end of the file,
 * with a table of where they are now: the newest table that has a part tells its place.
 */
export class SavedParts {
  readonly stream: BinaryView
  /** the offset of each part in `stream`, by its number */
  readonly places = new Map<number, number>()
  /** the number of the part that has the whole document */
  readonly document: number = documentNumber
  /** the number of the part that says how the others are encrypted */
  readonly encryption?: number
  readonly isSavedOnce: boolean
  /** the parts of a damaged file, by their offsets */
  readonly #found?: ReadonlyMap<number, ArtRecord>

  /** Throws for a file without a presentation. */
  constructor(file: StreamFolder) {
    const view = (name: string) => {
      const bytes = file.read(name)
      return bytes ? new BinaryView(bytes) : nothing
    }
    this.stream = view(deckStream)
    const currentUser = view('Current User')
    const isKnown = currentUser.length >= newestEditOffset + 4
    const named = isKnown ? readRecord(this.stream, currentUser.u32(newestEditOffset)) : undefined
    // Some programs leave out who saved the file, and where.
    const records = isEdit(named) ? [named] : readRecords(this.stream)
    const edit = records.findLast(isEdit)
    this.isSavedOnce = !edit || edit.content.u32(formerEditOffset) === 0
    if (edit) {
      this.document = edit.content.u32(documentOffset)
      if (edit.content.length >= encryptionOffset + 4) {
        this.encryption = edit.content.u32(encryptionOffset) || undefined
      }
      const isRead = this.#readEdits(edit)
      if (this.encryption !== undefined) return
      if (isRead && edit === records.at(-1) && this.#isWhole()) return
    }
    const parts = listParts(this.stream)
    this.#found = new Map(parts.map(({ at, record }) => [at, record]))
    const saves = splitSaves(parts)
    this.isSavedOnce &&= saves.length === 1
    const isRead = this.#readSaves(saves)
    if (this.isSavedOnce && !(isRead && this.#hasDocument())) {
      const placed = placeParts(parts)
      if (placed.length > 0) this.document = documentNumber
      for (const [number, at] of placed) this.places.set(number, at)
    }
    if (this.places.size === 0) throw new Error('The file was never saved as a presentation.')
  }

  part(number: number): ArtRecord | undefined {
    const at = this.places.get(number)
    return at === undefined ? undefined : (this.#found?.get(at) ?? readRecord(this.stream, at))
  }

  #hasDocument(): boolean {
    return this.part(this.document)?.type === deckRecord.document
  }

  /** Whether there is a record at each place, of the length that it says. */
  #isWhole(): boolean {
    const places = new Set(this.places.values())
    return (
      this.#hasDocument() &&
      places.size === this.places.size &&
      [...places].every(at => isRecordAt(this.stream, at))
    )
  }

  /** From the newest to the oldest, as the first place that is found for a part stays. False where one is damaged. */
  #readEdits(last: ArtRecord): boolean {
    // Edits and their tables share no bytes. Those of a damaged file may be named over and over.
    let left = this.stream.length
    for (let edit: ArtRecord | undefined = last; isEdit(edit); ) {
      const table = readRecord(this.stream, edit.content.u32(placesOffset))
      left -= recordSize(edit) + (table ? recordSize(table) : 0)
      if (left < 0 || table?.type !== deckRecord.places) return false
      this.#addPlaces(table)
      const before = edit.content.u32(formerEditOffset)
      if (before === 0) return true
      edit = readRecord(this.stream, before)
    }
    return false
  }

  /** The same without the edits, in a damaged file. */
  #readSaves(saves: readonly Save[]): boolean {
    this.places.clear()
    return saves.toReversed().every(({ parts, table }) => {
      if (!table) return false
      this.#addPlaces(table)
      const named = new Set(Array.from(readPlaces(table), ([, at]) => at))
      // Slides that the table lacks may be newer than those that older tables name.
      return parts.every(part => named.has(part.at) || !isPage(part))
    })
  }

  #addPlaces(table: ArtRecord): void {
    for (const [number, at] of readPlaces(table)) {
      if (!this.places.has(number)) this.places.set(number, at)
    }
  }
}

/** Parts with numbers in a row share an entry: the first number in 20 bits and their count in 12, then their places. */
function* readPlaces({ content }: ArtRecord): Generator<readonly [number: number, at: number]> {
  for (let entry = 0; entry + 4 <= content.length; ) {
    const head = content.u32(entry)
    const [first, count] = [head & 0xf_ffff, head >>> 20]
    for (let index = 0; index < count && entry + 8 + index * 4 <= content.length; index++) {
      yield [first + index, content.u32(entry + 4 + index * 4)]
    }
    entry += 4 + count * 4
  }
}

/** One that is cut off can't say where anything is. */
function isEdit(record: ArtRecord | undefined): record is ArtRecord {
  return record?.type === deckRecord.lastEdit && record.content.length >= documentOffset + 4
}
