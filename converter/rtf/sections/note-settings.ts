import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/**
 * How notes are counted: "ftnnar" says it of footnotes, "aftnnar" of endnotes, "sftnnar" of one section's footnotes.
 */
const noteWord = /^(s?)(a?)ftn([a-z]+)$/
const noteProperties: ReadonlyMap<string, readonly [name: string, value: string]> = new Map([
  ['nar', ['w:numFmt', 'decimal']],
  ['nalc', ['w:numFmt', 'lowerLetter']],
  ['nauc', ['w:numFmt', 'upperLetter']],
  ['nrlc', ['w:numFmt', 'lowerRoman']],
  ['nruc', ['w:numFmt', 'upperRoman']],
  ['nchi', ['w:numFmt', 'chicago']],
  ['rstcont', ['w:numRestart', 'continuous']],
  ['restart', ['w:numRestart', 'eachSect']],
  ['rstpg', ['w:numRestart', 'eachPage']],
])

/** How the notes of a file are counted. The result has one setting for all sections. */
export class NoteSettings {
  readonly #notes = {
    'w:footnotePr': new Map<string, string>(),
    'w:endnotePr': new Map<string, string>(),
  }

  /** Takes in a word. False for one that says nothing of notes. */
  control(word: string): boolean {
    const [, inSection, atEnd, rest = ''] = noteWord.exec(word) ?? []
    const [name, value] = noteProperties.get(rest) ?? []
    if (!name || !value) return false
    const properties = this.#notes[atEnd ? 'w:endnotePr' : 'w:footnotePr']
    // What a section says comes before what the document does.
    if (inSection || !properties.has(name)) properties.set(name, value)
    return true
  }

  makeProperties(): XmlElement[] {
    return Object.entries(this.#notes).map(([notes, properties]) =>
      makeElement(
        notes,
        {},
        Array.from(properties, ([name, value]) => makeElement(name, { 'w:val': value })),
      ),
    )
  }
}
