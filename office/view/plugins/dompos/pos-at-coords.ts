// `SelectionRange.findNear` needs the kinds of selections.
import '#office/model/selection/selection-kinds.ts'
import type { Point } from '#office/drawing/math/point.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { SelectionRange } from '#office/model/selection/selection-range.ts'
import type { TableNode } from '#office/model/tables/table-node.ts'
import { tableRowState, tableState } from '#office/schema/node-state.ts'
import { isLineElement, isPageElement, readOffset } from '../../core/pm-element/element-kinds.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'
import { spannedHeight } from '../../core/pm-element/spanned-height.ts'

/** To which side of something a place belongs. */
export type Bias = 1 | -1

/** Where a caret goes that was asked for by a point. */
export interface PosHit {
  readonly pos: number
  /** the line, where one ends and the next one begins at the same position */
  readonly bias: Bias
  /** the side of the character from which the point came */
  readonly coordsBias: Bias
}

export interface LineHit {
  /** from the start of the textblock's content */
  readonly offset: number
  readonly bias: Bias
}

/** What the search asks of pages. */
export interface PageCoords {
  /** The page that shows the height, which counts from the view's top at zoom 1. */
  pageAtShownTop(top: number): { readonly index: number; readonly inner: number }
  getPageDOM(index: number): Element | undefined
  convertInnerLeft(index: number, left: number, toInner: boolean): number
  convertInnerTop(index: number, inner: number, toInner: boolean): number
  /** Its footnotes, below the text. */
  getFootOf(index: number): PageFoot | undefined
}

interface PageFoot {
  /** holds blocks as the page does */
  readonly element: Element
  /** of the first one, from the top of the page's content */
  readonly top: number
}

interface HitContext {
  readonly doc: RootNode
  readonly pages: PageCoords | undefined
  findOffsetInLine($pos: ResolvedPos, line: Element, x: number): LineHit | undefined
}

/** A node's element or a part of one, and the position before the node. */
interface Place {
  readonly element: Element
  readonly pos: number
  /** the element around it that layout knows */
  readonly parent: Element | undefined
  /** `y` counts from the element's top */
  readonly coords: Point
}

/** Goes down to the text under a point by the sizes that layout has stored. */
export function findPosAtCoords(context: HitContext, start: Place): PosHit | undefined {
  let place: Place | undefined = start
  while (place) {
    const { element, pos, coords } = place
    if (isLineElement(element)) return findInLine(context, place)
    const node = new PmElement(element).getNode()
    if (node?.isInline) return { pos, bias: 1, coordsBias: 1 }
    if (node?.is('TableRow')) {
      place = enterCell(place)
      continue
    }
    if (node?.is('EditArea') && context.pages) {
      const { index, inner } = context.pages.pageAtShownTop(coords.y)
      const page = context.pages.getPageDOM(index)
      place = page && { element: page, pos, parent: element, coords: { x: coords.x, y: inner } }
      continue
    }
    const content = enterContent(context, place)
    const next =
      enterFoot(context, place, content) ?? enterChild(place, firstChildOf(place), content)
    if (!next) {
      // Nothing here holds a caret. It goes to the nearest place that does: before a block that stands on a page by itself,
      // else behind.
      const direction = place.parent && isPageElement(place.parent) ? -1 : 1
      const { from } = SelectionRange.findNear(context.doc.resolve(pos), direction, true)
      return { pos: from, bias: 1, coordsBias: 1 }
    }
    place = next
  }
  return undefined
}

function findInLine(context: HitContext, { element, pos, coords }: Place): PosHit | undefined {
  const $pos = context.doc.resolve(pos)
  const depth = $pos.findDepth('Textblock')
  const hit = context.findOffsetInLine($pos, element, coords.x)
  if (!hit || Number.isNaN(depth)) return undefined
  const line = new PmElement(element)
  const isAtEnd = hit.offset === line.getOffset() + line.getSize()
  return {
    pos: $pos.start(depth) + hit.offset,
    bias: isAtEnd ? -1 : 1,
    coordsBias: hit.bias,
  }
}

