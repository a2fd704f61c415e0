import type { NodeJson } from '../document-json.ts'
import type { DrawnLine } from '../measuring/lay-out-text.ts'
import type { UsualLook } from '../measuring/usual-look.ts'

/** A text of any format, as it was read. */
export interface FittableText<T extends SetText = SetText> {
  readonly fit: BoxFit
  /** whether some of it is drawn in other letters than its author saw */
  readonly hasStandIn: boolean
  /** whether nothing is known of how wide some of these were */
  readonly hasUnknownFont?: boolean
  /** whether some of its letters are joined, so that nothing moves them closer */
  readonly hasArabic?: boolean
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
  /** 1 less what letters move closer to each other, as a share of their size: at 0.98, those of 50 px by 1 px */
  readonly tracking: number
  /** the share of their height that lines keep */
  readonly lineHeight: number
  /** whether lines lose what nobody misses: parts of px, and what the file lets them lose */
  readonly hasCloseLines: boolean
}

/** As the file has it. */
export const untightened: Tightness = {
  letters: 1,
  tracking: 1,
  lineHeight: 1,
  hasCloseLines: false,
}

/** A text as it would be drawn. Lengths are px. */
export interface SetText {
  readonly paragraphs: readonly NodeJson[]
  /** what paragraphs look like that say nothing themselves */
  readonly usual: UsualLook
  /** of its lines */
  readonly width: number
  readonly lines: readonly DrawnLine[]
  /** without empty lines at its end */
  readonly height: number
}

/** px */
export interface TextRoom {
  readonly height: number
  /** how high a text may be that runs out of its box and still ends on the page */
  readonly heightOnPage?: number | undefined
  /** what the box keeps free, where that may give way */
  readonly around?: { readonly above: number; readonly below: number }
}
