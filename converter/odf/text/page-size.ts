import { roomOfLine } from '../borders.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'
import { findPage, pageLook } from './page-masters.ts'

/* All lengths are 1/20 pt. */

/** 2 cm */
export const usualMargin = 1134

/** That of A4 paper, as is the height. */
export const usualWidth = 11_906
export const usualHeight = 16_838

export const ownMargin = (side: string, page: Properties) =>
  readTwips(sideOf(page, 'fo:margin', side)) ?? usualMargin

const usualPage = (styles: OdfStyles): Properties => pageLook(findPage(undefined, styles), styles)

/** Of the text's usual pages */
export const pageWidth = (styles: OdfStyles): number =>
  readTwips(usualPage(styles).get('fo:page-width')) ?? usualWidth

/** Of the text's usual pages */
export const pageHeight = (styles: OdfStyles): number =>
  readTwips(usualPage(styles).get('fo:page-height')) ?? usualHeight

/** Between the margins of the text's usual pages */
export function textWidth(styles: OdfStyles): number {
  const page = usualPage(styles)
  return pageWidth(styles) - readMargin('left', page) - readMargin('right', page)
}

/** From the edge of the paper to the text: borders of the page stand between its own margin and the text. */
export const readMargin = (side: string, page: Properties) =>
  ownMargin(side, page) + (roomOfLine(page, side) || readPadding(side, page))

/** Pages have their padding also without a border. */
const readPadding = (side: string, page: Properties) =>
  readTwips(sideOf(page, 'fo:padding', side)) ?? 0
