import { twipsFromPx } from '../../drawing/units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../property-values.ts'
import { type PageSetup, readPageSetup } from './page-setup.ts'

/** px; nobody sees less */
export const leastDifference = 2

/** Whether its pages are wider than high. */
export function isLandscape(section: XmlElement | undefined): boolean {
  const size = childElement(section, 'w:pgSz')?.attributes
  return Number(size?.['w:w']) > Number(size?.['w:h'])
}

/**
 * Programs round the sizes of papers in their own ways. Undefined where a section says none: then only one that is
 * turned is surely another.
 */
export function hasSamePaper(
  one: XmlElement | undefined,
  other: XmlElement | undefined,
): boolean | undefined {
  const [size, otherSize] = [one, other].map(each => childElement(each, 'w:pgSz')?.attributes)
  if (!one || !other) return undefined
  if (!size || !otherSize) return isLandscape(one) === isLandscape(other) ? undefined : false
  return ['w:w', 'w:h'].every(side => {
    const difference = (readTwips(size[side]) ?? 0) - (readTwips(otherSize[side]) ?? 0)
    return Math.abs(difference) < twipsFromPx(leastDifference)
  })
}

/** That of a section whose pages are larger or smaller than the main section's, `page`. */
export function readOwnPage(
  section: XmlElement | undefined,
  main: XmlElement | undefined,
  page: PageSetup,
): PageSetup | undefined {
  if (hasSamePaper(section, main) !== false) return undefined
  return readPageSetup(section, page.gutterSide === 'top')
}

/**
 * The page on which drawings, headers and footers of the section are placed. They count from the main section's left
 * margin, as all text of the document does.
 */
export function pageOfSection(
  section: XmlElement | undefined,
  main: XmlElement | undefined,
  page: PageSetup,
): PageSetup {
  const own = readOwnPage(section, main, page)
  return own ? { ...own, left: page.left } : page
}
