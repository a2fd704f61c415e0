import { elements } from '../../xml/xml-element.ts'
import type { Sections } from './sections.ts'

export type PageKind = 'cover' | 'even' | 'normal'

const kindNames = new Map<string, PageKind>([
  ['first', 'cover'],
  ['even', 'even'],
  ['default', 'normal'],
])

export type DecorationType = 'header' | 'footer'

/** By the kind of page, the relationship ids of the headers or footers of each section. */
export function referencesIn(
  { all }: Sections,
  type: DecorationType,
): readonly ReadonlyMap<PageKind, string>[] {
  // One that a section doesn't name is the earlier section's.
  let references: ReadonlyMap<PageKind, string> = new Map()
  return all.map(section => {
    const own = elements(section).flatMap(({ name, attributes }) => {
      const kind = kindNames.get(attributes['w:type'] ?? 'default')
      const id = attributes['r:id']
      return name === `w:${type}Reference` && kind && id ? [[kind, id] as const] : []
    })
    references = own.length > 0 ? new Map([...references, ...own]) : references
    return references
  })
}
