import type { PageSectionJson } from '../../document-json.ts'
import { pxFromTwips } from '../../drawing/units.ts'
import { round } from '../../round.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Frame } from '../docx-source.ts'
import { roomBeside, type TextSide } from './page-margins.ts'
import type { PageSetup } from './page-setup.ts'
import { leastDifference } from './paper.ts'
import { comparePapers, readOwnPage } from './section-paper.ts'

/** Of a page's width or height: a section's margins that leave less to its text are taken for a mistake. */
const leastShare = 1 / 3

/**
 * The engine lays out all text between the side margins of the main section. That of a section with others, or with another
 * paper, stands as far from the paper's edges as there by indents, which may reach into the margins.
 */
export function frameOfSection(
  section: XmlElement | undefined,
  main: XmlElement | undefined,
  page: PageSetup,
): Pick<Frame, 'width' | 'margins'> {
  const usual = { width: page.contentWidth, margins: undefined }
  const own = readOwnPage(section, main, page)
  if (own) {
    const before = own.left - page.left
    const after = page.contentWidth - before - own.contentWidth
    return { width: own.contentWidth, margins: { top: 0, right: after, bottom: 0, left: before } }
  }
  if (section === main || comparePapers(section, main) !== 'same') return usual
  const left = differenceAt('left', section, main, page)
  const right = differenceAt('right', section, main, page)
  const width = page.contentWidth - left - right
  if ((left === 0 && right === 0) || width < leastShare * page.width) return usual
  return { width, margins: { top: 0, right, bottom: 0, left } }
}

/** The px above and below a section's text. Undefined where they are the main section's. */
export function marginsOfSection(
  section: XmlElement | undefined,
  main: XmlElement | undefined,
  page: PageSetup,
): PageSectionJson['margins'] {
  const own = readOwnPage(section, main, page)
  if (own) {
    return { top: round(own.top), bottom: round(own.height - own.top - own.contentHeight) }
  }
  if (section === main || comparePapers(section, main) !== 'same') return undefined
  const above = differenceAt('top', section, main, page)
  const below = differenceAt('bottom', section, main, page)
  const { top, height, contentHeight } = page
  if ((above === 0 && below === 0) || contentHeight - above - below < leastShare * height)
    return undefined
  const bottom = height - top - contentHeight
  return { top: round(Math.max(0, top + above)), bottom: round(Math.max(0, bottom + below)) }
}

/** px that the section leaves more beside its text than the main one */
function differenceAt(
  side: TextSide,
  section: XmlElement | undefined,
  main: XmlElement | undefined,
  page: PageSetup,
): number {
  const difference = pxFromTwips(roomBeside(side, section, page) - roomBeside(side, main, page))
  return Math.abs(difference) < leastDifference ? 0 : difference
}
