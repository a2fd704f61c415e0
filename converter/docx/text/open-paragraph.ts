import type { DrawingSurroundings } from '../../drawing/placed-drawing.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import type { TextStyle } from './run-format.ts'

/** A paragraph whose runs are read. */
export interface OpenParagraph {
  readonly element: XmlElement
  readonly source: DocxSource
  readonly story: Story
  readonly frame: Frame
  /** of the drawings in it: only made for these, as few paragraphs have any */
  readonly surroundings: () => DrawingSurroundings
  readonly style: TextStyle
  /** What is read goes there. */
  readonly content: ParagraphContent
}
