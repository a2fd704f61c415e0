import { clamp } from 'es-toolkit'
import { cellPadding } from '#common/text/engine-measures.ts'
import { alignInset } from '../../own-attributes.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { hasOn, propertyValue, readPx } from '../property-values.ts'
import { additionalMargins, type Margins } from './cell-margins.ts'

/** Where a table stands between the margins. */
export interface TablePlace {
  readonly align?: 'center' | 'right'
  /** px from the text's edge at the side where it is aligned: the left one if none is said */
  readonly indent?: number
}

/** Whether the table stands in a cell or a box: that is a page to it. */
export const isNested = ({ isBox, cell }: Frame): boolean => isBox === true || cell !== undefined

/** Where a table stands by what its properties say. */
export function statedPlace(
  properties: XmlElement | undefined,
  margins: Margins | undefined,
  source: DocxSource,
  frame: Frame,
): TablePlace {
  const place = childElement(properties, 'w:tblpPr')?.attributes
  const align = place?.['w:tblpXSpec'] ?? propertyValue(properties, 'w:jc')
  if (align === 'center') return { align }
  const runsLeft = hasOn(properties, 'w:bidiVisual')
  const isAtEnd = align === 'right' || align === 'end' || align === 'outside'
  // In the text, "left" and "right" stand for the sides where a table begins and ends. One beside it names the side itself.
  if (runsLeft && (place ? align === 'left' : isAtEnd)) {
    const inset = readPx(childElement(properties, 'w:jc')?.attributes[alignInset]) ?? 0
    return { indent: (frame.margins?.left ?? 0) + inset }
  }
  const floatsOrIsNested = place !== undefined || isNested(frame)
  if (isAtEnd || (runsLeft && floatsOrIsNested)) return { align: 'right' }
  const indent = place ? startOf(place, source, frame) : indentOf(properties)
  // Older documents line up a table's text with the text around it, not its border.
  const toText = source.settings.alignsTableBorders
    ? 0
    : cellPadding + (additionalMargins(margins)?.[runsLeft ? 'right' : 'left'] ?? 0)
  if (runsLeft) return { align: 'right', indent: indent - toText }
  // The cell or box around a table would cut off its left border if it reached out.
  const overhang = isNested(frame) ? clamp(place ? 0 : indent, 0, toText) : toText
  return { indent: indent - overhang + (frame.margins?.left ?? 0) }
}

/** px from the text's edge to a table with a place of its own (`w:tblpPr`) */
function startOf(place: XmlElement['attributes'], { page }: DocxSource, frame: Frame): number {
  const isOnPage = place['w:horzAnchor'] === 'page' && !isNested(frame)
  const textStart = isOnPage ? page.left + (frame.margins?.left ?? 0) : 0
  return (readPx(place['w:tblpX']) ?? 0) - textStart
}

/** px. Shares of the text count nothing here. */
function indentOf(properties: XmlElement | undefined): number {
  const { 'w:w': length, 'w:type': type } = childElement(properties, 'w:tblInd')?.attributes ?? {}
  return type === 'pct' ? 0 : (readPx(length) ?? 0)
}
