import { drawnFont } from '#common/fonts/drawn-font.ts'
import { type FileFont, fileFonts } from '#common/fonts/file-fonts.ts'
import { findFont } from '#common/fonts/font-table.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { lineFactor } from './font-lines.ts'

/**
 * Texts say which font their author saw where the one that they ask for was missing. What nobody knows anything of is
 * drawn in that, in lines that are as high. They also say whose letters are all as wide as each other, as program code needs
 * them.
 */
export function replaceUnknownFonts(fonts: readonly XmlElement[]): void {
  for (const font of fonts) {
    const name = font.attributes['w:name'] ?? ''
    const key = name.toLowerCase()
    if (!name || findFont(name) || fileFonts.has(key)) continue
    const others = childElement(font, 'w:altName')?.attributes['w:val']?.split(',') ?? []
    const isFixed = childElement(font, 'w:pitch')?.attributes['w:val'] === 'fixed'
    const usual = isFixed ? ['Courier New'] : []
    const seen = [...others.map(other => other.trim()), ...usual].find(isOfLetters)
    if (seen) fileFonts.set(key, inPlaceOf(seen))
  }
}

function isOfLetters(name: string): boolean {
  const kind = findFont(name)?.kind
  return kind !== undefined && kind !== 'signs'
}

function inPlaceOf(name: string): FileFont {
  const { descent } = findFont(name)!
  return { family: drawnFont(name), ascent: 1000 * lineFactor(name) - descent, descent }
}