/** The point in the space of the element's children. */
function enterContent({ pages }: HitContext, { element, coords }: Place): Point {
  const { x, y } = coords
  const pmElement = new PmElement(element)
  if (isPageElement(element) && pages) {
    const index = pmElement.getData('page_index') ?? 0
    return { x: pages.convertInnerLeft(index, x, true), y: pages.convertInnerTop(index, y, true) }
  }
  if (pmElement.getNodeType()?.is('ContentEditable')) return coords
  return { x, y: y - pmElement.getTopPaddingHeight() - pmElement.getBlockerPadding() }
}

function enterFoot({ pages }: HitContext, place: Place, coords: Point): Place | undefined {
  if (!pages || !isPageElement(place.element)) return undefined
  const foot = pages.getFootOf(new PmElement(place.element).getData('page_index') ?? 0)
  if (!foot || coords.y < foot.top) return undefined
  const inside = { x: coords.x, y: coords.y - foot.top }
  return enterChild(place, foot.element.firstElementChild, inside)
}

const firstChildOf = ({ element }: Place) => new PmElement(element).firstChild()

/** The child at that height, from `first` on; the last one takes all that is below. */
function enterChild(
  { element, pos }: Place,
  first: Element | null | undefined,
  { x, y }: Point,
): Place | undefined {
  let child = first
  let top = 0
  while (child) {
    const pmChild = new PmElement(child)
    const bottom = top + pmChild.getHeight() + pmChild.getBlockerPadding()
    const next = pmChild.nextSibling()
    if (y < bottom || !next) break
    top = bottom
    child = next
  }
  if (!child) return undefined
  return {
    element: child,
    pos: pos + 1 + (readOffset(child) ?? 0),
    parent: element,
    coords: { x, y: y - top },
  }
}

/** The cell in the row at that column, which may be a merged one that begins in a row above. */
function enterCell({ element: row, pos, parent: table, coords }: Place): Place | undefined {
  const tableNode = table && (new PmElement(table).getNode() as TableNode | undefined)
  const rowNode = new PmElement(row).getNode()
  if (!tableNode || !rowNode) return undefined
  const rowIndex = tableRowState(rowNode).row_index ?? 0
  const cell = tableNode.getDisplayCellData(rowIndex, findColumn(tableNode, coords.x))
  // A table that was cut at the end of a page shows a part of the cell in each of its own parts.
  const parts = cell?.node.dom ? new PmElement(cell.node.dom).getAllSegments() : []
  const element = parts.find(part => table.contains(part))
  const ownRow = element && new PmElement(element).parentNode()
  if (!cell || !element || !ownRow) return undefined
  const tablePos = pos - 1 - (readOffset(row) ?? 0)
  const spaceAbove = spaceAboveText(element as HTMLTableCellElement, ownRow)
  return {
    element,
    pos: tablePos + 1 + cell.offset,
    parent: ownRow,
    coords: { x: coords.x, y: coords.y + heightBetween(ownRow, row) - spaceAbove },
  }
}

/** Cells may be higher than their text, which then stands where the cell says. */
function spaceAboveText(cell: HTMLTableCellElement, firstRow: Element): number {
  const align = getComputedStyle(cell).verticalAlign
  if (align !== 'middle' && align !== 'bottom') return 0
  const free = Math.max(spannedHeight(cell, firstRow) - new PmElement(cell).getHeight(), 0)
  return align === 'bottom' ? free : free / 2
}

/** The last column takes all that is to its right. */
function findColumn(table: TableNode, x: number): number {
  const start = tableState(table).text_rect_info?.left ?? 0
  const last = table.getColSize() - 1
  let right = start
  for (let column = 0; column < last; column++) {
    right += table.getColWidth(column)
    if (x <= right) return column
  }
  return last
}

function heightBetween(from: Element, to: Element): number {
  let height = 0
  let row: Element | undefined = from
  while (row && row !== to) {
    const pmRow = new PmElement(row)
    height += pmRow.getHeight()
    row = pmRow.nextSibling()
  }
  return row ? height : 0
}
