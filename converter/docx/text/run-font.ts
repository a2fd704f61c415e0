import { pxFromPt } from '#common/css-units.ts'
import { drawnEastAsianFont, drawnFont, fontLike } from '#common/fonts/drawn-font.ts'
import { fileFonts } from '#common/fonts/file-fonts.ts'
import { findFont } from '#common/fonts/font-table.ts'
import type { LetterFit } from '#common/text/measuring/letter-fit.ts'
import type { MarkJson } from '../../document-json.ts'
import { arabicFont } from '../../fonts/arabic-font.ts'
import { type LineHabits, lineFactor } from '../../fonts/font-lines.ts'
import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import type { EastAsianFonts } from '../styles/east-asian-fonts.ts'
import type { RunProperties } from '../styles/run-properties.ts'

/** The font and size that a paragraph's text has without any marks of its own. */
export interface BaseFont {
  /** pt */
  readonly size: number
  readonly family: MarkJson
}

/** pt, and the font, of texts in files that name none */
const defaultSize = 10

const defaultFont = 'Times New Roman'

export function baseFontOf(run: RunProperties, usual: EastAsianFonts | undefined): BaseFont {
  return { size: sizeOf(run), family: familyMark(run, usual) }
}

export function lineHeightOf(run: RunProperties, habits: LineHabits): number {
  return pxFromPt(sizeOf(run)) * lineFactor(fontOf(run), habits)
}

/** pt, also halves of one */
export function sizeOf(run: RunProperties): number {
  const size = (run.complex ? (run.complexSize ?? run.size) : run.size) ?? defaultSize
  return Math.max(1, size)
}

export function fontOf(run: RunProperties): string {
  const font = run.complex ? (run.complexFont ?? run.latinFont) : run.latinFont
  return font && !isSymbolFont(font) ? font : defaultFont
}

export function familyMark(run: RunProperties, usual: EastAsianFonts | undefined): MarkJson {
  const value = fontOf(run)
  const mark: MarkJson = {
    _: 'font_family',
    value: run.complex ? arabicFont(value) : drawnFont(value),
    eastAsia: fontOfEastAsianLetters(run.eastAsiaFont || value, usual),
    complexScript: drawnFont(run.complexFont || value),
  }
  if (run.fontHint === 'eastAsia') mark.hint = 'eastAsia'
  mark.fit = letterFitOf(run)
  return mark
}

function letterFitOf(run: RunProperties): LetterFit {
  const { kernedFrom = 0, ligatures } = run
  if (ligatures) return 'joined'
  return kernedFrom > 0 && sizeOf(run) >= kernedFrom ? 'kerned' : 'apart'
}

/** Programs that know but one font for a text name Latin ones for its Chinese letters, too. */
function fontOfEastAsianLetters(font: string, usual: EastAsianFonts | undefined): string {
  const drawn = drawnEastAsianFont(font)
  const figures = findFont(font)
  // A font that is at hand without being known may well have them.
  const mayHaveLetters = !figures && (drawn === font || fileFonts.has(font.toLowerCase()))
  // `other` tells of the script that a font is made for beside the Latin one.
  if (!usual || figures?.other || mayHaveLetters) return drawn
  return drawnEastAsianFont(fontLike(font) === 'Times New Roman' ? usual.serif : usual.sans)
}

export function sameFamily(a: MarkJson, b: MarkJson): boolean {
  return (
    a.value === b.value &&
    a.eastAsia === b.eastAsia &&
    a.complexScript === b.complexScript &&
    a.hint === b.hint &&
    a.fit === b.fit
  )
}
