import type { PageSetupJson } from '../../document-json.ts'
import { pxFromTwips } from '../../drawing/units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { hasOn, wholeNumber } from '../property-values.ts'
import { distanceOf, fitMargins, roomBeside, type TextSide } from './page-margins.ts'
import { type ChapterNumber, readChapterNumber, readNumberFormat } from './page-number-format.ts'
import { paperOf, readPaper } from './paper.ts'
import { readTextGrid, type TextGrid } from './text-grid.ts'

/** The page that the whole document is laid out on. */
export interface PageSetup {
  readonly json: PageSetupJson
  /** px */
  readonly width: number
  readonly height: number
  readonly contentWidth: number
  readonly contentHeight: number
  readonly left: number
  readonly top: number
  /** where the pages are bound */
  readonly gutterSide: 'left' | 'top'
  /** px from the paper's edge */
  readonly header: number
  readonly footer: number
  /** the name of the number format that pages are numbered in, if not the usual one */
  readonly numberFormat?: string
  /** what stands before the number of each page, if anything */
  readonly chapterNumber?: ChapterNumber
  /** Every so many lines are numbered, on from page to page or anew on each. */
  readonly lineNumbers?: { readonly step: number; readonly goesOn: boolean }
  /** that of the section which all pages are like; others have their own */
  readonly grid: TextGrid
}

export function readPageSetup(section: XmlElement | undefined, hasGutterAtTop: boolean): PageSetup {
  const { name, isUsual, width, height, extra } = readPaper(section)
  const gutterSide = hasGutterAtTop ? 'top' : 'left'
  const beside = (side: TextSide) => roomBeside(side, section, { gutterSide })
  // Lines and pages must break where the file breaks them, so the margins take up the difference.
  const [left, right] = fitMargins(beside('left'), beside('right'), extra.width, width)
  const [top, bottom] = fitMargins(beside('top'), beside('bottom'), extra.height, height)
  return {
    json: {
      page_type: name,
      orientation: width > height ? 'landscape' : 'portrait',
      left: centimetres(left),
      top: centimetres(top),
      right: centimetres(right),
      bottom: centimetres(bottom),
      ...(!isUsual && { paper: paperOf(width, height) }),
    },
    width: pxFromTwips(width),
    height: pxFromTwips(height),
    contentWidth: pxFromTwips(width - left - right),
    contentHeight: pxFromTwips(height - top - bottom),
    left: pxFromTwips(left),
    top: pxFromTwips(top),
    gutterSide,
    header: distanceOf(section, 'header'),
    footer: distanceOf(section, 'footer'),
    numberFormat: readNumberFormat(section),
    chapterNumber: readChapterNumber(section),
    lineNumbers: readLineNumbers(section),
    grid: readTextGrid(section),
  }
}

export function hasCoverPage(section: XmlElement | undefined): boolean {
  return hasOn(section, 'w:titlePg')
}

function readLineNumbers(section: XmlElement | undefined): PageSetup['lineNumbers'] {
  const numbers = childElement(section, 'w:lnNumType')?.attributes
  const step = wholeNumber(numbers?.['w:countBy']) ?? 0
  const goesOn = /^(?:continuous|newSection)$/.test(numbers?.['w:restart'] ?? '')
  return step > 0 ? { step, goesOn } : undefined
}

/** Word processors reckon in whole ones: 1440 of their twips are then 2.54 cm. */
const twipsPerCm = 567

function centimetres(twips: number): number {
  return Math.round((twips / twipsPerCm) * 1000) / 1000
}
