import type { Node } from '#office/model/nodes/node.ts'
import { tableCellState, tableRowState } from '#office/schema/node-state.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import {
  allSegments,
  clearSegment,
  lastSegment,
  previousSegment,
} from '#office/view/core/pm-element/segments.ts'
import { mostBelowRows, spaceBelowRow } from '../page-edges.ts'
import { BlockFiller, noteGrown } from './block-filler.ts'
import {
  type Cut,
  FillResult,
  type Fit,
  fits,
  Need,
  type NeedType,
  type RowRoom,
  type TableCut,
} from './fit.ts'
import { firstKeptWithNext, isHeading, staysWhole } from './kept-with-next.ts'
import { repeatHeading } from './repeated-heading.ts'
import { moveNodes, type PlaceAdded, type Split } from './split-element.ts'

type TableFit = Exclude<Fit, Cut> | TableCut

/** Cuts tables between rows or through one. Cells over several rows are cut with them. */
export class TableFiller extends BlockFiller {
  protected override measureChildren(table: Element, space: number, need: NeedType): TableFit {
    const rooms = new Map<Element, RowRoom>()
    // The border below is that of the last row on the page, whichever that will be.
    let room = space + PmElement.fly(table)!.getBottomPaddingHeight()
    const first = findChildContainer(table)?.firstElementChild
    for (let row = first; row; row = row.nextElementSibling) {
      const isFirst = row === first
      const rowNeed = isFirst ? need : Need.NOTHING
      rooms.set(row, { space: room, need: rowNeed })
      const fit = this.#measureRow(row, room - borderBelow(row), rowNeed)
      if (fit === FillResult.NONE && isFirst) return fit
      const isParted = fit !== FillResult.ALL && staysWhole(row)
      if (fit === FillResult.NONE || (isParted && !(isFirst && this.#isPartedAnyway(row)))) {
        const child = firstKeptWithNext(row.previousElementSibling) ?? row
        if (child !== first) return { child, rooms }
        if (need === Need.NOTHING) return FillResult.NONE
        // The rows above are kept together, too, and no page has room for all of them.
        const isWhole = fit === FillResult.NONE || this.#movesToNextPage(row)
        return isWhole ? { child: row, rooms } : { child: row, inner: fit, rooms }
      }
      if (fit !== FillResult.ALL) return { child: row, inner: fit, rooms }
      room -= heightOf(row)
    }
    return FillResult.ALL
  }

  /** The space below its text may reach over the end of the page. */
  #measureRow(row: Element, space: number, need: NeedType): Fit {
    const fit = this.spaceFiller.measure(row, space, need)
    if (fit === FillResult.ALL || !this.spaceFiller.spaceEndsWithPage) return fit
    const over = heightOf(row) - space
    if (!fits(over, mostBelowRows)) return fit
    this.spaceFiller.provideContent(row)
    return fits(over, spaceBelowRow(row)) ? FillResult.ALL : fit
  }

  /** Whether the row is to stay whole, can do so on the next page, and leaves more than the table's heading on this one. */
  #movesToNextPage(row: Element): boolean {
    if (peekRecord(row)?.node?.attrs.keep_together !== true || this.#isPartedAnyway(row))
      return false
    const above = row.previousElementSibling
    return above !== null && !isHeading(peekRecord(above)!.node!)
  }

  /** Whether no page has room for all of the row. A table may begin with a part of it, then, wherever its turn comes. */
  #isPartedAnyway(row: Element): boolean {
    if (previousSegment(row)) return true
    const height = allSegments(row).reduce((sum, segment) => sum + heightOf(segment), 0)
    return !fits(height, this.spaceFiller.textHeight)
  }

  override cut(table: Element, { child: row, inner, rooms }: TableCut, place?: PlaceAdded): Split {
    // What the rows before the cut take up is known from measuring.
    const firstRoom = rooms.values().next().value!.space
    const usedHeight = firstRoom - rooms.get(row)!.space
    let restHeight = PmElement.fly(table)!.getContentHeight() - usedHeight
    if (inner) restHeight -= heightOf(row)
    // The first row has none before it, and is only cut through, which gives parts.
    const rowBefore = row.previousElementSibling
    const { split, parts } = this.cutAround(table, row, inner, place)
    const firstRow = parts?.rest ?? row
    this.spaceFiller.provideContent(firstRow)
    if (parts) restHeight += heightOf(firstRow)
    this.#continueSpannedCells(firstRow, rooms, borderBelow((parts?.front ?? rowBefore)!))

    repeatHeading(table, split, this.spaceFiller)

    // What keeps the table clear of drawings is above its first row and below its last one.
    ;(split.front as HTMLElement).style.paddingBottom = ''
    ;(split.rest as HTMLElement).style.paddingTop = ''
    const front = new PmElement(split.front)
    front._setPaddingHeight(front.calcPaddingHeight()!)
    front.updateContentSize()
    const rest = new PmElement(split.rest)
    rest._setPaddingHeight(rest.calcPaddingHeight()!)
    rest._setContentHeight(restHeight + resizeFirstRows(firstRow))
    return split
  }

