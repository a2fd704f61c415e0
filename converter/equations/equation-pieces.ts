import { childElement, descendant, type XmlElement } from '../xml/xml-element.ts'
import type { EquationBox } from './equation-box.ts'

/** How a text of an equation differs from the line that it stands in. */
export interface PieceLook {
  /** what the file says of it (`w:rPr`, in slides `a:rPr`) */
  readonly own?: XmlElement
  /** Undefined for ordinary words in an equation: only `own` says whether they are italic. */
  readonly slant?: 'upright' | 'italic'
  readonly isBold?: boolean
  /** the share of its size at which the text is drawn, as for small capitals */
  readonly share?: number
}

export interface EquationPiece {
  /** "\n" ends the line */
  readonly text: string
  readonly script: 'super' | 'sub' | undefined
  readonly look: PieceLook
  /** a drawing that stands in the line instead of `text` */
  readonly drawn?: DrawnPart
}

export interface DrawnPart {
  readonly box: EquationBox
  /** the same part as text, for where there can be no drawing */
  readonly instead: () => readonly EquationPiece[]
}

/** How the signs of an element look. */
export function signLook(element: XmlElement): PieceLook {
  return upright(ownLook(descendant(childElement(element, `${element.name}Pr`), 'm:ctrlPr')))
}

/** What a run, or the settings of a sign, say themselves of how they look. */
export const ownLook = (run: XmlElement | undefined) =>
  childElement(run, 'w:rPr') ?? childElement(run, 'a:rPr')

export const upright = (own: XmlElement | undefined): PieceLook => ({ own, slant: 'upright' })

/** The look of a sign that belongs to a text. */
export const signLike = ({ own }: PieceLook): PieceLook => upright(own)

/** A thin space at which no line ends */
export const narrowRoom = '\u2009\u2060'
