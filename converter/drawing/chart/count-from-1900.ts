/*
 * Rewrites a chart whose days count from 1904 by adding `days1904` to its stored dates, to the
 * ends of its date axes and to the places where other axes cross these. It walks down from the
 * chart space and goes no deeper than the caches, where numbers without a date format stay as they
 * are.
 */
import { days1904 } from '#common/days.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { childValue, isOn } from './child-values.ts'
import { isDateFormat } from './number-shape.ts'

const caches: ReadonlySet<string> = new Set(['c:numCache', 'c:numLit'])
const ends: ReadonlySet<string> = new Set(['c:min', 'c:max'])

/** Some programs count days from 1904: rewrites a `c:chartSpace` of theirs to the usual days from 1900. */
export function countFrom1900(space: XmlElement): XmlElement {
  return isOn(space, 'c:date1904') ? countDates(space) : space
}

function countDates(element: XmlElement): XmlElement {
  if (caches.has(element.name)) {
    const format = childElement(element, 'c:formatCode')
    return isDateFormat(format && ownText(format)) ? replaceChildren(element, movePoint) : element
  }
  // Axes are siblings, so the ids of those that count days are gathered before a child is
  // rewritten: an axis may come before the one it crosses.
  const axes = elements(element)
    .filter(countsDays)
    .map(axis => childValue(axis, 'c:axId'))
  return replaceChildren(element, child => {
    const counted = countsDays(child) ? replaceChildren(child, moveEnds) : countDates(child)
    // `c:crossesAt` is a place on the crossed axis, not on the one that holds it: an axis of plain
    // numbers that crosses dates at 100 gets 100 + `days1904`, while its own ends stay.
    const crossed = childValue(child, 'c:crossAx')
    return crossed !== undefined && axes.includes(crossed)
      ? replaceChildren(counted, part => (part.name === 'c:crossesAt' ? moveValue(part) : part))
      : counted
  })
}

/** Whether it is an axis of dates, or one of numbers that are shown as such. */
const countsDays = (element: XmlElement): boolean =>
  element.name === 'c:dateAx' ||
  (element.name === 'c:valAx' &&
    isDateFormat(childElement(element, 'c:numFmt')?.attributes.formatCode))

const movePoint = (element: XmlElement): XmlElement => {
  if (element.name !== 'c:v') return replaceChildren(element, movePoint)
  const day = Number(ownText(element))
  // Texts that are no numbers, such as #N/A, stay as they are.
  return Number.isFinite(day) ? { ...element, children: [String(day + days1904)] } : element
}

const moveEnds = (part: XmlElement): XmlElement =>
  part.name === 'c:scaling'
    ? replaceChildren(part, end => (ends.has(end.name) ? moveValue(end) : end))
    : part

const moveValue = (element: XmlElement): XmlElement => {
  const val = String(Number(element.attributes.val) + days1904)
  return { ...element, attributes: { ...element.attributes, val } }
}
