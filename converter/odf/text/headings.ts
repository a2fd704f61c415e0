import { levelCount } from '../../docx/text-limits.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { namedStyle } from './named-style.ts'
import { headingStyle } from './usual-styles.ts'

/** Of lists and headings in modern texts, counted from 0 */
export const deepestLevel = levelCount - 1

/** The list of all headings */
export const outlineName = 'Outline'

/** Counted from 0; undefined for what is no heading. */
export function headingLevel({ name, attributes }: XmlElement): number | undefined {
  if (name !== 'text:h') return undefined
  const level = Number(attributes['text:outline-level'] ?? 1) || 1
  return Math.min(Math.max(level, 1) - 1, deepestLevel)
}

/** The style that a paragraph names, or that office programs give it. */
export function styleOf(element: XmlElement): string {
  const level = headingLevel(element)
  return (
    element.attributes['text:style-name'] ??
    (level === undefined ? 'Standard' : headingStyle(level))
  )
}

/** Whether a heading with this style, which stands in no other list, has the number of its level. */
export function hasHeadingNumber(style: string | undefined, styles: OdfStyles): boolean {
  const list = styles.attributeOf('paragraph', style, 'style:list-style-name')
  if (list !== undefined) return list === outlineName
  // A style that is made from one for headings has a number only if it names another level than that.
  const levelOf = (name: string) =>
    styles.attributeOf('paragraph', name, 'style:default-outline-level') || undefined
  const [own, ...parents] = styles.withParents('paragraph', namedStyle(style, styles)).map(levelOf)
  return parents.every(level => level === undefined || (own !== undefined && own !== level))
}
