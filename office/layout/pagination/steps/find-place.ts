import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { lastSegment } from '#office/view/core/pm-element/segments.ts'
import { fitToColumn } from '../columns/fit-to-column.ts'
import type { Refusal } from '../drawings/drawing-places.ts'
import { spaceAbove } from '../page-edges.ts'
import type { PageInProgress } from '../page-in-progress.ts'
import { overhangOf } from '../unseen-lines.ts'

export interface PlaceForBlock extends Refusal {
  /** px from the end of the last block; less than 0 where the page's edge leaves out the space above its text */
  readonly down: number
}

/** Has the block's lines fit its column, and keep clear of the drawings that stand beside it there. */
export function findPlace(page: PageInProgress, block: Element): PlaceForBlock {
  const { tools, index, setting, columns } = page
  const lift = dropsSpaceAbove(page) ? spaceAbove(block) : 0
  fitLines(page, block, lift)
  const { top } = page
  const place = {
    page: index,
    top: top - lift,
    drawingsTop: top,
    ...setting.paper,
    textBottom: page.textHeight,
  }
  const clearance = tools.around.place(block, place, columns.place)
  if (clearance.isStale) {
    page.changesNext = true
    page.drawAgain(block)
  }
  const { gap, isTooHigh = false, startsAgain = false } = clearance
  return { down: gap - lift, isTooHigh, startsAgain }
}

/** Whether the block begins a page or column as the one before is full. After a break, the author wanted the space above it. */
function dropsSpaceAbove({ tools, index, setting, cursor, columns }: PageInProgress): boolean {
  if (!tools.spaceFiller.spaceEndsWithPage) return false
  if (columns.isContinued) return true
  return cursor.isAtTop && cursor.space_sub_index === 0 && index > 0 && !setting.followsBreak
}

/**
 * Has the block's lines as long as its column is wide. Where columns differ in width, that depends on how many lines each has
 * room for: the paddings above and below these take some, but for what may reach over the column's edges.
 */
function fitLines(page: PageInProgress, block: Element, lift: number): void {
  const { tools, index, columns } = page
  const { section, column } = columns
  const rooms = tools.paginator.pm.getPlugin('line_breaker')?.rooms
  if (!section || !column || !rooms) return
  const { around, spaceFiller } = tools
  const below =
    overhangOf(block, spaceFiller) - PmElement.fly(lastSegment(block))!.getBottomPaddingHeight()
  const above = PmElement.fly(block)!.getTopPaddingHeight()
  const place = {
    columns: section.columns,
    column,
    space: columns.space + lift - above + below,
    height: columns.height + below,
    pageHeight: page.textHeight + below,
    hasLinesOnly: around.hasTextOnly(index, block),
  }
  fitToColumn(block, place, rooms, () => page.drawAgain(block))
}
