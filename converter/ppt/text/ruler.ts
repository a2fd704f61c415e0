import type { BinaryView } from '../../container/binary-view.ts'
import { Cursor } from './cursor.ts'
import { type ParagraphFormat, readTabs, type TabStop } from './paragraph-format.ts'

/** What holds for all paragraphs of a text, by their level. */
export interface Ruler {
  readonly tabs?: readonly TabStop[]
  readonly tabDistance?: number
  readonly indents?: readonly Pick<ParagraphFormat, 'left' | 'first'>[]
}

const levelCount = 5
const firstLeftBit = 0x8
const firstIndentBit = 0x100

export function readRuler(content: BinaryView): Ruler {
  const cursor = new Cursor(content)
  const mask = cursor.u32()
  if (mask & 0x2) cursor.u16() // the number of levels
  const tabDistance = mask & 0x1 ? cursor.u16() : undefined
  const tabs = mask & 0x4 ? readTabs(cursor) : undefined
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
