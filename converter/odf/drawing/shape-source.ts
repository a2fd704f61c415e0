import type { XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { DrawingParts, EmbeddedText } from './drawing-parts.ts'
import type { Place } from './place.ts'
import type { ShapeStyle } from './shape-style.ts'

/** What the shapes of one page, text or sheet share. */
export interface ShapeSource {
  /** Slides have arrow heads at the ends of all open outlines, texts only at those of straight lines. */
  readonly hasHeadsOnOutlines?: boolean
  readonly styles: OdfStyles
  readonly parts: DrawingParts
  /** the colour of the page */
  readonly ground?: string
  /** the colour that frames have instead of none: in texts, they cover what is behind them */
  readonly paper?: string | undefined
  /** Writes the children of a shape that hold its text. `own` are the styles of a text from another file. */
  writeText(content: XmlElement, style: ShapeStyle, own?: OdfStyles): readonly XmlElement[]
  /** Like `writeText`, for a text of another file, where one can stand in a shape. */
  readonly writeEmbedded?: (text: EmbeddedText) => readonly XmlElement[]
}

/** A shape in the form of modern files, and where it stands. */
export interface WrittenShape {
  readonly element: XmlElement
  readonly place: Place
}
