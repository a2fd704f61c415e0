import type { ArtRecord } from '../art/records.ts'
import { BinaryView, nothing } from '../container/binary-view.ts'
import type { StreamFolder } from '../container/stream-file.ts'
import { lostType } from './intact-records.ts'
import { deckRecord } from './record-types.ts'
import { SavedParts } from './saved-parts.ts'

/** A presentation as the file has it. */
export class DeckFile {
  readonly document: ArtRecord
  /** the pictures of all drawings */
  readonly pictures: BinaryView
  readonly #parts: SavedParts

  /** Throws for a file without a presentation. */
  constructor(file: StreamFolder) {
    this.#parts = new SavedParts(file)
    const pictures = file.read('Pictures')
    this.pictures = pictures ? new BinaryView(pictures) : nothing
    const document = this.part(this.#parts.document)
    // Slides show what they have themselves without it.
    if (document?.type !== deckRecord.document && document?.type !== lostType) {
      throw new Error('The file holds no presentation.')
    }
    this.document = document
  }

  /** Whether the file has the slides in the order of their list */
  get isSavedOnce(): boolean {
    return this.#parts.isSavedOnce
  }

  /** Whether parts may be missing */
  get isDamaged(): boolean {
    return this.#parts.isDamaged
  }

  /** The numbers of all parts of a type, as they follow each other in the file. Masters for titles count as slides. */
  pagesOf(type: number): readonly number[] {
    return [...this.#parts.places]
      .sort(([, one], [, other]) => one - other)
      .flatMap(([number]) => (this.part(number)?.type === type ? number : []))
  }

  part(number: number): ArtRecord | undefined {
    return this.#parts.part(number)
  }
}
