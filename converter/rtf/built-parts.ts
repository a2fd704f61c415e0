/*
 * Collects the headers, footers, notes, comments and pictures of an RTF text and puts them into a
 * `BuiltDocument`. Page texts and pictures go into the file at once and give back an id to refer
 * to them. Notes and comments are held here until `finish`, without which they would be missing
 * from the file.
 */
import { type BuiltDocument, documentPart } from '../container/built-document.ts'
import { TextNotes } from '../text-notes.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { StoredPicture } from './picture.ts'
import type { RtfParts } from './rtf-parts.ts'
import type { Comment } from './text/comment.ts'

const partsWithPictures = ['numbering', 'footnotes', 'endnotes', 'comments']

/** Brings what doesn't stand in the body into parts of the new file. */
export class BuiltParts implements RtfParts {
  readonly #file: BuiltDocument
  readonly #notes = new TextNotes()
  readonly #comments: XmlElement[] = []
  #pictureCount = 0

  constructor(file: BuiltDocument) {
    this.#file = file
    // These get their ids before it is known which part they stand in.
    for (const name of partsWithPictures) {
      // `addPicture` relates each picture to the main part alone, so these parts can resolve its
      // id only through the shared relationships.
      file.shareRelationships(file.mainPart, documentPart(name))
    }
  }

  addPageText(kind: 'header' | 'footer', blocks: readonly XmlElement[]): string {
    return this.#file.addPageTextOfBody(kind, blocks)
  }

  addNote(kind: 'footnote' | 'endnote', blocks: readonly XmlElement[]): number {
    return this.#notes.add(kind, blocks)
  }

  addComment({ id, author, date }: Comment, blocks: readonly XmlElement[]): void {
    const about = { 'w:id': id, 'w:author': author, 'w:date': date }
    this.#comments.push(makeElement('w:comment', about, blocks))
  }

  addPicture({ bytes, extension }: StoredPicture): string {
    // Counted up before use, so the names begin with image1. Bytes aren't compared: the same
    // picture given twice is stored as two files.
    const target = `word/media/image${++this.#pictureCount}.${extension}`
    this.#file.add(target, bytes)
    return this.#file.relate(this.#file.mainPart, { type: 'image', target, external: false })
  }

  /** Adds what was gathered, once all is read. */
  finish(): void {
    // A text without comments gets no part for them.
    if (this.#comments.length > 0) {
      this.#file.addBeside('comments', makeElement('w:comments', {}, this.#comments))
    }
    this.#notes.addTo(this.#file)
  }
}
