import { fileFonts } from '#common/fonts/file-fonts.ts'
import type { FontFigures, OtherScript } from '#common/fonts/font-figures.ts'
import { findFont } from '#common/fonts/font-table.ts'
import '#common/fonts/script-fonts.ts'

/*
 * How high lines of single spacing are, in terms of their font's size. Word processors leave three tenths more between lines
 * in fonts that are made for East Asian letters, whatever is written in them, half of it above the letters and half below.
 * They add the gap that other fonts ask for, which drawings don't.
 */

const eastAsianShare = 1.3
const eastAsianScripts: ReadonlySet<OtherScript | undefined> = new Set(['zh', 'tw', 'ja', 'ko'])

/** of fonts that nothing is known of */
const usualFactor = 1.2

/** in texts */
export function lineFactor(name: string): number {
  const font = findFont(name)
  return gaplessLineFactor(name) + (isEastAsian(font) ? 0 : (font?.gap ?? 0) / 1000)
}

/** in texts that leave out the gap which fonts ask for */
export function gaplessLineFactor(name: string): number {
  const solid = solidLineFactor(name)
  return isEastAsian(findFont(name)) ? eastAsianShare * solid : solid
}

/** in drawings */
export function solidLineFactor(name: string): number {
  const font = findFont(name) ?? fileFonts.get(name.toLowerCase())
  return font ? (font.ascent + font.descent) / 1000 : usualFactor
}

/** in texts, for East Asian letters: where the font has none, others as high as usual take their place */
export function eastAsianLineFactor(name: string): number {
  return isEastAsian(findFont(name)) ? lineFactor(name) : eastAsianShare
}

/** Like `eastAsianLineFactor`, where nothing names a font for such letters: the fonts that systems have for that are all about as high. */
export const unnamedLineFactor = (): number => lineFactor('Microsoft YaHei')

export const isEastAsian = (
  font: FontFigures | undefined,
): font is FontFigures & Required<Pick<FontFigures, 'other'>> =>
  eastAsianScripts.has(font?.other?.script)
