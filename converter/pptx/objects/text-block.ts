import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import type { FigureText, Sides } from '../../drawing/figure.ts'
import type { LetteringPicture } from '../../drawing/picture/draw-lettering.ts'
import type { Columns } from '../../drawing/text-columns.ts'
import { round } from '../../round.ts'
import type { ListMap } from '../text/text-columns.ts'

export type Anchor = FigureText['anchor']

/** The engine's attributes have no type for their values: these are the ones that are read again here. */
type BlockAttrs = SlideAttrsJson<'text_block'> & {
  readonly padding: Sides
  readonly listMap?: ListMap | undefined
}

/** The text of a shape, ready for the node that holds it. */
export interface TextBlock {
  readonly attrs: BlockAttrs
  readonly paragraphs: NodeJson[]
  /** degrees by which the text is turned within its shape */
  readonly turn: number
  /** Its room is the shape's whole box, not the part inside the outline that other texts keep to. */
  readonly isApart: boolean
  /** where its lines stand in their room */
  readonly anchor: Anchor
  /** which way the columns of vertical writing run, such as Japanese; undefined for text in horizontal lines */
  readonly columns?: Columns
  /** what shows its letters, where the text itself can't be seen; in the middle of its box */
  readonly lettering?: LetteringPicture
  /** the other newspaper columns of the same text, of which this block is the first */
  readonly beside?: readonly TextBlock[]
}

export type VerticalAlign = -1 | 0 | 1

export const alignOf: Readonly<Record<Anchor, VerticalAlign>> = { t: -1, ctr: 0, b: 1 }

export const roundSides = ({ left, top, right, bottom }: Sides): Sides => ({
  left: round(left),
  top: round(top),
  right: round(right),
  bottom: round(bottom),
})
