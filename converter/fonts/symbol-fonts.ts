import { findFont } from '#common/fonts/font-table.ts'
import { signsOf } from '#common/fonts/signs-of.ts'
import { findOpenSign } from './open-signs.ts'

/*
 * Fonts that draw signs in the places of letters. Elsewhere than on the author's computer the font is
 * missing, and a bullet would show as a letter or an empty box: the signs become Unicode characters.
 */

export function isSymbolFont(font: string | undefined): boolean {
  return font !== undefined && findFont(font)?.kind === 'signs'
}

/** Fonts of open office programs, which have their signs at the places of Unicode, and no letters. */
export const isOpenSymbolFont = (font: string | undefined): boolean =>
  /^(?:star|open)symbol$/i.test(font ?? '')

/** Symbol, the most used of these fonts, has Greek letters and mathematical signs as Times New Roman has them. */
export function hasGreekLetters(font: string): boolean {
  return signsOf(font) === signsOf('Symbol')
}

/** `text` as a symbol font shows it. Its characters may also stand in the private range at U+F000. */
export function symbolText(font: string, text: string): string {
  const table = signsOf(font)
  let result = ''
  for (const character of text) {
    const code = character.charCodeAt(0)
    const index = (code >= 0xf000 && code < 0xf100 ? code - 0xf000 : code) - 0x20
    // U+007F to U+009F
    const isControl = index >= 0x5f && index < 0x80
    const sign = table?.[index]
    if (sign && sign !== ' ') result += sign
    else if (openSign.test(character)) result += findOpenSign(character) ?? missingSign
    else if (!movedLetter.test(character)) result += character
    // What the font's own makers left out shows as any other missing sign. So does what would be a control character.
    else if (index > 0 && (table || isControl)) result += missingSign
    // Without a table the private range is letters that a font has moved there.
    else result += String.fromCharCode(code - 0xf000)
  }
  return result
}

/** Only the private range is signs of `font`: the letters around them have a font of their own. */
export const withSigns = (text: string, font: string): string =>
  text.replace(/[\uF020-\uF0FF]+/g, signs => symbolText(font, signs))

const missingSign = '•'

const openSign = /[\ue000-\uefff]/

const movedLetter = /[\uf020-\uf0ff]/

/**
 * What a run shows where its font is missing. `font` is undefined for one that isn't known to draw signs, such as one for bar
 * codes, whose letters are there to be read. Of its private characters, only letters and dots are replaced: the others could
 * be any sign.
 */
export function writtenSigns(font: string | undefined, text: string): string {
  if (font) return symbolText(font, text)
  return text.replace(/[\uf020-\uf07e\uf0b7]+/g, signs => symbolText('', signs))
}
