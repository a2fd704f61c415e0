import type { MarkJson } from '../../document-json.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { RunProperties } from '../styles/run-properties.ts'
import type { BaseFont } from './run-font.ts'

/** How runs of one kind are drawn. */
export interface RunFormat {
  /** Shared by all runs that look the same, and told apart by identity. */
  readonly marks: readonly MarkJson[]
  /** that the file names */
  readonly font: string
  readonly latin: LineFont
  readonly eastAsian: LineFont
  /** what an empty line is as high as */
  readonly empty: LineFont
  readonly hidden: boolean
  /** The run itself says that it is neither raised nor lowered, whatever its style says. */
  readonly isOnLine: boolean
  /** Its signs follow each other from right to left. */
  readonly runsLeft: boolean
  /** The language of text from right to left, where the run names one. */
  readonly complexLanguage?: string | undefined
  readonly capitals: 'none' | 'all' | 'small'
  /** pt of letters that have no capitals, where the others are drawn smaller */
  readonly otherSize?: number
  /** of what is in capitals */
  readonly language?: string | undefined
  readonly symbolFont?: string
  /** East Asian letters stand on the grid that the page has for them. */
  readonly isOnGrid: boolean
  /** px that what it holds stands above its line, or below it */
  readonly raise: number
  /** what the run says itself (`w:rPr`) */
  readonly own?: XmlElement
  /** the format of its East Asian letters, where the file makes letters wider or narrower */
  readonly ofWide?: RunFormat
}

/** What makes a line as high as it is. */
export interface LineFont {
  readonly name: string
  /** pt */
  readonly size: number
  /** px that a line of single spacing is high */
  readonly lineHeight: number
}

/** What the runs of a paragraph start from. */
export interface TextStyle {
  readonly run: RunProperties
  readonly base: BaseFont
  /** Black text of no chosen colour turns white on it. */
  readonly onDarkGround: boolean
  /** "#rrggbb" of letters that name none, where it isn't the document's black */
  readonly color?: string
  /** what `RunFormats` has made so far, by the text of the runs' own properties */
  readonly formats: Map<string, RunFormat>
}
