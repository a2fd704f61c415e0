import type { BuiltPackage } from '../../container/built-package.ts'
import { addNotes } from '../../xlsx/add-notes.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { plainText } from '../plain-text.ts'

/** Letters in all copies of notes, which repeated cells have. */
const mostRepeatedLetters = 10_000_000
/** What a copy counts besides its own letters, so that millions of short notes are too many as well. */
const lettersOfNote = 100

/** The notes at the cells of one sheet. */
export class CellNotes {
  readonly #notes: { readonly ref: string; readonly text: string }[] = []
  /** by the note's element, which all copies of a cell share */
  readonly #texts = new Map<XmlElement, string>()
  #repeatedLetters = 0

  /** `ref` is the cell's label. */
  add(cell: XmlElement, ref: string): void {
    const note = elements(cell).find(({ name }) => name === 'office:annotation')
    if (!note) return
    let text = this.#texts.get(note)
    if (text === undefined) {
      text = plainText(note)
      this.#texts.set(note, text)
    } else {
      if (this.#repeatedLetters > mostRepeatedLetters) return
      this.#repeatedLetters += lettersOfNote + text.length
    }
    this.#notes.push({ ref, text })
  }

  /** `part` is that of the sheet. */
  addTo(file: BuiltPackage, part: string): void {
    addNotes(file, part, this.#notes)
  }
}
