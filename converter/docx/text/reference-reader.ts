import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import type { Note } from '../notes.ts'
import { isOff } from '../property-values.ts'
import type { OpenParagraph } from './open-paragraph.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import type { RunFormat } from './run-format.ts'
import type { TextWriter } from './text-writer.ts'

/** Reads what refers to notes and comments among the runs of a paragraph. */
export class ReferenceReader {
  readonly #source: DocxSource
  readonly #content: ParagraphContent
  readonly #texts: TextWriter

  constructor({ source, content }: OpenParagraph, texts: TextWriter) {
    this.#source = source
    this.#content = content
    this.#texts = texts
  }

  addNote(element: XmlElement, format: RunFormat): void {
    const kind = element.name === 'w:footnoteReference' ? 'footnote' : 'endnote'
    const id = element.attributes['w:id'] ?? ''
    this.#content.refersToNotes = true
    if (kind === 'footnote') this.#content.referToFootnote(id)
    if (isOff(element.attributes['w:customMarkFollows'] ?? '0')) {
      this.addNoteNumber(this.#source.notes.refer(kind, id), format)
    } else this.#source.notes.referBySign(kind, id)
  }

  /** The number of a note, which stands in the text as well as in the note itself. */
  addNoteNumber(note: Note | undefined, format: RunFormat): void {
    if (!note?.number || !this.#texts.isShown(format)) return
    const marks = this.#texts.marksOf(format)
    const isPlaced = format.isOnLine || marks.some(mark => mark._ === 'superscript')
    const raised = isPlaced
      ? marks
      : this.#source.runs.marks.scripted(marks, format.latin.size, 'superscript')
    const { number, mark } = note
    this.#texts.addMarked(
      number,
      format,
      mark ? this.#source.runs.marks.with(raised, [mark]) : raised,
    )
  }

  /** A comment on no text in particular is shown at the text before its sign. */
  addComment(element: XmlElement): void {
    const mark = this.#source.comments.markOfUnanchored(element.attributes['w:id'])
    const last = this.#content.last.findLast(node => node.type === 'text')
    if (!mark || !last) return
    const others = (last.marks ?? []).filter(other => other._ !== 'tracking')
    last.marks = this.#source.runs.marks.with(others, [mark])
  }
}
