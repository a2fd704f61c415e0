import { drawnFont } from '#common/fonts/drawn-font.ts'
import { type FileFont, fileFonts } from '#common/fonts/file-fonts.ts'
import { findFont, fontKey } from '#common/fonts/font-table.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'

/**
 * Texts say which font their author saw where the one that they ask for was missing. They are drawn in that, also where the
 * other one is known: so their lines end where they did. They also say whose letters are all as wide as each other, as program
 * code needs them.
 */
export function replaceMissingFonts(fonts: readonly XmlElement[]): void {
  for (const font of fonts) {
    const name = font.attributes['w:name'] ?? ''
    const key = name.toLowerCase()
    if (!name || fileFonts.has(key)) continue
    const seen = findFont(name) ? findInsteadOf(name, font) : findSimilar(font)
    if (seen) fileFonts.set(key, inPlaceOf(seen))
  }
}

/** The font in which the file's author saw texts that ask for `name`. */
export const seenFont = (name: string | undefined): string | undefined =>
  name && (fileFonts.get(name.toLowerCase())?.seen ?? name)

/** Programs describe a font that they have by ten numbers, and one that they lack by zeros. */
const noDescription = /^0+$/

function findInsteadOf(name: string, font: XmlElement): string | undefined {
  const description = childElement(font, 'w:panose1')?.attributes['w:val'] ?? ''
  if (!noDescription.test(description) || !isOfLetters(name)) return undefined
  const seen = findNamed(font)
  // Many fonts have a second name, such as a Chinese one.
  return seen && fontKey(seen) !== fontKey(name) ? seen : undefined
}

function findSimilar(font: XmlElement): string | undefined {
  const isFixed = childElement(font, 'w:pitch')?.attributes['w:val'] === 'fixed'
  return findNamed(font) ?? (isFixed ? 'Courier New' : undefined)
}

function findNamed(font: XmlElement): string | undefined {
  const names = childElement(font, 'w:altName')?.attributes['w:val']?.split(',') ?? []
  return names.map(name => name.trim()).find(isOfLetters)
}

function isOfLetters(name: string): boolean {
  const kind = findFont(name)?.kind
  return kind !== undefined && kind !== 'signs'
}

function inPlaceOf(seen: string): FileFont {
  const { ascent, descent } = findFont(seen)!
  return { family: drawnFont(seen), ascent, descent, seen }
}
