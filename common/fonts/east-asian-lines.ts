/*
 * Office programs leave three tenths of their height more between lines of East Asian letters, and some of these fonts
 * are higher than their letters. All factors are in terms of the font's size.
 */

const usualFactor = 1.3

const highFonts: readonly (readonly [names: RegExp, factor: number])[] = [
  [/yahei|雅黑/i, 1.72],
  [/jhenghei|正黑/i, 1.73],
  [/meiryo|メイリオ/i, 1.95],
  [/^yu ?(?:gothic|mincho)|^游/i, 1.67],
  [/malgun|맑은/i, 1.73],
]

/** Of those that systems have for texts in which nothing names a font for such letters */
export const unnamedLineFactor = 1.72

/** How high a line of single spacing is. */
export function eastAsianLineFactor(font: string): number {
  return highFonts.find(([names]) => names.test(font))?.[1] ?? usualFactor
}

/** How far its letters stand above the middle of such a line: only this font has most of its room below them. */
export const eastAsianRaise = (font: string): number => (/meiryo|メイリオ/i.test(font) ? 0.145 : 0)
