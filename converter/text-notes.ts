import type { BuiltDocument } from './container/built-document.ts'
import { makeElement } from './xml/make-element.ts'
import type { XmlElement } from './xml/xml-element.ts'

const kinds = ['footnote', 'endnote'] as const

/** The notes of a text that is written anew. Each kind has its own numbers, and a part for itself. */
export class TextNotes {
  readonly #notes = { footnote: [] as XmlElement[], endnote: [] as XmlElement[] }

  /** Gives the note's number. */
  add(kind: (typeof kinds)[number], blocks: readonly XmlElement[]): number {
    const notes = this.#notes[kind]
    notes.push(makeElement(`w:${kind}`, { 'w:id': notes.length + 1 }, blocks))
    return notes.length
  }

  addTo(file: BuiltDocument): void {
    for (const kind of kinds) {
      const notes = this.#notes[kind]
      if (notes.length > 0) file.addBeside(`${kind}s`, makeElement(`w:${kind}s`, {}, notes))
    }
  }
}
