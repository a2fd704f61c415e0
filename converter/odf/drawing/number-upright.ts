import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { Place } from './place.ts'

/** radians by which half a turn may be rounded */
const slack = 0.01

const oval = /^draw:(?:circle|ellipse)$/

/**
 * A page's number never stands on its head. Its circle looks the same after half a turn, which some programs leave in files
 * without what turns the number back.
 */
export function withNumberUpright(element: XmlElement, place: Place): Place {
  const isOnHead = Math.abs(Math.abs(place.turn) - Math.PI) < slack
  if (!isOnHead || !oval.test(element.name) || element.attributes['draw:kind']) return place
  return hasPageNumber(element) ? { ...place, turn: 0 } : place
}

const hasPageNumber = (parent: XmlElement): boolean =>
  elements(parent).some(child => child.name === 'text:page-number' || hasPageNumber(child))
