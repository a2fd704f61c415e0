import { days1904 } from '#common/days.ts'
import { childElement, isElement, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { isOn } from './child-values.ts'
import { isDateFormat } from './number-shape.ts'

const caches: ReadonlySet<string> = new Set(['c:numCache', 'c:numLit'])
const ends: ReadonlySet<string> = new Set(['c:min', 'c:max'])

/** Gives a `c:chartSpace` whose days are counted from 1904, as some programs do, those that all others have. */
export function countFrom1900(space: XmlElement): XmlElement {
  return isOn(space, 'c:date1904') ? countDates(space) : space
}

function countDates(element: XmlElement): XmlElement {
  if (caches.has(element.name)) {
    const format = childElement(element, 'c:formatCode')
    return isDateFormat(format && ownText(format)) ? moveDays(element) : element
  }
  if (element.name === 'c:dateAx') return moveDays(element)
  return changeChildren(element, countDates)
}

function moveDays(element: XmlElement): XmlElement {
  if (element.name === 'c:v') {
    const day = Number(ownText(element))
    return Number.isFinite(day) ? { ...element, children: [String(day + days1904)] } : element
  }
  if (ends.has(element.name)) {
    const val = String(Number(element.attributes.val) + days1904)
    return { ...element, attributes: { ...element.attributes, val } }
  }
  return changeChildren(element, moveDays)
}

const changeChildren = (element: XmlElement, change: (child: XmlElement) => XmlElement) => ({
  ...element,
  children: element.children.map(child => (isElement(child) ? change(child) : child)),
})
