import type { XmlElement } from '../xml/xml-element.ts'
import type { StoredPicture } from './picture.ts'
import type { Comment } from './text/comment.ts'

/** Where the reader leaves what doesn't stand in the body. */
export interface RtfParts {
  /** Gives the id by which the body refers to the header or footer. */
  addPageText(kind: 'header' | 'footer', blocks: readonly XmlElement[]): string
  /** Gives the note's number. */
  addNote(kind: 'footnote' | 'endnote', blocks: readonly XmlElement[]): number
  addComment(comment: Comment, blocks: readonly XmlElement[]): void
  /** Gives the id by which the current text refers to the picture. */
  addPicture(picture: StoredPicture): string
}
