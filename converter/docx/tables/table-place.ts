import { sum } from 'es-toolkit'
import { cellPadding } from '#common/text/engine-measures.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import type { Room } from '../lines/text-room.ts'
import { type Margins, sideRoom } from './cell-margins.ts'
import { columnWidths, keepLines } from './column-widths.ts'
import { keepWords } from './share-room.ts'
import { isNested, statedPlace, type TablePlace } from './stated-place.ts'
import { isFixed, isLaidOut, storedWidths } from './stored-widths.ts'
import type { TableGrid } from './table-grid.ts'
import { widenColumns } from './widen-columns.ts'

/** px that a table which is too wide for the paper keeps from its edge */
const paperEdge = 12

/** px that the line at the right of a table takes beyond its columns */
const lastLine = 1

/** px that a table in a cell may reach over the cell's margins */
const mostOverlap = 4 * cellPadding

/** A table that keeps this share of its width has room for its words as before. */
const nearlyWhole = 0.95

export interface MeasuredTable {
  readonly element: XmlElement
  readonly grid: TableGrid
  /** of its cells, if they say nothing else themselves */
  readonly margins: Margins | undefined
  /** what the texts of each column need */
  readonly measure: () => readonly Room[]
}

/** Where the table stands by its `properties`, and the px of its columns there. */
export function placeColumns(
  table: MeasuredTable,
  properties: XmlElement | undefined,
  source: DocxSource,
  frame: Frame,
): { place: TablePlace; widths: readonly number[] } {
  const { element, grid, margins, measure } = table
  const isOnPage = !isNested(frame)
  const wantedPlace = statedPlace(properties, margins, source, frame)
  const free =
    isOnPage && !frame.aroundColumns
      ? roomOnPaper(wantedPlace, source, frame) - paperEdge
      : frame.width
  const said = columnWidths(element, grid, frame.width, measure)
  const wanted = widenColumns(said, element, grid, free, measure)
  const place = keptOnPaper(wantedPlace, sum(wanted), source, frame)
  const scale = scaleOf(place, wanted, source, frame)
  const narrowed =
    (isOnPage && isFixed(element) && narrowLast(wanted, scale, measure)) ||
    wanted.map(width => width * scale)
  const widths = keepTexts(narrowed, table, frame).map(round)
  return { place: isOnPage ? betweenMargins(place, sum(widths), frame) : place, widths }
}

/** Columns as wide as these, but for lines and words that their author saw whole. */
function keepTexts(
  widths: readonly number[],
  { element, grid, margins, measure }: MeasuredTable,
  frame: Frame,
): readonly number[] {
  // The text of the outer cells stands where the text around the table does.
  const most = frame.width + sideRoom(margins)
  const withLines = keepLines(widths, element, grid, most, measure)
  const isNarrowed = sum(withLines) < nearlyWhole * sum(storedWidths(element, grid, frame.width))
  const mayCutWords = isNarrowed || !isLaidOut(element, grid)
  return mayCutWords ? keepWords(withLines, measure()) : withLines
}

/** The engine aligns tables by the margins of the page, without an indent. The margins of a section may be others. */
function betweenMargins(
  place: TablePlace,
  width: number,
  { width: textWidth, margins }: Frame,
): TablePlace {
  const { left = 0, right = 0 } = margins ?? {}
  const { align, indent = 0 } = place
  const isByPage = left === right && (align === 'center' || right + indent === 0)
  if (!align || isByPage) return place
  const free = textWidth - width - indent
  return { indent: left + (align === 'center' ? free / 2 : free) }
}

/**
 * Of a fixed table, only what lies off the paper isn't seen: if that is a part of its last column, the others keep their
 * widths. Undefined where that one would lose words.
 */
function narrowLast(
  widths: readonly number[],
  scale: number,
  measure: () => readonly Room[],
): readonly number[] | undefined {
  if (scale === 1) return undefined
  const others = widths.slice(0, -1)
  const last = sum(widths) * scale - sum(others)
  return last >= measure().at(-1)!.least ? [...others, last] : undefined
}

/** Whether it stands at the end of a page, wherever the text around it is. */
export function isAtFoot(properties: XmlElement | undefined): boolean {
  const place = childElement(properties, 'w:tblpPr')?.attributes
  return place?.['w:tblpYSpec'] === 'bottom' && place['w:vertAnchor'] !== 'text'
}

/**
 * Moves a table to the left that would reach over the edge of the paper, but not beyond the start of the text. In a cell, one
 * that is a little too wide is moved to the middle.
 */
function keptOnPaper(
  place: TablePlace,
  width: number,
  source: DocxSource,
  frame: Frame,
): TablePlace {
  const { align, indent = 0 } = place
  const overlap = width - frame.width
  // In a cell, it covers the margins at both sides alike.
  if (!align && indent >= 0 && frame.cell && overlap > 0 && overlap <= mostOverlap) {
    return { indent: -overlap / 2 }
  }
  const excess = width - roomOnPaper(place, source, frame)
  const start = frame.margins?.left ?? 0
  if (align || indent <= start || excess <= 0) return place
  return { indent: Math.max(start, indent - excess - paperEdge) }
}

/**
 * The px that a table has in its place. It may reach into the margins; one from a section with wider pages
 * would lose columns.
 */
function roomOnPaper(
  { align, indent = 0 }: TablePlace,
  { page }: DocxSource,
  { depth, width, margins }: Frame,
): number {
  if (depth > 0) return Number.POSITIVE_INFINITY
  if (align === 'center') return page.width
  const { left = 0 } = margins ?? {}
  return align ? page.left + left + width - indent : page.width - page.left - indent
}

/** How much of its width a table keeps, so that all of its columns stand on the paper, or in the box or cell around it. */
function scaleOf(
  place: TablePlace,
  widths: readonly number[],
  source: DocxSource,
  frame: Frame,
): number {
  const total = sum(widths)
  // A table in a cell or column mostly reaches a little over its margins. A wider one would lie on what stands beside it.
  const isInRoom = frame.cell !== undefined || frame.aroundColumns !== undefined
  const isTooWide = isInRoom && total > frame.width + mostOverlap
  if (frame.isBox || isTooWide) return Math.min(1, Math.max(frame.width - lastLine, 1) / total)
  const room = roomOnPaper(place, source, frame)
  // A banner that begins at the edge of the paper, or beyond it, also ends there.
  const isBanner = room >= source.page.width - lastLine && total <= room + paperEdge
  return total > room && !isBanner ? Math.max(room - paperEdge, frame.width) / total : 1
}
