/*
 * Turns a font record into a `FontRecord`, and offers a plain font of the same shape. The fields
 * are read in the order in which they are stored, as each read moves the record on.
 */
import { ptFromTwips } from '../drawing/units.ts'
import { isBoldWeight } from '../is-bold-weight.ts'
import type { RecordReader } from './record-reader.ts'

export interface FontRecord {
  readonly name: string
  /** pt */
  readonly size: number
  /**
   * The number as stored, not yet looked up as a colour.
   */
  readonly color: number
  readonly isBold: boolean
  readonly isItalic: boolean
  readonly isStruck: boolean
  /** 1 above the others, 2 below them */
  readonly position: number
  readonly isUnderlined: boolean
}

/** of a font: the system's */
const automaticColor = 0x7fff
/**
 * Bits of the flags: 10 would set both.
 */
const fontFlag = { italic: 2, struck: 8 } as const

export const plainFont: FontRecord = {
  name: 'Arial',
  size: 10,
  color: automaticColor,
  isBold: false,
  isItalic: false,
  isStruck: false,
  position: 0,
  isUnderlined: false,
}

export function readFont(record: RecordReader): FontRecord {
  // 200 twips give 10 pt.
  const size = ptFromTwips(record.u16())
  const flags = record.u16()
  const color = record.u16()
  const weight = record.u16()
  const position = record.u16()
  // Kinds of underline aren't told apart.
  const isUnderlined = record.u8() !== 0
  // the font's family and character set, and an unused byte
  record.skip(3)
  // The name comes last: its length byte is read first, then that many characters.
  return {
    name: record.text(record.u8()),
    size,
    color,
    isBold: isBoldWeight(weight),
    isItalic: (flags & fontFlag.italic) !== 0,
    isStruck: (flags & fontFlag.struck) !== 0,
    position,
    isUnderlined,
  }
}
