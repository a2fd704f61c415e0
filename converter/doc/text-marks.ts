import { attempt } from '../attempt.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead } from './document-head.ts'
import type { AllNotes } from './notes.ts'
import { PlaceTable } from './place-table.ts'
import { readStoredTexts } from './stored-texts.ts'

/** An element that stands before a character of the text. */
export interface TextMark {
  readonly at: number
  readonly element: XmlElement
}

/** The characters that stand for notes and comments, and what begins and ends between characters. */
export interface TextMarks {
  readonly signs: ReadonlyMap<number, XmlElement>
  /** in order */
  readonly between: readonly TextMark[]
}

export function readTextMarks(head: DocumentHead, notes: AllNotes): TextMarks {
  const signs = new Map<number, XmlElement>()
  // Notes are text that people miss, so they don't depend on what else is damaged.
  const between: TextMark[] = [
    ...(attempt('The bookmarks', () => readBookmarks(head)) ?? []),
    ...(attempt('What comments are about', () => readCommentRanges(head)) ?? []),
  ]
  for (const kind of ['footnote', 'endnote'] as const) {
    for (const [index, { at, isNumbered }] of notes[kind].references.entries()) {
      const name = `w:${kind}Reference`
      const id = { 'w:id': String(index) }
      if (isNumbered) signs.set(at, makeElement(name, id))
      else {
        const reference = makeElement(name, { ...id, 'w:customMarkFollows': '1' })
        between.push({ at, element: makeElement('w:r', {}, [reference]) })
      }
    }
  }
  const comments = new PlaceTable(head.table('commentReferences'), commentSize)
  for (let index = 0; index < comments.count; index++) {
    signs.set(comments.place(index), makeElement('w:commentReference', { 'w:id': String(index) }))
  }
  return { signs, between: between.sort((a, b) => a.at - b.at) }
}

/** bytes that are said of each comment, with the tag that tells what it is about */
export const commentSize = 30
const tagOfComment = 26

function readBookmarks(head: DocumentHead): TextMark[] {
  const names = readStoredTexts(head.table('bookmarkNames'), textsStart)
  const places = new PlaceTable(head.table('bookmarkStarts'), 4)
  return names.slice(0, places.count).map((name, index) => ({
    at: places.place(index),
    element: makeElement('w:bookmarkStart', { 'w:id': String(index), 'w:name': name }),
  }))
}

/** bytes before the first entry of a table of texts, which say how they are stored */
const textsStart = 6
/** bytes of a range's entry there: the length of an empty text, its kind, its tag and another number */
const rangeSize = 12
const tagOfRange = 4

/** Comments and the ranges that they are about find each other by a tag. */
function readCommentRanges(head: DocumentHead): TextMark[] {
  const comments = new PlaceTable(head.table('commentReferences'), commentSize)
  const idOfTag = new Map<number, string>()
  for (let index = 0; index < comments.count; index++) {
    idOfTag.set(comments.record(index).i32(tagOfComment), String(index))
  }
  const tags = head.table('commentRangeTags')
  const starts = new PlaceTable(head.table('commentStarts'), 4)
  const ends = new PlaceTable(head.table('commentEnds'), 0)
  const marks: TextMark[] = []
  for (let index = 0; index < starts.count; index++) {
    const id = idOfTag.get(tags.i32(textsStart + index * rangeSize + tagOfRange))
    const end = starts.record(index).u16(0)
    if (id === undefined || end > ends.count) continue
    const attributes = { 'w:id': id }
    marks.push(
      { at: starts.place(index), element: makeElement('w:commentRangeStart', attributes) },
      { at: ends.place(end), element: makeElement('w:commentRangeEnd', attributes) },
    )
  }
  return marks
}
