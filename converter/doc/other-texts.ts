import type { BuiltPackage } from '../container/built-package.ts'
import { wordElement } from '../docx/embedded/word-elements.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { BinaryView } from './binary-view.ts'
import type { DocSource } from './doc-source.ts'
import type { StoryName } from './document-head.ts'
import { PlaceTable } from './place-table.ts'
import { StoryWriter } from './story-writer.ts'
import { commentSize } from './text-marks.ts'

/** Writes the notes and comments that the text refers to, each kind as a part beside `documentPart`. */
export function addNotes(source: DocSource, file: BuiltPackage, documentPart: string): void {
  const { head } = source
  const add = (type: string, children: readonly XmlElement[]) => {
    if (children.length === 0) return
    const target = `word/${type}.xml`
    file.add(target, wordElement(`w:${type}`, {}, children))
    file.relate(documentPart, { type, target, external: false })
  }
  for (const kind of ['footnote', 'endnote'] as const) {
    const texts = textsOf(source, `${kind}s`, head.table(`${kind}Texts`), `word/${kind}s.xml`, kind)
    add(
      `${kind}s`,
      texts.map((blocks, index) => wordElement(`w:${kind}`, { 'w:id': String(index) }, blocks)),
    )
  }
  const about = new PlaceTable(head.table('commentReferences'), commentSize)
  const authors = readAuthors(head.table('commentAuthors'))
  const comments = textsOf(source, 'comments', head.table('commentTexts'), 'word/comments.xml')
  add(
    'comments',
    comments.slice(0, about.count).map((blocks, index) => {
      const record = about.record(index)
      const initials = record.text(2, Math.min(record.u16(0), 9))
      return wordElement(
        'w:comment',
        { 'w:id': String(index), 'w:author': authors[record.u16(20)] ?? initials },
        blocks,
      )
    }),
  )
}

/** The blocks of each text in a story that holds many. The last place of the table ends nothing. */
function textsOf(
  source: DocSource,
  story: StoryName,
  table: BinaryView,
  part: string,
  kind?: 'footnote' | 'endnote',
): XmlElement[][] {
  const places = new PlaceTable(table, 0)
  const { from } = source.head.stories[story]
  const ownNumber = kind && wordElement(`w:${kind}Ref`)
  return Array.from({ length: Math.max(0, places.count - 1) }, (_, index) => {
    const text = { from: from + places.place(index), to: from + places.place(index + 1) }
    return new StoryWriter(source, part, ownNumber).write(text)
  })
}

function readAuthors(table: BinaryView): string[] {
  const authors: string[] = []
  for (let at = 0; at + 2 <= table.length; ) {
    const length = table.u16(at)
    authors.push(table.text(at + 2, length))
    at += 2 + length * 2
  }
  return authors
}

const kindsOfSection = [
  ['header', 'even'],
  ['header', 'default'],
  ['footer', 'even'],
  ['footer', 'default'],
  ['header', 'first'],
  ['footer', 'first'],
] as const

/** Before the headers stand the lines between text and notes. */
const firstHeader = 6

/**
 * Writes the headers and footers of a section as parts, and gives the section's references to them. Those
 * that are empty are the earlier section's.
 */
export function addDecorations(
  source: DocSource,
  file: BuiltPackage,
  documentPart: string,
  section: number,
): XmlElement[] {
  const places = new PlaceTable(source.head.table('headerTexts'), 0)
  const { from } = source.head.stories.headers
  return kindsOfSection.flatMap(([type, pages], index) => {
    const number = firstHeader + section * kindsOfSection.length + index
    if (number >= places.count) return []
    // The last paragraph only keeps the text apart from the next one.
    const text = { from: from + places.place(number), to: from + places.place(number + 1) - 1 }
    if (text.to < text.from) return []
    const target = `word/${type}${number}.xml`
    const blocks = new StoryWriter(source, target).write(text)
    file.add(target, wordElement(type === 'header' ? 'w:hdr' : 'w:ftr', {}, blocks))
    const id = file.relate(documentPart, { type, target, external: false })
    return [wordElement(`w:${type}Reference`, { 'w:type': pages, 'r:id': id })]
  })
}
