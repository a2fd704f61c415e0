import { childElement, elements, ownText, type XmlElement } from '../xml/xml-element.ts'

/*
 * What a file says of the parts of an equation: their properties, and the signs that they consist of.
 */

export type FractionKind = 'bar' | 'noBar' | 'skw' | 'lin'

export function fractionKind(fraction: XmlElement): FractionKind {
  const type = propertyOf(fraction, 'm:type')
  return type === 'noBar' || type === 'skw' || type === 'lin' ? type : 'bar'
}

/** The value of one of an element's own properties; empty where it is there without one. */
export function propertyOf(element: XmlElement, name: string): string | undefined {
  const property = childElement(childElement(element, `${element.name}Pr`), name)
  return property && (property.attributes['m:val'] ?? '')
}

/** Whether a property is on, as it is without a value. */
export function hasOn(element: XmlElement, name: string): boolean {
  return !isOff(propertyOf(element, name) ?? 'off')
}

/** Whether a part is only there to keep its room free (`m:phant`). */
export function isUnseen(element: XmlElement): boolean {
  return element.name === 'm:phant' && isOff(propertyOf(element, 'm:show') ?? 'on')
}

export const isOff = (value: string) => value === '0' || value === 'off' || value === 'false'

/** Marks such as that of "x\u2032", which fonts have as small and high as they belong. */
export const isPrimes = (index: XmlElement): boolean =>
  /^['\u2032-\u2034\u2057]+$/.test(signsOf(index) ?? '')

/** What stands in a part that consists of plain runs. */
export function signsOf(part: XmlElement | undefined): string | undefined {
  const runs = (part ? elements(part) : []).filter(({ name }) => !name.endsWith('Pr'))
  if (!runs.every(({ name }) => name === 'm:r')) return undefined
  return runs.map(run => ownText(childElement(run, 'm:t') ?? run)).join('')
}
