import { maxBy, partition, sumBy } from 'es-toolkit'
import { rowAsBlocks, unreadBlocks } from '../../text-top.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue, wholeNumber } from '../property-values.ts'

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
  /** The one that most of the document belongs to: all pages have the size and the margins of one section. */
  readonly main: XmlElement | undefined
}

interface CountedSection {
  readonly properties: XmlElement
  readonly isLandscape: boolean
  readonly blocks: number
}

/** A section's properties stand at its end: in its last paragraph, and in the body for the last one. */
export function readSections(body: XmlElement): Sections {
  const all: CountedSection[] = []
  let blocks = 0
  const end = (properties: XmlElement) => {
    all.push({ properties, isLandscape: isLandscape(properties), blocks })
    blocks = 0
  }
  const visit = (parent: XmlElement) => {
    for (const child of elements(parent)) {
      if (child.name === 'w:sectPr') end(child)
      else if (child.name === unreadBlocks) blocks += Number(child.attributes.blocks)
      else if (blockWrappers.has(child.name)) visit(child)
      else if (child.name === 'w:p' || child.name === 'w:tbl') {
        blocks += child.name === 'w:tbl' ? child.children.length * rowAsBlocks : 1
        const section = descendant(child, 'w:pPr', 'w:sectPr')
        if (section) end(section)
      }
    }
  }
  visit(body)
  return { all: all.map(({ properties }) => properties), main: mainOf(all)?.properties }
}

const countBlocks = ({ blocks }: CountedSection): number => blocks

/** One long table on its side doesn't turn the pages of many shorter chapters. */
function mainOf(all: readonly CountedSection[]): CountedSection | undefined {
  const [landscape, portrait] = partition(all, section => section.isLandscape)
  const isUsuallyLandscape =
    portrait.length === 0 || sumBy(landscape, countBlocks) > sumBy(portrait, countBlocks)
  const usual = isUsuallyLandscape ? landscape : portrait
  return maxBy(usual, countBlocks)
}

function isLandscape(section: XmlElement): boolean {
  const size = childElement(section, 'w:pgSz')?.attributes
  return Number(size?.['w:w']) > Number(size?.['w:h'])
}

/** Whether a section begins on a new page. Where the paper is turned, it does so whatever it says. */
export function beginsPage({ all }: Sections, index: number): boolean {
  const [before, section] = [all[index - 1], all[index]]
  const type = propertyValue(section, 'w:type')
  if (type !== 'continuous' && type !== 'nextColumn') return true
  return (
    before !== undefined && section !== undefined && isLandscape(before) !== isLandscape(section)
  )
}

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

/** What the section's first page counts as, if it says so. */
export function firstNumber(section: XmlElement | undefined): number | undefined {
  return wholeNumber(childElement(section, 'w:pgNumType')?.attributes['w:start'])
}

/** Where the numbers go on, one of them is left out for a section that is to begin on the other side of the paper. */
export function firstSide(section: XmlElement | undefined): 'even' | 'odd' | undefined {
  const type = propertyValue(section, 'w:type')
  return type === 'evenPage' ? 'even' : type === 'oddPage' ? 'odd' : undefined
}
