import { usualTextSize } from '../../../drawing/usual-text-size.ts'
import { fitText } from '../../../fitting/fit-text.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { replaceChildren } from '../../../xml/replace-children.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'
import { isInStandIn, readWritten, roomIn, setWritten } from './written-text.ts'

/** Some frames shrink their text until it fits, but files don't tell by how much. `body` is `p:txBody`. */
export function shrinkText(body: XmlElement, place: Place): XmlElement {
  const settings = childElement(body, 'a:bodyPr')
  const room = roomIn(body, place)
  if (!settings || !room) return body
  const written = readWritten(body)
  const { letters } = fitText(
    {
      fit: 'shrinks',
      hasStandIn: isInStandIn(body),
      set: tightness => ({ ...setWritten(written, room.width, tightness.letters), ...tightness }),
    },
    room,
  )
  if (letters === 1) return body
  // Says that the text is shrunk already: 100 % of the sizes that it has now.
  const fit = makeElement('a:normAutofit', { fontScale: 100_000 })
  const children = scaleText(body, letters).children.map(child =>
    child === settings ? { ...settings, children: [...settings.children, fit] } : child,
  )
  return { ...body, children }
}

/** Changes the size of all letters, and of the spaces between paragraphs. `body` is `p:txBody` or `wps:txbx`. */
export function scaleText(body: XmlElement, scale: number): XmlElement {
  return replaceChildren(body, child => resize(child, scale))
}

function resize(element: XmlElement, scale: number): XmlElement {
  const { name, attributes } = element
  if (name === 'a:spcPts') {
    return makeElement(name, { val: Math.round(Number(attributes.val) * scale) })
  }
  if (wordSizes.has(name)) {
    return makeElement(name, { 'w:val': Math.round(Number(attributes['w:val']) * scale) })
  }
  if (runLooks.has(name)) {
    const sz = String(Math.round(Number(attributes.sz ?? usualTextSize * 100) * scale))
    return { ...element, attributes: { ...attributes, sz } }
  }
  return resizedParts.has(name) ? scaleText(element, scale) : element
}

const runLooks = new Set(['a:rPr', 'a:endParaRPr'])
/** Shapes in text documents hold paragraphs of these (`w:p`) instead of `a:p`. */
const wordSizes = new Set(['w:sz', 'w:szCs'])
const resizedParts = new Set([
  ...['a:p', 'a:pPr', 'a:spcBef', 'a:spcAft', 'a:r', 'a:br', 'a:fld'],
  ...['w:txbxContent', 'w:p', 'w:pPr', 'w:r', 'w:rPr'],
])
