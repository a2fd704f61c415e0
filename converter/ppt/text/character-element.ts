/*
 * Writes a character format as attributes for size and style, followed by its colour and fonts.
 * What the format leaves undefined stays undefined here, so that it is not mistaken for a set
 * value.
 */
import { solidFill } from '../../drawing/color/solid-fill.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { CharacterFormat } from './character-format.ts'
import { type LookSource, textColor } from './text-color.ts'

/** `a:rPr`, or another element with the same content. */
export function characterElement(
  name: string,
  format: CharacterFormat,
  source: LookSource,
  others: readonly (XmlElement | undefined)[] = [],
): XmlElement {
  // False becomes 0, which switches bold off, unlike undefined.
  const flag = (value: boolean | undefined) => (value === undefined ? undefined : Number(value))
  // Fonts are stored as indexes into the source's list; an unknown one gives no element.
  const face = (element: string, font: number | undefined) => {
    const typeface = font === undefined ? undefined : source.fonts[font]
    return typeface ? makeElement(element, { typeface }) : undefined
  }
  const color = format.color === undefined ? undefined : textColor(format.color, source)
  // A size of 18 becomes 1800 and a raise of 30 becomes 30000; a negative raise lowers the text.
  return makeElement(
    name,
    {
      sz: format.size === undefined ? undefined : format.size * 100,
      b: flag(format.bold),
      i: flag(format.italic),
      u: format.underline === undefined ? undefined : format.underline ? 'sng' : 'none',
      baseline: format.raise === undefined ? undefined : format.raise * 1000,
    },
    [
      color === undefined ? undefined : solidFill(color),
      face('a:latin', format.font),
      face('a:ea', format.eastAsianFont),
      face('a:sym', format.symbolFont),
      ...others,
    ],
  )
}
