import { type ArtRecord, readRecord, readRecords, recordSize } from '../art/records.ts'
import { BinaryView, nothing } from '../container/binary-view.ts'
import type { StreamFile, StreamFolder } from '../container/stream-file.ts'
import { isRecordAt } from './intact-records.ts'
import { documentNumber, listParts, placeParts } from './lost-parts.ts'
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
    const edit = isEdit(named) ? named : readRecords(this.stream).findLast(isEdit)
    if (edit) {
      this.document = edit.content.u32(documentOffset)
      if (edit.content.length >= encryptionOffset + 4) {
        this.encryption = edit.content.u32(encryptionOffset) || undefined
      }
      this.#readEdits(edit)
      this.isSavedOnce = edit.content.u32(formerEditOffset) === 0
      if (this.encryption !== undefined || this.#isWhole()) return
    }
    const parts = listParts(this.stream)
    this.#found = new Map(parts.map(({ at, record }) => [at, record]))
    this.isSavedOnce = parts.filter(({ record }) => record.type === deckRecord.lastEdit).length < 2
    const places = this.isSavedOnce ? placeParts(parts) : undefined
    if (places) {
      this.document = documentNumber
      for (const [number, at] of places) this.places.set(number, at)
    } else if (!edit) throw new Error('The file was never saved as a presentation.')
  }

  part(number: number): ArtRecord | undefined {
    const at = this.places.get(number)
    return at === undefined ? undefined : (this.#found?.get(at) ?? readRecord(this.stream, at))
  }

  /** Whether there is a record at each place, of the length that it says. */
  #isWhole(): boolean {
    return (
      this.part(this.document)?.type === deckRecord.document &&
      [...this.places.values()].every(at => isRecordAt(this.stream, at))
    )
  }

  /** From the newest to the oldest, as the first place that is found for a part stays. */
  #readEdits(last: ArtRecord): void {
    // Edits and their tables share no bytes. Those of a damaged file may be named over and over.
    let left = this.stream.length
    for (let edit: ArtRecord | undefined = last; isEdit(edit); ) {
      const table = readRecord(this.stream, edit.content.u32(placesOffset))
      left -= recordSize(edit) + (table ? recordSize(table) : 0)
      if (left < 0) return
      if (table?.type === deckRecord.places) this.#readPlaces(table.content)
      const before = edit.content.u32(formerEditOffset)
      if (before === 0) return
      edit = readRecord(this.stream, before)
    }
  }

  /** Parts with numbers in a row share an entry: the first number in 20 bits and their count in 12, then their places. */
  #readPlaces(content: BinaryView): void {
    for (let entry = 0; entry + 4 <= content.length; ) {
      const head = content.u32(entry)
      const [first, count] = [head & 0xf_ffff, head >>> 20]
      for (let index = 0; index < count && entry + 8 + index * 4 <= content.length; index++) {
        const number = first + index
        if (!this.places.has(number)) this.places.set(number, content.u32(entry + 4 + index * 4))
      }
      entry += 4 + count * 4
    }
  }
}

/** One that is cut off can't say where anything is. */
function isEdit(record: ArtRecord | undefined): record is ArtRecord {
  return record?.type === deckRecord.lastEdit && record.content.length >= documentOffset + 4
}
