import { type BuiltDocument, documentPart } from '../container/built-document.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocSource } from './doc-source.ts'
import type { DocumentHead } from './document-head.ts'
import { PlaceTable } from './place-table.ts'
import type { Section } from './section-properties.ts'
import { StoryWriter } from './story-writer.ts'

/** Each section has these, in this order. */
const kinds = [
  ['header', 'even'],
  ['header', 'default'],
  ['footer', 'even'],
  ['footer', 'default'],
  ['header', 'first'],
  ['footer', 'first'],
] as const

/**
 * The story of the headers begins with this many texts that divide notes from the page. In older files, the second byte of the
 * settings has a bit for each that exists.
 */
const separatorCount = 6
const allSeparators = 0x3f

/** The numbers that the headers of a section have among all texts of their story, by kind. */
export type HeaderNumbers = readonly (number | undefined)[]

/** Files before 1997 leave out those that don't exist; others have empty texts for them. */
export function numberHeaders(head: DocumentHead, sections: readonly Section[]): HeaderNumbers[] {
  const settings = head.table('settings')
  const separators = head.isOlder && settings.length > 1 ? settings.u8(1) : allSeparators
  let next = 0
  for (let bit = 0; bit < separatorCount; bit++) next += (separators >> bit) & 1
  return sections.map(({ headers }) => {
    return kinds.map((_, bit) => (!head.isOlder || headers & (1 << bit) ? next++ : undefined))
  })
}

/**
 * Writes the headers and footers of a section as parts, and gives the section's references to them. Those
 * that are empty are the earlier section's.
 */
export function addHeaders(
  source: DocSource,
  file: BuiltDocument,
  numbers: HeaderNumbers,
): XmlElement[] {
  const places = new PlaceTable(source.head.table('headerTexts'), 0)
  const { from } = source.head.stories.headers
  return kinds.flatMap(([type, pages], index) => {
    const number = numbers[index]
    if (number === undefined || number >= places.count) return []
    // The last paragraph only keeps the text apart from the next one.
    const text = { from: from + places.place(number), to: from + places.place(number + 1) - 1 }
    if (text.to < text.from) return []
    const target = documentPart(`${type}${number}`)
    const blocks = new StoryWriter(source, target).write(text)
    const id = file.addPageText(type, blocks, target)
    return [makeElement(`w:${type}Reference`, { 'w:type': pages, 'r:id': id })]
  })
}
