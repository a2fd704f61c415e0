import { makeElement } from '../../../xml/make-element.ts'
import { childElement, elements, isElement, type XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'

/** Letters that stand on a line instead of filling their shape. */
const isOnLine = (type = '') => type.endsWith('-curve') && /arch|circle/.test(type)

/** Whether a shape lends its letters its form and paint, and isn't seen itself. `geometry` is `draw:enhanced-geometry`. */
export const isLettering = (geometry: XmlElement | undefined): boolean =>
  geometry?.attributes['draw:text-path'] === 'true'

/** What a line has above and below its letters, in heights of these. */
const lineSpace = 0.3

/** The letters alone are as high as their shape. */
export const roomForLetters = (place: Place): Place => ({
  ...place,
  y: place.y - lineSpace * place.height,
  height: (1 + 2 * lineSpace) * place.height,
})

/** `body` is `p:txBody`, `paint` what the shape would be filled with, or else the colour of its line. */
export function makeLettering(
  body: XmlElement,
  paint: XmlElement,
  geometry: XmlElement | undefined,
): XmlElement {
  const form = isOnLine(geometry?.attributes['draw:type']) ? 'textArchUp' : 'textPlain'
  return replaceChildren(body, child => {
    if (child.name === 'a:p') return paintParagraph(child, paint)
    if (child.name !== 'a:bodyPr') return child
    const room = { lIns: 0, tIns: 0, rIns: 0, bIns: 0, wrap: 'none', anchor: 'ctr' }
    return makeElement(child.name, { ...child.attributes, ...room }, [
      makeElement('a:prstTxWarp', { prst: form }),
    ])
  })
}

function paintParagraph(paragraph: XmlElement, paint: XmlElement): XmlElement {
  return replaceChildren(paragraph, child => {
    if (child.name === 'a:pPr') {
      return makeElement(child.name, { ...child.attributes, algn: 'ctr' }, child.children)
    }
    const look = childElement(child, 'a:rPr')
    if (!look) return child
    const others = elements(look).filter(({ name }) => !/Fill$/.test(name))
    const painted = makeElement(look.name, look.attributes, [paint, ...others])
    return replaceChildren(child, part => (part === look ? painted : part))
  })
}

const replaceChildren = (
  parent: XmlElement,
  replace: (child: XmlElement) => XmlElement,
): XmlElement => ({
  ...parent,
  children: parent.children.map(child => (isElement(child) ? replace(child) : child)),
})
