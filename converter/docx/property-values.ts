import { pointsPerUnit } from '#common/css-units.ts'
import { pxFromTwips } from '../drawing/units.ts'
import { round } from '../round.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'

/** The `w:val` of a child element, which is how most properties are written. */
export function propertyValue(parent: XmlElement | undefined, name: string): string | undefined {
  return childElement(parent, name)?.attributes['w:val']
}

/** A property without a value is on. */
export const isOn = (property: XmlElement): boolean => !isOff(property.attributes['w:val'])

/** "none" is how underlines (`w:u`) say it. */
export function isOff(value: string | undefined): boolean {
  return value === '0' || value === 'false' || value === 'off' || value === 'none'
}

export function hasOn(parent: XmlElement | undefined, name: string): boolean {
  const property = childElement(parent, name)
  return property !== undefined && isOn(property)
}

export function wholeNumber(text: string | undefined): number | undefined {
  if (text === undefined) return undefined
  const number = Number.parseInt(text, 10)
  return Number.isSafeInteger(number) ? number : undefined
}

/** Twentieths of a point. No page is larger than 22 inches; ten times as much leaves room for any honest value. */
const longest = 10 * 22 * 1440

/** Twentieths of a point; newer files may write a unit instead, of which "pi" is a pica. */
export function readTwips(text: string | undefined): number | undefined {
  const [, number, unit = ''] = /^\s*([+-]?[\d.]+)([a-z]*)\s*$/.exec(text ?? '') ?? []
  const points = pointsPerUnit.get(unit === 'pi' ? 'pc' : unit) ?? Number.NaN
  const twips = Number(number) * (unit === '' ? 1 : 20 * points)
  return Number.isFinite(twips) ? Math.max(-longest, Math.min(longest, twips)) : undefined
}

/** A length in CSS pixels. */
export function readPx(text: string | undefined): number | undefined {
  const twips = readTwips(text)
  return twips === undefined ? undefined : round(pxFromTwips(twips))
}

/** The record without its undefined members, so that it can be laid over another one. */
export function defined<T extends object>(record: T): T {
  const result = { ...record }
  for (const key of Object.keys(result) as (keyof T)[]) {
    if (result[key] === undefined) delete result[key]
  }
  return result
}
