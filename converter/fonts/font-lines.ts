import { fileFonts } from '#common/fonts/file-fonts.ts'
import type { FontFigures, OtherScript } from '#common/fonts/font-figures.ts'
import { findFont } from '#common/fonts/font-table.ts'
import '#common/fonts/script-fonts.ts'

/*
 * How high lines of single spacing are, in terms of their font's size. Most word processors leave three tenths more between
 * lines in fonts that are made for East Asian letters, whatever is written in them, half of it above the letters and half
 * below. They add the gap that other fonts ask for, which drawings don't.
 */

const eastAsianShare = 1.3
const eastAsianScripts: ReadonlySet<OtherScript | undefined> = new Set(['zh', 'tw', 'ja', 'ko'])

/** of fonts that nothing is known of */
const usualFactor = 1.2

/** What the program that wrote a text puts between its lines. */
export interface LineHabits {
  /** the gap that their font asks for */
  readonly hasLineGaps: boolean
  /** more than that in fonts for East Asian letters */
  readonly partsEastAsianLines: boolean
}

/** How high a line of a text in this font is */
export function lineFactor(name: string, habits: LineHabits): number {
  const font = findFont(name)
  const solid = solidLineFactor(name)
  if (habits.partsEastAsianLines && isEastAsian(font)) return eastAsianShare * solid
  return habits.hasLineGaps ? solid + (font?.gap ?? 0) / 1000 : solid
}

/** How high a line in a drawing is: without the gap that the font asks for */
export function solidLineFactor(name: string): number {
  const font = findFont(name) ?? fileFonts.get(name.toLowerCase())
  return font ? (font.ascent + font.descent) / 1000 : usualFactor
}

/** How high a line of East Asian letters in a text is. Where the font has none, others as high as usual take their place. */
export function eastAsianLineFactor(name: string, habits: LineHabits): number {
  const isAsHighAsUsual = habits.partsEastAsianLines && !isEastAsian(findFont(name))
  return isAsHighAsUsual ? eastAsianShare : lineFactor(name, habits)
}

/** Like `eastAsianLineFactor`, where nothing names a font for such letters: the fonts that systems have for that are all about as high. */
export const unnamedLineFactor = (habits: LineHabits): number =>
  lineFactor('Microsoft YaHei', habits)

export const isEastAsian = (
  font: FontFigures | undefined,
): font is FontFigures & Required<Pick<FontFigures, 'other'>> =>
  eastAsianScripts.has(font?.other?.script)
