import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { Frame } from '../docx-source.ts'
import { marginOf, type PageSetup } from './page-setup.ts'

/** px; nobody sees less */
const leastDifference = 2

/**
 * All pages have the margins of the main section. The text of one with others stands as far from the paper's edges as
 * there, by indents, which may reach into the margins.
 */
export function frameOfSection(
  frame: Frame,
  section: XmlElement | undefined,
  main: XmlElement | undefined,
  page: PageSetup,
): Frame {
  const usual = { ...frame, width: page.contentWidth, margins: undefined }
  if (section === main || !hasSamePaper(section, main)) return usual
  const [left, right] = (['left', 'right'] as const).map(side => {
    const difference = (marginOf(section, side) - marginOf(main, side)) / 15
    return Math.abs(difference) < leastDifference ? 0 : difference
  }) as [number, number]
  const width = page.contentWidth - left - right
  if ((left === 0 && right === 0) || width < page.width / 3) return usual
  return { ...frame, width, margins: { top: 0, right, bottom: 0, left } }
}

/** Programs round the sizes of papers in their own ways. */
function hasSamePaper(section: XmlElement | undefined, main: XmlElement | undefined): boolean {
  const [one, other] = [section, main].map(each => childElement(each, 'w:pgSz')?.attributes)
  return ['w:w', 'w:h'].every(side => {
    const difference = Number(one?.[side] ?? 0) - Number(other?.[side] ?? 0)
    return Math.abs(difference) < leastDifference * 15
  })
}
