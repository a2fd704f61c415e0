import type { XmlElement } from '../../xml/xml-element.ts'

/** The more important a rule of a sheet, the less is its number. Without a priority, its place in the file counts. */
export function orderOf(rule: XmlElement, place: number): number {
  return Number(rule.attributes.priority) || place
}
