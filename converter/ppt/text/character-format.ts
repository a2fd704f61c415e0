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
  readonly color?: number
  /** percent of its height above the line */
  readonly raise?: number
  /** of the paragraph's numbering among those of its text */
  readonly extension?: number
}

type Draft = { -readonly [K in keyof CharacterFormat]: CharacterFormat[K] }

const styleFlags = [
  [0x1, 'bold'],
  [0x2, 'italic'],
  [0x4, 'underline'],
  [0x10, 'shadow'],
] as const

/** Reads what the mask at its begin announces. */
export function readCharacterFormat(cursor: Cursor): CharacterFormat {
  const mask = cursor.u32()
  const found: Draft = {}
  if (mask & 0xffff) {
    const flags = cursor.u16()
    for (const [bit, name] of styleFlags) if (mask & bit) found[name] = (flags & bit) !== 0
    if (mask & 0x3c00) found.extension = (flags >> 10) & 15
  }
  if (mask & 0x1_0000) found.font = cursor.u16()
  if (mask & 0x20_0000) found.eastAsianFont = cursor.u16()
  if (mask & 0x40_0000) cursor.u16() // for letters of the Western character set alone
  if (mask & 0x80_0000) found.symbolFont = cursor.u16()
  if (mask & 0x2_0000) found.size = cursor.u16()
  if (mask & 0x4_0000) found.color = cursor.u32()
  if (mask & 0x8_0000) found.raise = cursor.i16()
  return found
}
