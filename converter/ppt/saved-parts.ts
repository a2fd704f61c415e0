import { type ArtRecord, readRecord, readRecords, recordSize } from '../art/records.ts'
import { BinaryView, nothing } from '../container/binary-view.ts'
import type { StreamFile, StreamFolder } from '../container/stream-file.ts'
import { isRecordAt } from './intact-records.ts'
import { listParts, splitSaves } from './lost-parts.ts'
import { documentNumber, LostPlaces } from './lost-places.ts'
import { readPlaces } from './places-table.ts'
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
  readonly places: Map<number, number> = new Map<number, number>()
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
    const newestEdit =
      currentUser.length >= newestEditOffset + 4
        ? currentUser.u32(newestEditOffset)
        : Number.POSITIVE_INFINITY
    const named = readRecord(this.stream, newestEdit)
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
      // Each save has the document.
      const isNewest = (this.places.get(this.document) ?? 0) >= edit.content.u32(formerEditOffset)
      const behind = records[records.indexOf(edit) + 1]
      // Without its directory, a file that is cut off has other streams there.
      const isLast = !behind || (currentUser.length === 0 && behind.type !== deckRecord.document)
      if (isRead && isNewest && isLast && this.#isWhole()) return
    }
    const parts = listParts(this.stream)
    this.#found = new Map(parts.map(({ at, record }) => [at, record]))
    const saves = splitSaves(parts)
    this.isSavedOnce &&= saves.length === 1
    const found = new LostPlaces()
    for (const save of saves) found.add(save)
    this.places = found.places
    if (!this.#hasDocument()) this.document = documentNumber
    if (this.places.size === 0) throw new Error('The file was never saved as a presentation.')
    // A later save would have the whole document again.
    const end = this.stream.length + (this.part(this.document)?.content.length ?? 0)
    if (saves.length > 1 && saves.at(-1)?.isCutOff && newestEdit > end) {
      throw new Error('The newest state of the presentation is cut off.')
    }
  }

  get isDamaged(): boolean {
    return this.#found !== undefined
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
      !this.places.has(0) &&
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

  #addPlaces(table: ArtRecord): void {
    for (const [number, at] of readPlaces(table)) {
      if (!this.places.has(number)) this.places.set(number, at)
    }
  }
}

/** One that is cut off can't say where anything is. */
function isEdit(record: ArtRecord | undefined): record is ArtRecord {
  return record?.type === deckRecord.lastEdit && record.content.length >= documentOffset + 4
}
