import type { Cursor } from './cursor.ts'

/** What a style or a stretch of text says of its characters. */
export interface CharacterFormat {
  readonly bold?: boolean
  readonly italic?: boolean
  readonly underline?: boolean
  readonly shadow?: boolean
  /** by number */
  readonly font?: number
  readonly eastAsianFont?: number
  readonly symbolFont?: number
  /** pt */
  readonly size?: number
  /** as `textColor` reads it */
  readonly color?: number
  /** percent of its height above the line */
  readonly raise?: number
  /** of the paragraph: its place in what `readNumberings` gives for the text */
  readonly numbering?: number
}

type Draft = { -readonly [K in keyof CharacterFormat]: CharacterFormat[K] }

const styleFlags = [
  [0x1, 'bold'],
  [0x2, 'italic'],
  [0x4, 'underline'],
  [0x10, 'shadow'],
] as const

/** Bits of the mask before a format: they say which fields follow. */
const field = {
  styleFlags: 0xffff,
  numbering: 0x3c00,
  font: 0x1_0000,
  size: 0x2_0000,
  color: 0x4_0000,
  raise: 0x8_0000,
  eastAsianFont: 0x20_0000,
  /** for letters of the Western character set alone */
  westernFont: 0x40_0000,
  symbolFont: 0x80_0000,
} as const

/** The place of the numbering stands above the ten lowest bits of the flags. */
const numberingShift = 10

/** Reads what the mask at its beginning announces. */
export function readCharacterFormat(cursor: Cursor): CharacterFormat {
  const mask = cursor.u32()
  const found: Draft = {}
  if (mask & field.styleFlags) {
    const flags = cursor.u16()
    for (const [bit, name] of styleFlags) if (mask & bit) found[name] = (flags & bit) !== 0
    if (mask & field.numbering) found.numbering = (flags & field.numbering) >> numberingShift
  }
  if (mask & field.font) found.font = cursor.u16()
  if (mask & field.eastAsianFont) found.eastAsianFont = cursor.u16()
  if (mask & field.westernFont) cursor.u16()
  if (mask & field.symbolFont) found.symbolFont = cursor.u16()
  if (mask & field.size) found.size = cursor.u16()
  if (mask & field.color) found.color = cursor.u32()
  if (mask & field.raise) found.raise = cursor.i16()
  return found
}
