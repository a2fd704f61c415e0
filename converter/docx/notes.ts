import { clamp } from 'es-toolkit'
import { formatListNumber } from '#office/schema/lists/formats/list-formats.ts'
import type { MarkJson } from '../document-json.ts'
import { scriptNumbers } from '../script-numbers.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { pageNumberLook } from './fields/page-number-look.ts'
import { engineFormat } from './numbering/engine-format.ts'
import { propertyValue, wholeNumber } from './property-values.ts'

export const noteKinds = ['footnote', 'endnote'] as const

export type NoteKind = (typeof noteKinds)[number]

export interface Note {
  readonly kind: NoteKind
  readonly id: string
  /**
   * Empty where the text has a sign of its own for the note. Where there is a `mark`, it is that of a page's first note, in
   * whose place the engine writes the right one.
   */
  readonly number: string
  /** The mark by which the engine writes the number, where numbers begin anew on each page */
  readonly mark?: MarkJson
}

/** The highest number that office programs let notes begin with */
const highestStart = 16_383

/** Some formats write high numbers by repeating a letter or sign. What is longer than this is written in digits. */
const mostSigns = 30

/** Nobody writes more notes on one page. */
const mostOnPage = 100

/** How a section numbers one kind of notes */
interface Numbering {
  readonly write: (number: number) => string
  readonly start: number
  readonly beginsAnew: boolean
  /** For numbers that begin anew on each page. The engine finds these, and writes them as the mark `page_field` says. */
  readonly look: { readonly format: string; readonly signs?: string } | undefined
}

/** Numbers the notes of a document in the order in which its text refers to them. */
export class Notes {
  readonly #settings: XmlElement | undefined
  readonly #referred = new Map<string, Note>()
  readonly #counts: Record<NoteKind, number>
  readonly #numberings: Record<NoteKind, Numbering>

  /** The notes of an embedded document are counted on from the ones around it. */
  constructor(settings?: XmlElement, outer?: Notes) {
    this.#settings = settings
    this.#numberings = {
      footnote: this.#readNumbering('footnote', undefined),
      endnote: this.#readNumbering('endnote', undefined),
    }
    this.#counts = outer ? outer.#counts : { footnote: 0, endnote: 0 }
  }

  /** To be called before the references in a section are read. */
  beginSection(section: XmlElement | undefined): void {
    for (const kind of noteKinds) {
      const numbering = this.#readNumbering(kind, section)
      this.#numberings[kind] = numbering
      if (numbering.beginsAnew || this.#counts[kind] === 0) {
        this.#counts[kind] = numbering.start - 1
      }
    }
  }

  #readNumbering(kind: NoteKind, section: XmlElement | undefined): Numbering {
    const [own, usual] = [section, this.#settings].map(part => childElement(part, `w:${kind}Pr`))
    const find = (name: string) => propertyValue(own, name) ?? propertyValue(usual, name)
    const format = find('w:numFmt') ?? (kind === 'endnote' ? 'lowerRoman' : 'decimal')
    const restart = find('w:numRestart')
    const isOfPages = kind === 'footnote' && restart === 'eachPage'
    return {
      look: isOfPages ? pageNumberLook(format, mostOnPage) : undefined,
      write: number => writeNumber(format, number),
      start: clamp(wholeNumber(find('w:numStart')) ?? 1, 1, highestStart),
      beginsAnew: restart === 'eachSect',
    }
  }

  /** The number that is shown for a note; it counts when its first reference is read. */
  refer(kind: NoteKind, id: string): Note {
    return this.#findOrAdd(kind, id, () => {
      const { write, look } = this.#numberings[kind]
      if (!look) return { number: write(++this.#counts[kind]) }
      return {
        number: write(1),
        mark: { _: 'page_field', value: 'footnote', target: id, ...look },
      }
    })
  }

  /** The text has a sign of its own for the note, which doesn't count then. */
  referBySign(kind: NoteKind, id: string): void {
    this.#findOrAdd(kind, id, () => ({ number: '' }))
  }

  #findOrAdd(kind: NoteKind, id: string, number: () => Pick<Note, 'number' | 'mark'>): Note {
    const key = `${kind} ${id}`
    let note = this.#referred.get(key)
    if (!note) {
      note = { kind, id, ...number() }
      this.#referred.set(key, note)
    }
    return note
  }

  of(kind: NoteKind): Note[] {
    return [...this.#referred.values()].filter(note => note.kind === kind)
  }
}

function writeNumber(format: string, number: number): string {
  const write = scriptNumbers.get(format)
  const text = write ? write(number) : formatListNumber(engineFormat(format), number)
  return text.length > mostSigns ? String(number) : text
}
