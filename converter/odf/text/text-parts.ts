import type { XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { Annotations } from './annotations.ts'
import type { LayoutHabits } from './layout-habits.ts'
import type { NoteNumbers } from './note-numbers.ts'

/** What a text takes from its file, and where it leaves what doesn't stand in it. */
export interface TextParts extends DrawingParts {
  readonly habits: LayoutHabits
  /** Whether the file's notes of where pages end can be trusted: see `hasSeenPageEnds`. */
  readonly knowsPageEnds: boolean
  /** Headers and footers have none. */
  readonly annotations?: Annotations
  /** Undefined for a picture with more than one colour. */
  plainColorOf(path: string): string | undefined
  readonly noteNumbers: NoteNumbers
  /** Gives the note's number. */
  addNote(kind: 'footnote' | 'endnote', blocks: readonly XmlElement[]): number
}
