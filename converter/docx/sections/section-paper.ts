import type { XmlElement } from '../../xml/xml-element.ts'
import { type PageSetup, readPageSetup } from './page-setup.ts'
import { isSameLength, readPaperSize } from './paper.ts'

/** Whether its pages are wider than high. */
export function isLandscape(section: XmlElement | undefined): boolean {
  const size = readPaperSize(section)
  return size !== undefined && size.width > size.height
}

/**
 * Whether two sections have the same paper, as far as they say it. Where only one says its size, the other's surely differs if
 * one of them is landscape.
 */
export function comparePapers(
  one: XmlElement | undefined,
  other: XmlElement | undefined,
): 'same' | 'different' | 'unknown' {
  if (!one || !other) return 'unknown'
  const [size, otherSize] = [readPaperSize(one), readPaperSize(other)]
  if (!size && !otherSize) return 'same'
  if (!size || !otherSize) return isLandscape(one) === isLandscape(other) ? 'unknown' : 'different'
  const areEqual =
    isSameLength(size.width, otherSize.width) && isSameLength(size.height, otherSize.height)
  return areEqual ? 'same' : 'different'
}

/** The page of a section with another paper than the main one, whose page is `page`. Undefined for the same paper. */
export function readOwnPage(
  section: XmlElement | undefined,
  main: XmlElement | undefined,
  page: PageSetup,
): PageSetup | undefined {
  if (comparePapers(section, main) !== 'different') return undefined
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
