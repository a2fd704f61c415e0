import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { BuiltPackage } from '../container/built-package.ts'
import { addNotes } from '../xlsx/add-notes.ts'
import type { RecordReader } from './record-reader.ts'

interface Note {
  readonly ref: string
  /** of the object that holds the text */
  readonly id: number
}

/** The notes of a sheet's cells. Their texts are stored apart, in objects that are drawn over the sheet. */
export class SheetNotes {
  readonly #notes: Note[] = []
  /** by the objects that hold them */
  readonly #texts = new Map<number, string>()

  read(record: RecordReader): void {
    const place = { row: record.u16(), col: record.u16() }
    // whether the note is always shown
    record.skip(2)
    this.#notes.push({ ref: coordToLabel(place), id: record.u16() })
  }

  addText(object: number, text: string): void {
    this.#texts.set(object, text)
  }

  addTo(file: BuiltPackage, part: string): void {
    const notes = this.#notes.flatMap(({ ref, id }) => {
      const text = this.#texts.get(id)
      return text === undefined ? [] : { ref, text }
    })
    addNotes(file, part, notes)
  }
}
