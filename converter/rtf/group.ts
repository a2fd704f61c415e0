import type { XmlElement } from '../xml/xml-element.ts'
import type { Destination } from './destination.ts'
import type { DrawingObjectReader } from './shapes/drawing-object.ts'
import type { ShapeReader } from './shapes/shape-reader.ts'
import type { Story } from './story.ts'
import type { CharacterFormat } from './text/character-format.ts'
import type { ParagraphFormat } from './text/paragraph-format.ts'

export interface Field {
  /** Its instruction was written, so its end has to be, too. */
  isOpen: boolean
  /** Its result is a shape, which may stand in the line like a letter. */
  isForShape?: boolean
  /** `w:ffData`, for a field that somebody fills in, such as a tick box */
  form?: XmlElement | undefined
}

/** What a group inherits from the one around it, and leaves as it was when it ends. */
export interface Group {
  characters: CharacterFormat
  paragraph: ParagraphFormat
  /** Bytes that repeat each character that is given by its number, for older readers. */
  skipCount: number
  /** Undefined where text belongs to the story. */
  destination: Destination | undefined
  story: Story
  field: Field | undefined
  /** Of the shape that the group belongs to. */
  shape: ShapeReader | DrawingObjectReader | undefined
  /** Done when the group ends. */
  onEnd: (() => void) | undefined
}

/** Prepares a group for what it holds, at the word that says so. */
export type GroupStart = (group: Group) => void

export const sendTo = (destination: Destination): GroupStart => {
  return group => {
    group.destination = destination
  }
}

/** Hands over all text of the group when it ends. */
export function readText(group: Group, onEnd: (text: string) => void): void {
  let whole = ''
  group.destination = {
    text: text => {
      whole += text
    },
    control() {},
  }
  group.onEnd = () => onEnd(whole)
}

/** Starts for words of one kind, which differ by the value that each has in `words`. */
export function startEach<T>(
  words: ReadonlyMap<string, T>,
  start: (group: Group, own: T) => void,
): [word: string, start: GroupStart][] {
  return Array.from(words, ([word, own]) => [word, group => start(group, own)])
}
