import type { XmlElement } from '../../xml/xml-element.ts'
import type { Frame } from '../docx-source.ts'
import type { HeadingLevel } from '../styles/paragraph-formats.ts'
import type { ParagraphProperties } from '../styles/paragraph-properties.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import type { LineFont, RunFormat, TextStyle } from './run-format.ts'

/** A paragraph whose runs are all read, and of which nodes can be made. */
export interface GatheredParagraph {
  readonly content: ParagraphContent
  readonly properties: ParagraphProperties
  readonly heading: HeadingLevel
  readonly style: TextStyle
  readonly align: 'left' | 'center' | 'right' | 'justify'
  /** The end of a paragraph is a sign with properties of its own (`w:rPr`), if the file gives it any. */
  readonly mark: XmlElement | undefined
  readonly markFormat: RunFormat
  /** of the paragraph whose number it has: mostly its own */
  readonly markerLook: Pick<GatheredParagraph, 'style' | 'mark'>
  /** It was deleted or moved away, or is hidden, like any other sign may be. */
  readonly isEndGone: boolean
  /** what its lines get their height from */
  readonly lineFont: LineFont
  readonly frame: Frame
}
