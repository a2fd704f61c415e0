import type { XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'

export const findPage = (master: string | undefined, styles: OdfStyles) =>
  styles.find('style:master-page', master) ?? styles.find('style:master-page', 'Standard')

export const layoutOf = (page: XmlElement | undefined): string | undefined =>
  page?.attributes['style:page-layout-name']

/** The size, the margins and the ground of a master's pages, and what else their layout says */
export const pageLook = (page: XmlElement | undefined, styles: OdfStyles): Properties =>
  styles.propertiesOf('style:page-layout', layoutOf(page))

/** A title page names the master of the pages that follow it. Undefined where they have the same layout. */
export function masterAfterTitle(
  master: string | undefined,
  styles: OdfStyles,
): string | undefined {
  const title = findPage(master, styles)
  const name = title?.attributes['style:next-style-name']
  const next = styles.find('style:master-page', name)
  return next && layoutOf(next) !== layoutOf(title) ? name : undefined
}

/** The masters of a section's pages: the first one may be a title with a master of its own. */
export interface SectionPages {
  readonly first: XmlElement | undefined
  readonly others: XmlElement | undefined
  /** the one whose layout counts for all of them: modern sections have one size and one set of margins */
  readonly sized: XmlElement | undefined
}

/** `isAlone`: the section has a single page. */
export function findPages(
  master: string | undefined,
  styles: OdfStyles,
  isAlone: boolean,
): SectionPages {
  const nextOf = (page: XmlElement | undefined) =>
    styles.find('style:master-page', page?.attributes['style:next-style-name'])
  const first = findPage(master, styles)
  const others = nextOf(first) ?? first
  // Left and right pages may take turns. Then only the first of them is there for certain.
  const takesTurns = nextOf(others) === first
  return { first, others, sized: isAlone || takesTurns ? first : others }
}
