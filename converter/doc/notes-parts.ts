import type { BinaryView } from '../container/binary-view.ts'
import { type BuiltDocument, documentPart } from '../container/built-document.ts'
import { readPackedDate } from '../packed-date.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocSource } from './doc-source.ts'
import type { StoryName } from './document-head.ts'
import { PlaceTable } from './place-table.ts'
import { readStoredTexts } from './stored-texts.ts'
import { StoryWriter } from './story-writer.ts'
import { commentSize } from './text-marks.ts'

/** Writes the notes and comments that the text refers to, each kind as a part of its own. */
export function addNotes(source: DocSource, file: BuiltDocument): void {
  const add = (type: string, children: readonly XmlElement[]) => {
    if (children.length > 0) file.addBeside(type, makeElement(`w:${type}`, {}, children))
  }
  for (const kind of ['footnote', 'endnote'] as const) {
    const texts = textsOf(source, `${kind}s`, source.head.table(`${kind}Texts`), kind)
    add(
      `${kind}s`,
      texts.map((blocks, index) => makeElement(`w:${kind}`, { 'w:id': String(index) }, blocks)),
    )
  }
  add('comments', readComments(source))
}

/** Letters that the record of a comment has room for, behind their number */
const mostInitials = 9
/** where that record has the number of the author */
const authorPlace = 20
/** bytes that are said of a comment's date; it comes first */
const dateRecordSize = 18

function readComments(source: DocSource): XmlElement[] {
  const { head } = source
  const about = new PlaceTable(head.table('commentReferences'), commentSize)
  const authors = readStoredTexts(head.table('commentAuthors'))
  const dates = head.table('commentDates')
  const texts = textsOf(source, 'comments', head.table('commentTexts'))
  return texts.slice(0, about.count).map((blocks, index) => {
    const record = about.record(index)
    const initials = record.text(2, Math.min(record.u16(0), mostInitials))
    const at = index * dateRecordSize
    const date = at + 4 <= dates.length ? readPackedDate(dates.u32(at)) : undefined
    const attributes = {
      'w:id': String(index),
      'w:author': authors[record.u16(authorPlace)] ?? initials,
      'w:date': date,
    }
    return makeElement('w:comment', attributes, blocks)
  })
}

/** The blocks of each text in a story that holds many. What lies between the last two places of the table is no text. */
function textsOf(
  source: DocSource,
  story: StoryName,
  table: BinaryView,
  kind?: 'footnote' | 'endnote',
): XmlElement[][] {
  const places = new PlaceTable(table, 0)
  const { from } = source.head.stories[story]
  const ownNumber = kind && makeElement(`w:${kind}Ref`)
  return Array.from({ length: Math.max(0, places.count - 1) }, (_, index) => {
    const text = { from: from + places.place(index), to: from + places.place(index + 1) }
    return new StoryWriter(source, documentPart(story), ownNumber).write(text)
  })
}
