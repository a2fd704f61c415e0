import { tableRowState } from '#office/schema/node-state.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import {
  allSegments,
  clearSegment,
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
import { continueSpannedCells, resizeFirstRows } from './spanned-cells.ts'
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
    const border = borderBelow((parts?.front ?? rowBefore)!)
    continueSpannedCells(firstRow, { rooms, border }, this.spaceFiller)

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

/** px of the border between the row and the next that count as the row's. */
function borderBelow(row: Element): number {
  return (tableRowState(peekRecord(row)!.node!).border?.bottom ?? 0) / 2
}
