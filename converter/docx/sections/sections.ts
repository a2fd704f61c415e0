import { unreadBlocks } from '../../text-top.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue, wholeNumber } from '../property-values.ts'
import { hasCoverPage } from './page-setup.ts'

/** Elements that hold blocks without being one. */
export const blockWrappers = new Set([
  'w:sdt',
  'w:sdtContent',
  'w:customXml',
  'w:ins',
  'w:moveTo',
  'mc:AlternateContent',
  'mc:Choice',
])

export interface Sections {
  /** Their properties (`w:sectPr`), in order. */
  readonly all: readonly XmlElement[]
  /** The one that most of the document belongs to: all pages can only look like those of one section. */
  readonly main: XmlElement | undefined
  /** how many blocks each has */
  readonly sizes: readonly number[]
}

/** A section's properties stand at its end: in its last paragraph, and in the body for the last one. */
export function readSections(body: XmlElement): Sections {
  const all: XmlElement[] = []
  const sizes: number[] = []
  let main: XmlElement | undefined
  let mostBlocks = -1
  let blocks = 0
  const end = (section: XmlElement) => {
    all.push(section)
    sizes.push(blocks)
    if (blocks > mostBlocks) {
      main = section
      mostBlocks = blocks
    }
    blocks = 0
  }
  const visit = (parent: XmlElement) => {
    for (const child of elements(parent)) {
      if (child.name === 'w:sectPr') end(child)
      else if (child.name === unreadBlocks) blocks += Number(child.attributes.blocks)
      else if (blockWrappers.has(child.name)) visit(child)
      else if (child.name === 'w:p' || child.name === 'w:tbl') {
        blocks += child.name === 'w:tbl' ? child.children.length : 1
        const section = descendant(child, 'w:pPr', 'w:sectPr')
        if (section) end(section)
      }
    }
  }
  visit(body)
  return { all, main, sizes }
}

/** Whether a section begins on a new page. */
export function beginsPage(section: XmlElement | undefined): boolean {
  const type = propertyValue(section, 'w:type')
  return type !== 'continuous' && type !== 'nextColumn'
}

export type PageKind = 'cover' | 'even' | 'normal'

const kindNames = new Map<string, PageKind>([
  ['first', 'cover'],
  ['even', 'even'],
  ['default', 'normal'],
])

type Decoration = 'w:headerReference' | 'w:footerReference'

/** The relationship ids of the headers or footers that the document's pages show, by the kind of page. */
export function decorationsOf(
  { all, main }: Sections,
  element: Decoration,
): ReadonlyMap<PageKind, string> {
  const references = referencesOf(all, main, element)
  const [first] = all
  if (first === main) return references
  // The first page may belong to a section of its own, such as a title page.
  const kind = hasCoverPage(first) ? 'cover' : 'normal'
  const cover = referencesOf(all, first, element).get(kind)
  if (cover === undefined) references.delete('cover')
  else references.set('cover', cover)
  return references
}

/** By the relationship ids of the headers or footers of one kind, how much of the document has each: 0 to 1. */
export function decorationShares(
  { all, sizes }: Sections,
  element: Decoration,
  kind: PageKind,
): ReadonlyMap<string, number> {
  const total = sizes.reduce((sum, size) => sum + size, 0) || 1
  const shares = new Map<string, number>()
  let id: string | undefined
  for (const [index, section] of all.entries()) {
    id = ownReferences(section, element).get(kind) ?? id
    if (id !== undefined) shares.set(id, (shares.get(id) ?? 0) + sizes[index]! / total)
  }
  return shares
}

/** One that a section doesn't name is the earlier section's. */
function referencesOf(
  all: readonly XmlElement[],
  last: XmlElement | undefined,
  element: Decoration,
): Map<PageKind, string> {
  const references = new Map<PageKind, string>()
  for (const section of all) {
    for (const [kind, id] of ownReferences(section, element)) references.set(kind, id)
    if (section === last) break
  }
  return references
}

function ownReferences(section: XmlElement, element: Decoration): Map<PageKind, string> {
  const references = new Map<PageKind, string>()
  for (const { name, attributes } of elements(section)) {
    const kind = kindNames.get(attributes['w:type'] ?? 'default')
    const id = attributes['r:id']
    if (name === element && kind && id) references.set(kind, id)
  }
  return references
}

/** What the document's first page counts as, so that the numbers are right where most of its text is. */
export function firstPageNumber({ all, main }: Sections): number {
  const startOf = (section: XmlElement | undefined) =>
    wholeNumber(childElement(section, 'w:pgNumType')?.attributes['w:start'])
  const [first] = all
  const start = first === main ? undefined : startOf(main)
  // What stands apart before the main section is a title page.
  return start === undefined ? (startOf(first) ?? 1) : Math.max(0, start - 1)
}
