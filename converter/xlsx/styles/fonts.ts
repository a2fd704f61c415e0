import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { type FontJson, usualSize } from './cell-format.ts'
import type { SheetColors } from './sheet-colors.ts'

/** Browsers look for some milliseconds for each font that they don't have. */
const mostFontNames = 100

/** Fonts of further names look as the default one. */
export function withFewNames(fonts: readonly FontJson[]): readonly FontJson[] {
  const names = new Set<string>()
  return fonts.map(font => {
    if (!font.n || names.has(font.n)) return font
    if (names.size < mostFontNames) {
      names.add(font.n)
      return font
    }
    const { n: _, ...unnamed } = font
    return unnamed
  })
}

/**
 * Raised and lowered texts, about as office programs draw them: how large they are, and how far above the line, as shares
 * of the size that the font has otherwise.
 */
const raisedFonts: ReadonlyMap<string, { readonly size: number; readonly rise: number }> = new Map([
  ['superscript', { size: 0.65, rise: 0.35 }],
  ['subscript', { size: 0.65, rise: -0.1 }],
])

export function readFont(font: XmlElement, colors: SheetColors): FontJson {
  const valueIn = (name: string) => childElement(font, name)?.attributes.val
  const isOn = (name: string) => {
    const flag = childElement(font, name)
    return flag !== undefined && !/^(?:0|false|none)$/.test(flag.attributes.val ?? '')
  }
  const name = valueIn('s:name') ?? valueIn('s:rFont')
  const raised = raisedFonts.get(valueIn('s:vertAlign') ?? '')
  const fullSize = Number(valueIn('s:sz')) || (raised ? usualSize : 0)
  const size = fullSize * (raised?.size ?? 1)
  const color = colors.readIn(font, 's:color')
  return {
    ...(name && { n: name }),
    ...(size > 0 && { sz: size }),
    ...(isOn('s:b') && { b: true }),
    ...(isOn('s:i') && { i: true }),
    ...(isOn('s:strike') && { s: true }),
    ...(isOn('s:u') && { u: true }),
    ...(color && { c: color.slice(1) }),
    ...(raised && { r: fullSize * raised.rise }),
  }
}
