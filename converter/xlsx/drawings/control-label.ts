import { escapeXml } from '#common/markup/escape-xml.ts'
import { ptFromTwips } from '../../drawing/units.ts'
import { namedFamily } from '../../fonts/named-family.ts'
import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'

/** The words of a control as markup, each part in its own font. */
export function readLabel(shape: XmlElement): string {
  const text = childElement(shape, 'v:textbox')
  return text ? writeParts(text).trim() : ''
}

function writeParts(parent: XmlElement): string {
  return parent.children
    .map(child => {
      if (!isElement(child)) return escapeXml(child.replace(/\s+/g, ' '))
      if (child.name === 'br') return '<br/>'
      const content = writeParts(child)
      if (child.name === 'b') return `<b>${content}</b>`
      return child.name === 'font' ? `<span style="${fontStyle(child)}">${content}</span>` : content
    })
    .join('')
}

/** pt; letters are always smaller: spreadsheet programs allow up to 409 */
const tooLarge = 500

/** Sizes are in twentieths of a point. */
function fontStyle({ attributes: { face = '', size, color = '' } }: XmlElement): string {
  const points = ptFromTwips(Number(size))
  return (
    (face && `font-family:${namedFamily(face)}sans-serif;`) +
    (points > 0 && points < tooLarge ? `font-size:${points}pt;` : '') +
    (/^#[\da-f]{3,6}$/i.test(color) ? `color:${color};` : '')
  )
}
