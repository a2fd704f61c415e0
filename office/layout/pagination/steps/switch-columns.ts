import type { ColumnSection } from '#office/schema/containers/column-sections.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { findBalancedHeight } from '../columns/balanced-height.ts'
import { blocksIn, isSectionDrawn } from '../columns/find-columns.ts'
import type { PageInProgress } from '../page-in-progress.ts'

/** The block begins a section with columns, or stands below one. */
export function enterColumns(
  page: PageInProgress,
  block: Element,
  section: ColumnSection | undefined,
): void {
  const { cursor, columns } = page
  const { page_empty, padding } = page.band
  // Below columns, nothing is kept with what is in them.
  if (columns.section) cursor.partFromAbove(true)
  const gap = columns.enter(section, page_empty)
  if (section?.isBalanced) balance(page, block, section)
  cursor.enterColumn({
    // Balanced columns become higher for what has no room, so nothing has to be forced into them.
    page_empty: page_empty && !columns.isBalanced,
    space: columns.space,
    padding: padding + gap,
  })
}

function balance(page: PageInProgress, block: Element, section: ColumnSection): void {
  const { tools, cursor, columns } = page
  if (!isSectionDrawn(block, section)) {
    const isKnown = () => isSectionDrawn(block, section)
    tools.builder.unsettledPages.add(page.index, cursor.lastPlaced, isKnown)
    return
  }
  const { linesTogether, provideContent } = tools.spaceFiller
  const height = findBalancedHeight(blocksIn(section, cursor.blocksAhead()), {
    columns: section.columns,
    most: columns.space,
    linesTogether,
    provideContent,
  })
  if (height !== undefined) columns.balance(height)
}

/** The column has no room for the next block. What is kept with that goes to the next column, too. */
export function leaveColumn(page: PageInProgress): void {
  const leaving = page.takeRefusedBack()
  for (const block of leaving) {
    if (block !== page.refused)
      page.columns.takeBack(heightOf(block) + PmElement.fly(block)!.getBlockerPadding())
  }
  page.tools.around.endColumn(page.index, leaving)
}

/** Because the column before is full, or ends with a break. */
export function enterNextColumn(
  { cursor, columns }: PageInProgress,
  reason: 'full' | 'break',
): void {
  const padding = columns.next(reason)
  cursor.partFromAbove(!columns.isAtTopOfPage)
  cursor.enterColumn({
    page_empty: columns.isAtTopOfPage && !columns.isBalanced,
    space: columns.space,
    padding,
  })
}
