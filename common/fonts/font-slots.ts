import { isLowSurrogate } from '../text/code-points.ts'
import { iterateGraphemes } from '../text/graphemes.ts'

/** Which of a text's three fonts a character takes. */
export type FontSlot = 'latin' | 'eastAsia' | 'complexScript'

export interface FontSlotOptions {
  /** "eastAsia" gives that font the characters that Latin and East Asian text share */
  readonly hint?: string
  /** language tags: one for all, or one a slot, of which only the East Asian one counts */
  readonly lang?: string | Readonly<Partial<Record<FontSlot, string>>>
  /** gives all characters the font for complex scripts */
  readonly preferCs?: boolean
}

type Classifier = (options: FontSlotOptions, codePoint: number) => boolean

const never: Classifier = () => false
const always: Classifier = () => true
const byHint = ({ hint }: FontSlotOptions): boolean => hint === 'eastAsia'
const byChineseHint = (options: FontSlotOptions): boolean => byHint(options) && isChinese(options)

/** Signs of Latin-1 that East Asian fonts have too, and letters that spell Chinese. */
const sharedSigns = /[¡¤§¨ª\u00ad¯-´¶-º¼-¿×÷]/
const pinyinLetters = /[àáè-êìíòóùúü]/

const latin1: Classifier = (options, codePoint) => {
  if (!byHint(options)) return false
  const character = String.fromCodePoint(codePoint)
  return sharedSigns.test(character) || (isChinese(options) && pinyinLetters.test(character))
}

/**
 * Whether a character takes the East Asian font, by ranges in ascending order; it doesn't between them. Word processors go by
 * these, so files count on them.
 */
const ranges: readonly (readonly [from: number, to: number, isEastAsian: Classifier])[] = [
  [0x0000, 0x007f, never],
  [0x00a0, 0x00ff, latin1],
  [0x0100, 0x02af, byChineseHint],
  [0x02b0, 0x03cf, byHint],
  [0x0400, 0x04ff, byHint],
  [0x1100, 0x11ff, always],
  [0x1e00, 0x1eff, byChineseHint],
  [0x2000, 0x27bf, byHint],
  [0x2e80, 0x2eff, byHint],
  [0x2f00, 0x2fdf, always],
  [0x2ff0, 0x319f, always],
  [0x3200, 0x4dbf, always],
  [0x4e00, 0x9faf, always],
  [0xa000, 0xa4cf, always],
  [0xac00, 0xd7af, always],
  [0xd800, 0xdfff, always],
  [0xe000, 0xf8ff, byHint],
  [0xf900, 0xfaff, always],
  [0xfb00, 0xfb1c, byHint],
  [0xfe30, 0xfe6f, always],
  [0xff00, 0xffef, always],
  [0x20000, 0x2ffff, always],
]

export function classifyCodePoint(codePoint: number, options: FontSlotOptions = {}): FontSlot {
  if (options.preferCs) return 'complexScript'
  for (const [from, to, isEastAsian] of ranges) {
    if (codePoint < from) return 'latin'
    if (codePoint <= to) return isEastAsian(options, codePoint) ? 'eastAsia' : 'latin'
  }
  return 'latin'
}

function isChinese({ lang }: FontSlotOptions): boolean {
  const tag = typeof lang === 'string' ? lang : lang?.eastAsia
  return tag?.startsWith('zh') ?? false
}

/** A piece of text that is drawn in one font. */
export interface FontChunk {
  readonly text: string
  readonly font: string
}

/** Cuts a text where its font changes, but never what a reader sees as one character. */
export function splitByFont(
  text: string,
  fonts: Readonly<Record<FontSlot, string>>,
  options: FontSlotOptions,
): FontChunk[] {
  if (!text) return []
  const fontAt = (index: number) => fonts[classifyCodePoint(text.codePointAt(index)!, options)]
  const first = fontAt(0)
  const isWhole = fonts.latin === fonts.eastAsia || hasOneFont(text, fontAt)
  if (isWhole) return [{ text, font: first }]

  const chunks: FontChunk[] = []
  let start = 0
  let font = first
  for (const { index } of iterateGraphemes(text)) {
    const next = fontAt(index)
    if (next === font) continue
    chunks.push({ text: text.slice(start, index), font })
    start = index
    font = next
  }
  chunks.push({ text: text.slice(start), font })
  return chunks
}

/** Most texts are in one script, and finding the characters as readers see them takes its time. */
function hasOneFont(text: string, fontAt: (index: number) => string): boolean {
  const first = fontAt(0)
  for (let i = 1; i < text.length; i++) {
    if (!isLowSurrogate(text.charCodeAt(i)) && fontAt(i) !== first) return false
  }
  return true
}
