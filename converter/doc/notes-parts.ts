import { type BuiltDocument, documentPart } from '../container/built-document.ts'
import { readPackedDate } from '../packed-date.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocSource } from './doc-source.ts'
import type { StoryName, TextRange } from './document-head.ts'
import { type NoteKind, readRanges } from './notes.ts'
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
    const texts = textsOf(source, `${kind}s`, source.notes[kind].texts, kind)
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
  const ranges = readRanges(head.table('commentTexts'), head.stories.comments)
  const texts = textsOf(source, 'comments', ranges)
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

/** The blocks of each text in a story that holds many. */
function textsOf(
  source: DocSource,
  story: StoryName,
  texts: readonly TextRange[],
  kind?: NoteKind,
): XmlElement[][] {
  const ownNumber = kind && makeElement(`w:${kind}Ref`)
  return texts.map(text => new StoryWriter(source, documentPart(story), ownNumber).write(text))
}
