import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'
import { shiftAside } from '../columns/shift-aside.ts'
import { spaceBelow } from '../page-edges.ts'
import type { PageInProgress } from '../page-in-progress.ts'
import { belongsAtFoot } from '../unseen-lines.ts'

/** Gives the block, or the part of it that fits, its place `down` px below the last one, and its footnotes theirs. */
export function settleBlock(page: PageInProgress, block: Element, down: number): void {
  const { cursor, columns } = page
  const { subpage_empty, space, padding } = page.band
  if (columns.section && !columns.hasBlocks) cursor.partFromAbove(!columns.isAtTopOfPage)
  if (cursor.placeContent(block)) page.changesNext = true
  noteChapter(page, block)
  const left = space - heightOf(block) - down
  const toFoot = left > 0 && !columns.section && belongsAtFoot(block) ? left : 0
  const above = down + toFoot
  const placed = PmElement.fly(block)!
  placed.removeBlockerPadding()
  if (subpage_empty || above > 0) placed.setBlockerPadding(padding + above)
  shiftAside(block, columns.column?.left ?? 0)
  columns.add(heightOf(block) + above)
  cursor.fillUpTo(addFootnotes(page, block, left - toFoot))
}

/** A chapter that begins may change the page's footer. */
function noteChapter({ tools, index, setting }: PageInProgress, block: Element): void {
  const { sections } = tools.paginator.getPageControl()
  if (!previousSegment(block) && sections.place(index, readOffset(block) ?? 0))
    setting.forgetPaper()
}

/** Gives the px that are left for text: less than 0 where footnotes reach up into the space below the block. */
function addFootnotes(
  { tools, columns, foot }: PageInProgress,
  block: Element,
  left: number,
): number {
  const free = tools.spaceFiller.spaceEndsWithPage ? spaceBelow(block) : 0
  if (!columns.section) {
    const notes = foot.add(block, left + free)
    columns.addNotes(notes)
    return left - notes
  }
  columns.addNotes(foot.add(block, columns.spaceWithNotes + free, columns.spaceBelowColumns(free)))
  return columns.space
}
