import { isOpenSymbolFont, isSymbolFont } from './symbol-fonts.ts'

interface SolidSign {
  /** how wide the sign is in usual fonts, as a share of their size */
  readonly width: number
  /** how much wider it is in symbol fonts */
  readonly scale: number
}

/** Signs of symbol fonts that are larger than those of usual fonts, which stand in for them. */
const solidSigns: ReadonlyMap<string, SolidSign> = new Map([
  ['•', { width: 0.27, scale: 1.33 }],
  ['▪', { width: 0.25, scale: 1.33 }],
  ['●', { width: 0.43, scale: 1.4 }],
  ['■', { width: 0.48, scale: 1.2 }],
])

/** How much wider a sign is in its font than the one that is drawn, as a share of its size. */
export function missingWidth(font: string | undefined, text: string): number {
  const sign = solidSignOf(font, text.trim())
  return sign ? sign.width * (sign.scale - 1) : 0
}

/** What is known of a sign of this font that is larger than the one that is drawn */
export function solidSignOf(font: string | undefined, sign: string): SolidSign | undefined {
  if (!isSymbolFont(font)) return undefined
  // The small dot of open office programs is the usual one.
  return sign === '•' && isOpenSymbolFont(font) ? undefined : solidSigns.get(sign)
}
