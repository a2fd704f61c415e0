import type { Cursor } from './cursor.ts'

export interface TabStop {
  /** in 576 to the inch */
  readonly at: number
  /** a place in `tabTypes` of `paragraph-element.ts` */
  readonly type: number
}

export interface Numbering {
  /** a place in `numberSchemes` of `bullet-elements.ts` */
  readonly scheme: number
  /** the first number */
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
  /** by its number in the deck */
  readonly bulletFont?: number
  /** as `textColor` reads it */
  readonly bulletColor?: number
  /** percent of the text's, or negative points */
  readonly bulletSize?: number
  readonly numbering?: Numbering
  /** a place in `aligns` of `paragraph-element.ts` */
  readonly align?: number
  /** This and the spaces below are percent of a line, or negative lengths. */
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

/** Bits of the mask before a format: they say which fields follow. */
const field = {
  bulletFlags: 0xf,
  bulletFont: 0x10,
  bulletColor: 0x20,
  bulletSize: 0x40,
  bulletSign: 0x80,
  left: 0x100,
  first: 0x400,
  align: 0x800,
  lineSpacing: 0x1000,
  spaceBefore: 0x2000,
  spaceAfter: 0x4000,
  tabDistance: 0x8000,
  /** how letters of different sizes line up */
  letterLine: 0x1_0000,
  /** where lines may break */
  lineBreaks: 0xe_0000,
  tabs: 0x10_0000,
  readsLeft: 0x20_0000,
} as const

/** Reads what the mask at its beginning announces. The fields follow in the order of these lines, not of their bits. */
export function readParagraphFormat(cursor: Cursor): ParagraphFormat {
  const mask = cursor.u32()
  const found: Draft = {}
  if (mask & field.bulletFlags) {
    const flags = cursor.u16()
    for (const [bit, name] of bulletFlags) if (mask & bit) found[name] = (flags & bit) !== 0
  }
  if (mask & field.bulletSign) found.bulletSign = String.fromCharCode(cursor.u16())
  if (mask & field.bulletFont) found.bulletFont = cursor.u16()
  if (mask & field.bulletSize) found.bulletSize = cursor.i16()
  if (mask & field.bulletColor) found.bulletColor = cursor.u32()
  if (mask & field.align) found.align = cursor.u16()
  if (mask & field.lineSpacing) found.lineSpacing = cursor.i16()
  if (mask & field.spaceBefore) found.spaceBefore = cursor.i16()
  if (mask & field.spaceAfter) found.spaceAfter = cursor.i16()
  if (mask & field.left) found.left = cursor.i16()
  if (mask & field.first) found.first = cursor.i16()
  if (mask & field.tabDistance) found.tabDistance = cursor.u16()
  if (mask & field.tabs) found.tabs = readTabs(cursor)
  if (mask & field.letterLine) cursor.u16()
  if (mask & field.lineBreaks) cursor.u16()
  if (mask & field.readsLeft) found.readsLeft = cursor.u16() === 1
  return found
}

/** People set up to sixteen. More are no tab stops: the text is damaged. */
const maximalTabs = 100

export function readTabs(cursor: Cursor): TabStop[] {
  const count = cursor.u16()
  if (count > maximalTabs) throw new RangeError(`A paragraph has ${count} tab stops.`)
  return Array.from({ length: count }, () => ({ at: cursor.i16(), type: cursor.u16() }))
}
