import type { NodeJson } from '../document-json.ts'
import type { DrawnLine, UsualLook } from '../measuring/lay-out-text.ts'

/** A text of any format, as it was read. */
export interface FittableText<T extends SetText = SetText> {
  readonly fit: BoxFit
  /** whether some of it is drawn in other letters than its author saw */
  readonly hasStandIn: boolean
  set(tightness: Tightness): T
}

/** What a file says of a text and its box. */
export type BoxFit =
  | 'unsaid'
  /** The box was made as high as its text, or the text as small as its box takes. */
  | 'fits'
  /** The text is to be made as small as its box takes, which nobody has done yet. */
  | 'shrinks'
  /** The box grows with its text, as the rows of tables do. */
  | 'grows'

/** How much a text gives way. */
export interface Tightness {
  /** the share of their size that letters keep */
  readonly letters: number
  /** whether lines are as close as nobody minds */
  readonly hasCloseLines: boolean
}

/** As the file has it. */
export const untightened: Tightness = { letters: 1, hasCloseLines: false }

/** A text as it would be drawn. Lengths are px. */
export interface SetText {
  readonly paragraphs: readonly NodeJson[]
  /** what paragraphs look like that say nothing themselves */
  readonly usual: UsualLook
  /** of its lines */
  readonly width: number
  readonly lines: readonly DrawnLine[]
  /** without what nobody sees of it at its end */
  readonly height: number
}

/** px */
export interface TextRoom {
  readonly height: number
  /** how high a text may be that runs out of its box and still ends on the page */
  readonly heightOnPage?: number | undefined
}
