import { maxBy, partition, sumBy } from 'es-toolkit'
import { rowAsBlocks, unreadBlocks } from '../../text-dividers.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { hasOn, propertyValue, wholeNumber } from '../property-values.ts'
import { comparePapers, isLandscape } from './section-paper.ts'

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
  /** The one that the usual pages belong to: the engine lays out all text between its side margins. */
  readonly main: XmlElement | undefined
  /** those after which the paper is another one */
  readonly paperEnds: ReadonlySet<XmlElement>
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
      // Of a large text, only the start may be there: such an element says how many blocks it stands for.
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
  const sections = all.map(({ properties }) => properties)
  const changes = sections.filter(
    (section, at) => comparePapers(section, sections[at + 1]) === 'different',
  )
  return { all: sections, main: mainOf(all)?.properties, paperEnds: new Set(changes) }
}

const countBlocks = ({ blocks }: CountedSection): number => blocks

/** More of a text than this is nearly all of it: the rest may be a cover. */
const mostOfText = 0.8

/**
 * The view fits the main section's pages, and shows wider ones as wide as these. So portrait pages would be smaller than
 * they could be beside landscape ones, which are the usual ones only where there are hardly any others.
 */
function mainOf(all: readonly CountedSection[]): CountedSection | undefined {
  const [landscape, portrait] = partition(all, section => section.isLandscape)
  const isUsuallyLandscape =
    portrait.length === 0 || sumBy(landscape, countBlocks) > mostOfText * sumBy(all, countBlocks)
  const usual = isUsuallyLandscape ? landscape : portrait
  return maxBy(usual, countBlocks)
}

/** Whether a section begins on a new page. With another paper, it does so whatever it says. */
export function beginsPage(sections: Sections, index: number): boolean {
  const [before, section] = [sections.all[index - 1], sections.all[index]]
  const type = propertyValue(section, 'w:type')
  if (type === 'nextColumn') return !beginsColumn(sections, index)
  return type !== 'continuous' || comparePapers(before, section) === 'different'
}

/** Whether a section goes on in the next column of the one before. Without such columns, it begins a page. */
export function beginsColumn({ all }: Sections, index: number): boolean {
  const [before, section] = [all[index - 1], all[index]]
  if (!before || propertyValue(section, 'w:type') !== 'nextColumn') return false
  const [count, countBefore] = [section, before].map(
    each => childElement(each, 'w:cols')?.attributes['w:num'] ?? '1',
  )
  return (
    count !== '1' &&
    count === countBefore &&
    hasOn(section, 'w:bidi') === hasOn(before, 'w:bidi') &&
    comparePapers(before, section) !== 'different'
  )
}

/** The blocks of `parent`, which may be many, in parts that have one paper each. */
export function* partsByPaper(
  parent: XmlElement,
  { paperEnds }: Pick<Sections, 'paperEnds'>,
): Iterable<XmlElement> {
  if (paperEnds.size === 0) {
    yield parent
    return
  }
  const blocks = elements(parent)
  let start = 0
  for (const [at, block] of blocks.entries()) {
    const end = block.name === 'w:p' ? descendant(block, 'w:pPr', 'w:sectPr') : undefined
    if (!end || !paperEnds.has(end)) continue
    yield { ...parent, children: blocks.slice(start, at + 1) }
    start = at + 1
  }
  yield { ...parent, children: blocks.slice(start) }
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