  /** Cells from rows above that reach over the cut go on in the first row after it. */
  #continueSpannedCells(row: Element, rooms: ReadonlyMap<Element, RowRoom>, border: number): void {
    const rowNode = peekRecord(row)!.node!
    const grownRows = new Set<Element>()
    for (const hidden of [...row.children]) {
      const covering = findCellAbove(rowNode, peekRecord(hidden)?.node)
      const cell = covering?.dom && lastSegment(covering.dom)
      const cellRow = cell?.parentElement
      const room = cellRow && rooms.get(cellRow)
      // Without a room, the cell stands in the row that was just cut through, and was cut with it.
      if (!cell || !room || cellRow === row) continue
      const fit = this.spaceFiller.measure(cell, room.space - border, room.need)
      const { rest } = this.spaceFiller.cut(cell, fit)
      setupIsolatedTableCell(rest, rowNode)
      hidden.before(rest)
      grownRows.add(cellRow)
    }
    for (const grown of grownRows) new PmElement(grown).updateContentSize()
  }

  override joinNext(table: Element, next: Element, grown: Set<Element>): void {
    const container = findChildContainer(table)!
    const rest = findChildContainer(next)!
    const row = rest.firstElementChild
    for (const cell of row ? [...row.children] : []) {
      const previous = previousSegment(cell)
      if (!previous) continue
      this.spaceFiller.joinNext(previous, cell, grown)
      noteGrown(grown, previous.parentElement!)
    }
    if (row && previousSegment(row)) clearSegment(row)
    else if (row) noteGrown(grown, row)
    ;(table as HTMLElement).style.paddingBottom = (next as HTMLElement).style.paddingBottom
    moveNodes(rest.firstChild, null, container)
    clearSegment(next)
    noteGrown(grown, table)
  }
}

/** The cell began above the row. It goes on in it, over the rows that it still covers. */
function setupIsolatedTableCell(cell: Element, row: Node): void {
  const { row_index = 0, view_rowspan = 1 } = tableCellState(peekRecord(cell)!.node!)
  const end = row_index + view_rowspan
  ;(cell as HTMLTableCellElement).rowSpan = end - (tableRowState(row).row_index ?? 0)
}

/** px of the border between the row and the next that count as the row's. */
function borderBelow(row: Element): number {
  return (tableRowState(peekRecord(row)!.node!).border?.bottom ?? 0) / 2
}

/** The cell from a row above that covers the hidden one, if this is the first column that it covers. */
function findCellAbove(row: Node, hidden: Node | undefined): Node | undefined {
  if (!hidden) return undefined
  const { covered_idx: covered, col_index } = tableCellState(hidden)
  const { row_index = 0 } = tableRowState(row)
  if (!covered || covered.col_index !== col_index || covered.row_index >= row_index)
    return undefined
  const table = row.getState<Node>('parent')
  return table?.child(covered.row_index).child(covered.col_index)
}

/**
 * After a cut: what cells over several rows need of these has changed, as far down as they reach. Gives by
 * how much the rows grew.
 */
function resizeFirstRows(first: Element): number {
  let growth = 0
  for (let row: Element | null = first; row; row = row.nextElementSibling) {
    const element = new PmElement(row)
    const before = element.getHeight()
    const hadSpans = hasSpansBelow(element)
    if (row === first) element.updateContentSize()
    element.updateTableRowSpanInfo()
    growth += element.getHeight() - before
    // The first may be a new segment, which knows nothing of what it passed on before.
    if (row !== first && !hadSpans && !hasSpansBelow(element)) break
  }
  return growth
}

function hasSpansBelow(row: PmElement): boolean {
  return (row.getData('table_row_span_list')?.length ?? 0) > 0
}
