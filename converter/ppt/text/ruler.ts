import type { BinaryView } from '../../container/binary-view.ts'
import { Cursor } from './cursor.ts'
import { type ParagraphFormat, readTabs, type TabStop } from './paragraph-format.ts'

/** What holds for all paragraphs of a text, by their level. Lengths are in 576 to the inch. */
export interface Ruler {
  readonly tabs?: readonly TabStop[]
  readonly tabDistance?: number
  readonly indents?: readonly Pick<ParagraphFormat, 'left' | 'first'>[]
}

/** in which the paragraphs of a text may stand */
export const levelCount = 5
/** Bits of the mask before a ruler: they say which fields follow. */
const field = { tabDistance: 0x1, usedLevels: 0x2, tabs: 0x4 } as const
const firstLeftBit = 0x8
const firstIndentBit = 0x100

export function readRuler(content: BinaryView): Ruler {
  const cursor = new Cursor(content)
  const mask = cursor.u32()
  if (mask & field.usedLevels) cursor.u16()
  const tabDistance = mask & field.tabDistance ? cursor.u16() : undefined
  const tabs = mask & field.tabs ? readTabs(cursor) : undefined
  const indents = Array.from({ length: levelCount }, (_, level) => ({
    ...(mask & (firstLeftBit << level) && { left: cursor.i16() }),
    ...(mask & (firstIndentBit << level) && { first: cursor.i16() }),
  }))
  return { ...(tabs && { tabs }), ...(tabDistance && { tabDistance }), indents }
}

/** The format that the ruler gives to paragraphs of a level. */
export function rulerFormat({ tabs, tabDistance, indents }: Ruler, level: number): ParagraphFormat {
  return {
    ...indents?.[level],
    ...(tabs?.length && { tabs }),
    ...(tabDistance && { tabDistance }),
  }
}
