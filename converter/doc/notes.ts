import type { BinaryView } from '../container/binary-view.ts'
import { childElement } from '../xml/xml-element.ts'
import type { DocumentHead, TextRange } from './document-head.ts'
import type { DocumentText } from './document-text.ts'
import type { Formats } from './formats.ts'
import { PlaceTable } from './place-table.ts'

export type NoteKind = 'footnote' | 'endnote'

export interface NoteReference {
  readonly at: number
  /** Whether the character there stands for the note's number. Otherwise the author wrote a sign of their own. */
  readonly isNumbered: boolean
}

/** The notes of one kind: where the body refers to them, and what they say */
export interface Notes {
  readonly references: readonly NoteReference[]
  readonly texts: readonly TextRange[]
}

export type AllNotes = Readonly<Record<NoteKind, Notes>>

export function readNotes(head: DocumentHead, { text }: DocumentText, formats: Formats): AllNotes {
  const read = (kind: NoteKind) => {
    const listed = listedNotes(kind, head)
    return isWhole(listed, kind, head) ? listed : (findNotes(kind, head, text, formats) ?? listed)
  }
  return { footnote: read('footnote'), endnote: read('endnote') }
}

/** The texts of a story that holds many. What lies between the last two places of the table is none. */
export function readRanges(table: BinaryView, { from }: TextRange): TextRange[] {
  const places = new PlaceTable(table, 0)
  return Array.from({ length: Math.max(0, places.count - 1) }, (_, index) => ({
    from: from + places.place(index),
    to: from + places.place(index + 1),
  }))
}

function listedNotes(kind: NoteKind, head: DocumentHead): Notes {
  const references = new PlaceTable(head.table(`${kind}References`), 2)
  return {
    references: Array.from({ length: references.count }, (_, index) => ({
      at: references.place(index),
      isNumbered: references.record(index).u16(0) !== 0,
    })),
    texts: readRanges(head.table(`${kind}Texts`), head.stories[`${kind}s`]),
  }
}

function isWhole({ references, texts }: Notes, kind: NoteKind, { stories }: DocumentHead): boolean {
  const story = stories[`${kind}s`]
  if (story.from === story.to) return true
  const isInOrder = ({ at }: NoteReference, index: number) =>
    at < stories.body.to && at > (references[index - 1]?.at ?? -1)
  const isText = ({ from, to }: TextRange) => from < to && to <= story.to
  return texts.length > 0 && references.every(isInOrder) && texts.every(isText)
}

const number = '\u0002'

/**
 * Notes whose lists are damaged, as each begins with its number, and its number stands in the body, too. Undefined where that
 * leaves open which is which.
 */
function findNotes(
  kind: NoteKind,
  { stories }: DocumentHead,
  text: string,
  formats: Formats,
): Notes | undefined {
  const { body, footnotes, endnotes } = stories
  const story = stories[`${kind}s`]
  const starts = placesOf(number, text, story).filter(
    at => at === story.from || text[at - 1] === '\r',
  )
  if (starts[0] !== story.from) return undefined
  const styleOf = (at: number) =>
    childElement(formats.charactersAt(at, 0).format.properties, 'w:rStyle')?.attributes['w:val']
  const ownStyle = styleOf(story.from)
  const hasBoth = footnotes.from < footnotes.to && endnotes.from < endnotes.to
  const own = placesOf(number, text, body).filter(at => !hasBoth || styleOf(at) === ownStyle)
  if (own.length !== starts.length) return undefined
  return {
    references: own.map(at => ({ at, isNumbered: true })),
    // One more sign follows the last text.
    texts: starts.map((from, index) => ({ from, to: starts[index + 1] ?? story.to - 1 })),
  }
}

export function placesOf(sign: string, text: string, { from, to }: TextRange): number[] {
  const places: number[] = []
  for (let at = text.indexOf(sign, from); at >= 0 && at < to; at = text.indexOf(sign, at + 1)) {
    places.push(at)
  }
  return places
}
