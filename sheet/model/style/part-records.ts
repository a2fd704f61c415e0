import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { StyleRecord } from './style-record.ts'

export interface FontValues {
  name: string | null
  /** points */
  size: number | null
  bold: boolean | null
  italic: boolean | null
  strike: boolean | null
  underline: boolean | null
  /** six hex digits without "#" */
  color: string | null
  /** points above the line that the text stands on, negative below it */
  rise: number | null
}

export class FontRecord extends StyleRecord<FontValues> implements FontValues {
  name: string | null = null
  size: number | null = null
  bold: boolean | null = null
  italic: boolean | null = null
  strike: boolean | null = null
  underline: boolean | null = null
  color: string | null = null
  rise: number | null = null
}

export interface FillValues {
  /** six hex digits without "#" */
  bg: string | null
}

export class FillRecord extends StyleRecord<FillValues> implements FillValues {
  bg: string | null = null
}

export interface AlignmentValues {
  halign: 'left' | 'center' | 'right' | null
  valign: 'top' | 'middle' | 'bottom' | null
  wrap: 'wrap' | 'clip' | null
  /** 1 left to right, 2 right to left */
  readingOrder: number | null
  /** levels by which the text stands in from its side */
  indent: number | null
  /** degrees counterclockwise, from -90 to 90, or the letters one below the other */
  rotation: number | 'stacked' | null
  /** A text that is too wide is drawn smaller. */
  shrinks: boolean | null
  /** The text is written as often as the cell has room for it. */
  repeats: boolean | null
}

export class AlignmentRecord extends StyleRecord<AlignmentValues> implements AlignmentValues {
  halign: AlignmentValues['halign'] = null
  valign: AlignmentValues['valign'] = null
  wrap: AlignmentValues['wrap'] = null
  readingOrder: number | null = null
  indent: number | null = null
  rotation: AlignmentValues['rotation'] = null
  shrinks: boolean | null = null
  repeats: boolean | null = null

  hasReadingOrder(): boolean {
    return Boolean(this.readingOrder)
  }
}

/** Top, right, bottom, left: each a colour with "#", null for no line. */
export type BorderList = readonly [
  top: string | null,
  right: string | null,
  bottom: string | null,
  left: string | null,
]

/** The lines from corner to corner, as those at the sides: down and up, as seen from the left. */
export type DiagonalList = readonly [down: string | null, up: string | null]

export interface BorderValues {
  b: BorderList | null
  d: DiagonalList | null
}

export class BorderRecord extends StyleRecord<BorderValues> implements BorderValues {
  b: BorderList | null = null
  d: DiagonalList | null = null
}

export interface NumberFormatValues {
  /** the format code; null means General */
  fc: string | null
}

export class NumberFormatRecord
  extends StyleRecord<NumberFormatValues>
  implements NumberFormatValues
{
  fc: string | null = null

  isText(): boolean {
    return this.fc === '@'
  }

  isDateTime(): boolean {
    return Boolean(this.fc) && NumberFormatter.isDateTime(this.fc!)
  }

  isDate(): boolean {
    return Boolean(this.fc) && NumberFormatter.isDate(this.fc!)
  }

  isTime(): boolean {
    return Boolean(this.fc) && NumberFormatter.isTime(this.fc!)
  }

  isDuration(): boolean {
    return Boolean(this.fc) && NumberFormatter.isDuration(this.fc!)
  }
}
