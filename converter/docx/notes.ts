import { formatListNumber } from '#office/schema/lists/formats/list-formats.ts'
import { scriptNumbers } from '../script-numbers.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { engineFormat } from './numbering/engine-format.ts'
import { propertyValue, wholeNumber } from './property-values.ts'

export const noteKinds = ['footnote', 'endnote'] as const

export type NoteKind = (typeof noteKinds)[number]

export interface Note {
  readonly kind: NoteKind
  readonly id: string
  readonly number: string
}

/** How the notes of a document are counted, by its settings or, which wins, by its main section. */
export interface NoteNumbers {
  readonly settings?: XmlElement
  readonly section?: XmlElement
}

export class Notes {
  readonly #referred = new Map<string, Note>()
  readonly #numbers: NoteNumbers
  readonly #counts: Record<NoteKind, number>

  /** Those of an embedded document are counted on from the ones around it. */
  constructor(numbers: NoteNumbers, outer?: Notes) {
    this.#numbers = numbers
    this.#counts = outer ? outer.#counts : { footnote: 0, endnote: 0 }
  }

  /** The number that is shown for a note; it counts when its first reference is read. */
  refer(kind: NoteKind, id: string): string {
    return this.#find(kind, id, () => {
      const number = this.#counts[kind]++ + (wholeNumber(this.#say(kind, 'w:numStart')) ?? 1)
      const usual = kind === 'endnote' ? 'lowerRoman' : 'decimal'
      const format = this.#say(kind, 'w:numFmt') ?? usual
      const write = scriptNumbers.get(format)
      return write ? write(number) : formatListNumber(engineFormat(format), number)
    }).number
  }

  #say(kind: NoteKind, property: string): string | undefined {
    const { section, settings } = this.#numbers
    const valueIn = (part?: XmlElement) =>
      propertyValue(childElement(part, `w:${kind}Pr`), property)
    return valueIn(section) ?? valueIn(settings)
  }

  /** The text has a sign of its own for the note, which doesn't count then. */
  referBySign(kind: NoteKind, id: string): void {
    this.#find(kind, id, () => '')
  }

  #find(kind: NoteKind, id: string, number: () => string): Note {
    const key = `${kind} ${id}`
    let note = this.#referred.get(key)
    if (!note) {
      note = { kind, id, number: number() }
      this.#referred.set(key, note)
    }
    return note
  }

  of(kind: NoteKind): Note[] {
    return [...this.#referred.values()].filter(note => note.kind === kind)
  }
}
