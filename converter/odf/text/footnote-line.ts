/*
 * Works out the line above the footnotes from the page layout that belongs to a master page. A
 * layout without a separator element gets the usual line, while one that has the element is read
 * attribute by attribute, each with a default of its own.
 */
import { pxFromPt } from '#common/css-units.ts'
import type { FootnoteLine } from '../../text-settings.ts'
import { readColor, readPt, readShare } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { findPage, layoutOf } from './page-masters.ts'

const placesOfLine: ReadonlyMap<string, number> = new Map([
  ['center', 0.5],
  ['right', 1],
])

/** Office programs draw it where the layout of a page says nothing of the line. */
const usualFootnoteLine: FootnoteLine = { share: 0.25, thickness: 1, color: '000000', place: 0 }

/** The line above the footnotes of these pages */
export function footnoteLineOf(master: string | undefined, styles: OdfStyles): FootnoteLine {
  const layout = layoutOf(findPage(master, styles))
  const path = ['style:page-layout-properties', 'style:footnote-sep']
  const attributes = styles.findIn('style:page-layout', layout, path)?.attributes
  if (!attributes) return usualFootnoteLine
  const width = readPt(attributes['style:width']) ?? 0
  // Without a width there is no line, which a thickness of 0 says. A thin line that is shown gets
  // at least 1 px: 0.25 pt is 0.33 px and would be rounded to 0.
  const isShown = width > 0 && attributes['style:line-style'] !== 'none'
  return {
    share: readShare(attributes['style:rel-width']) ?? 1,
    thickness: isShown ? Math.max(1, Math.round(pxFromPt(width))) : 0,
    color: readColor(attributes['style:color']) ?? '000000',
    place: placesOfLine.get(attributes['style:adjustment'] ?? '') ?? 0,
  }
}
