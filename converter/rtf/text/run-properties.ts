/*
 * Turns the stored look of characters into one `w:rPr` element. It first settles which set of
 * letters holds, plain, East Asian or right-to-left, and then writes font, size and switches from
 * the merged result. Fonts and colours are numbers until here, and are looked up in the two
 * tables, which must have been read before.
 */
import { languageOfNumber } from '../../in-capitals.ts'
import { property } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeBorder } from './border.ts'
import type { CharacterFormat } from './character-format.ts'
import type { FontTable } from './font-table.ts'
import { makeGround } from './ground.ts'

/** half points, where a text says nothing */
const usualSize = 24

export function makeRunProperties(
  stored: CharacterFormat,
  fonts: FontTable,
  colors: readonly (string | undefined)[],
): XmlElement {
  // East Asian goes before right-to-left. With `fs24`, `rtlch`, `afs32` the size is 32, and after
  // `ltrch` it is 24 again. Where nothing special is stored, the spread below adds nothing.
  const letters = stored.isAsian ? stored.asian : stored.isRightToLeft && stored.rightToLeft
  const format: CharacterFormat = { ...stored, ...letters }
  const { font = fonts.usual, size = usualSize, underline, position, spacing } = format
  // Entry 0 is looked up like any other, unlike in `makeGround`. If it is empty, no colour is
  // written.
  const { color = 0, underlineColor = 0 } = format
  const name = fonts.nameOf(font)
  // Leaves out only undefined: a raise of 0 is still written.
  const valued = (element: string, value: string | number | undefined) =>
    value === undefined ? undefined : property(element, value)
  // Three states: absent writes nothing, while false writes 0.
  const switched = (element: string, isOn: boolean | undefined) =>
    isOn === undefined ? undefined : property(element, isOn ? 1 : 0)
  return makeElement('w:rPr', {}, [
    name === undefined ? undefined : makeFonts(name),
    switched('w:b', format.isBold),
    switched('w:bCs', format.isBold),
    switched('w:i', format.isItalic),
    switched('w:iCs', format.isItalic),
    switched('w:strike', format.isStruck),
    switched('w:vanish', format.isHidden),
    switched('w:caps', format.hasCapitals),
    switched('w:smallCaps', format.hasSmallCapitals),
    switched('w:outline', format.isOutlined),
    switched('w:shadow', format.hasShadow),
    switched('w:emboss', format.isEmbossed),
    switched('w:imprint', format.isEngraved),
    switched('w:rtl', format.isRightToLeft || undefined),
    valued('w:sz', size),
    valued('w:szCs', size),
    underline === undefined
      ? undefined
      : makeElement('w:u', { 'w:val': underline, 'w:color': colors[underlineColor] }),
    valued('w:em', format.emphasis),
    valued('w:vertAlign', position),
    valued('w:position', format.raise),
    valued('w:w', format.stretch),
    valued('w:spacing', spacing),
    valued('w:kern', format.kerning),
    valued('w:color', colors[color]),
    valued('w:lang', format.language === undefined ? undefined : languageOfNumber(format.language)),
    format.frame && makeBorder('w:bdr', format.frame, colors),
    makeGround(format, colors),
  ])
}

/**
 * One name for all four ranges of letters, because the font was already chosen for the kind of
 * text.
 */
export function makeFonts(name: string): XmlElement {
  return makeElement('w:rFonts', {
    'w:ascii': name,
    'w:hAnsi': name,
    'w:eastAsia': name,
    'w:cs': name,
  })
}
