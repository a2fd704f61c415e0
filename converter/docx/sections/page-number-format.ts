import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { wholeNumber } from '../property-values.ts'

/** The number of the heading that a page is in, as in "2-1" */
export interface ChapterNumber {
  /** of the heading, from 0 */
  readonly level: number
  readonly separator: string
}

/** The name of the format that a section's pages are numbered in. */
export function readNumberFormat(section: XmlElement | undefined): string | undefined {
  return childElement(section, 'w:pgNumType')?.attributes['w:fmt']
}

const separators: ReadonlyMap<string | undefined, string> = new Map([
  ['period', '.'],
  ['colon', ':'],
  ['emDash', '\u2014'],
  ['enDash', '\u2013'],
])

/** Undefined where the numbers of the pages count through the whole text. */
export function readChapterNumber(section: XmlElement | undefined): ChapterNumber | undefined {
  const numbers = childElement(section, 'w:pgNumType')?.attributes
  const heading = wholeNumber(numbers?.['w:chapStyle']) ?? 0
  if (heading < 1 || heading > 9) return undefined
  return { level: heading - 1, separator: separators.get(numbers?.['w:chapSep']) ?? '-' }
}
