import { traditionalChinese } from '../../traditional-chinese.ts'

/** Fonts of one language, with serifs and without. */
export interface EastAsianFonts {
  readonly serif: string
  readonly sans: string
}

/**
 * What text gets whose styles name no font for it, or one that has none of its letters. Browsers by themselves take these
 * from any font that has them: commas come out tiny, and Chinese letters in the form of Japanese ones.
 */
export function usualEastAsianFonts(language = ''): EastAsianFonts | undefined {
  if (traditionalChinese.test(language)) {
    return { serif: 'PMingLiU', sans: 'Microsoft JhengHei' }
  }
  return eastAsianFonts.get(language.slice(0, 2).toLowerCase())
}

const eastAsianFonts: ReadonlyMap<string, EastAsianFonts> = new Map([
  ['zh', { serif: 'SimSun', sans: 'SimHei' }],
  ['ja', { serif: 'MS Mincho', sans: 'MS Gothic' }],
  ['ko', { serif: 'Batang', sans: 'Dotum' }],
])
