import { NumberFormatter } from '../format/number-formatter.ts'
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
}

export class FontRecord extends StyleRecord<FontValues> implements FontValues {
  static readonly attrs = [
    'name',
    'size',
    'bold',
    'italic',
    'strike',
    'underline',
    'color',
  ] as const

  name: string | null = null
  size: number | null = null
  bold: boolean | null = null
  italic: boolean | null = null
  strike: boolean | null = null
  underline: boolean | null = null
  color: string | null = null

  get attrs() {
    return FontRecord.attrs
  }
}

export interface FillValues {
  /** six hex digits without "#" */
  bg: string | null
}

export class FillRecord extends StyleRecord<FillValues> implements FillValues {
  static readonly attrs = ['bg'] as const

  bg: string | null = null

  get attrs() {
    return FillRecord.attrs
  }
}

export interface AlignmentValues {
  halign: 'left' | 'center' | 'right' | null
  valign: 'top' | 'middle' | 'bottom' | null
  wrap: 'wrap' | 'clip' | null
  /** 1 left to right, 2 right to left */
  readingOrder: number | null
}

export class AlignmentRecord extends StyleRecord<AlignmentValues> implements AlignmentValues {
  static readonly attrs = ['halign', 'valign', 'wrap', 'readingOrder'] as const

  halign: AlignmentValues['halign'] = null
  valign: AlignmentValues['valign'] = null
  wrap: AlignmentValues['wrap'] = null
  readingOrder: number | null = null

  get attrs() {
    return AlignmentRecord.attrs
  }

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

export interface BorderValues {
  b: BorderList | null
}

export class BorderRecord extends StyleRecord<BorderValues> implements BorderValues {
  static readonly attrs = ['b'] as const

  b: BorderList | null = null

  get attrs() {
    return BorderRecord.attrs
  }
}

export interface NumberFormatValues {
  /** the format code; null means General */
  fc: string | null
}

export class NumberFormatRecord
  extends StyleRecord<NumberFormatValues>
  implements NumberFormatValues
{
  static readonly attrs = ['fc'] as const

  fc: string | null = null

  get attrs() {
    return NumberFormatRecord.attrs
  }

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
