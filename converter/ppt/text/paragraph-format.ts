import type { Cursor } from './cursor.ts'

/** Lengths are in 576 to the inch. */
export interface TabStop {
  readonly at: number
  readonly type: number
}

export interface Numbering {
  readonly scheme: number
  readonly start: number
}

/** What a style or a paragraph says of itself. Lengths are in 576 to the inch. */
export interface ParagraphFormat {
  readonly hasBullet?: boolean
  /** Without these, a bullet looks like the text. */
  readonly hasBulletFont?: boolean
  readonly hasBulletColor?: boolean
  readonly hasBulletSize?: boolean
  readonly bulletSign?: string
  readonly bulletFont?: number
  readonly bulletColor?: number
  /** percent of the text's, or negative points */
  readonly bulletSize?: number
  readonly numbering?: Numbering
  readonly align?: number
  /** percent, or negative lengths */
  readonly lineSpacing?: number
  readonly spaceBefore?: number
  readonly spaceAfter?: number
  /** where the text begins, and where its first line does */
  readonly left?: number
  readonly first?: number
  readonly tabs?: readonly TabStop[]
  /** from one to the next of the usual tab stops, which follow them */
  readonly tabDistance?: number
  readonly readsLeft?: boolean
}

type Draft = { -readonly [K in keyof ParagraphFormat]: ParagraphFormat[K] }

const bulletFlags = [
  [0x1, 'hasBullet'],
  [0x2, 'hasBulletFont'],
  [0x4, 'hasBulletColor'],
  [0x8, 'hasBulletSize'],
] as const

/** Reads what the mask at its begin announces. */
export function readParagraphFormat(cursor: Cursor): ParagraphFormat {
  const mask = cursor.u32()
  const found: Draft = {}
  if (mask & 0xf) {
    const flags = cursor.u16()
    for (const [bit, name] of bulletFlags) if (mask & bit) found[name] = (flags & bit) !== 0
  }
  if (mask & 0x80) found.bulletSign = String.fromCharCode(cursor.u16())
  if (mask & 0x10) found.bulletFont = cursor.u16()
  if (mask & 0x40) found.bulletSize = cursor.i16()
  if (mask & 0x20) found.bulletColor = cursor.u32()
  if (mask & 0x800) found.align = cursor.u16()
  if (mask & 0x1000) found.lineSpacing = cursor.i16()
  if (mask & 0x2000) found.spaceBefore = cursor.i16()
  if (mask & 0x4000) found.spaceAfter = cursor.i16()
  if (mask & 0x100) found.left = cursor.i16()
  if (mask & 0x400) found.first = cursor.i16()
  if (mask & 0x8000) found.tabDistance = cursor.u16()
  if (mask & 0x10_0000) found.tabs = readTabs(cursor)
  if (mask & 0x1_0000) cursor.u16() // how letters of different sizes line up
  if (mask & 0xe_0000) cursor.u16() // where lines may break
  if (mask & 0x20_0000) found.readsLeft = cursor.u16() === 1
  return found
}

/** People set up to sixteen. More are no tab stops: the text is damaged. */
const maximalTabs = 100

export function readTabs(cursor: Cursor): TabStop[] {
  const count = cursor.u16()
  if (count > maximalTabs) throw new RangeError(`A paragraph has ${count} tab stops.`)
  return Array.from({ length: count }, () => ({ at: cursor.i16(), type: cursor.u16() }))
}
