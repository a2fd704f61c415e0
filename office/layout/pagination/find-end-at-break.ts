import type { Node } from '#office/model/nodes/node.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'
import type { BlockAhead } from './blocks-ahead.ts'
import { beginsUnnoted, shareAboveNote } from './find-unnoted-end.ts'
import { isUnseen, mostBeyond } from './unseen-lines.ts'

/*
 * Where its author ended a page, all of its text stood on it if no other page is noted up to there. A little that is too
 * high here would have a page for itself. All lengths are px, from the top of the first block.
 */

export interface PageEnd {
  /** where the page is full */
  readonly full: number
  /** so far down its text may reach all the same, closer together and into the margin */
  readonly to: number
  /** below the last letters above the first block */
  readonly spaceAbove: number
  /** the last block that stands on the page */
  readonly last: Element | undefined
}

/** Where the break is, if the text above it reaches over the page's end and yet belongs there. */
export function findEndAtBreak(
  blocks: Iterable<BlockAhead>,
  { full, to, spaceAbove, last }: PageEnd,
): number | undefined {
  let top = 0
  let beyond = spaceAbove
  let emptyLines = 0
  let hasEmptyLine = false
  // What reaches over the end, and may have begun a page that has no note. Hardly any author leaves one block alone on
  // a page, so a single one stood above the break.
  let unnoted = 0
  if (to + beyond < 0) return undefined
  for (const block of blocks) {
    const { element, node } = block
    if (!node) return undefined
    if (node.is('PageBreak')) {
      return top > full && isFollowedByNote(element) && !endsBelowNote(last) ? top : undefined
    }
    if (!previousSegment(element) && shareAboveNote(node) !== undefined) return undefined
    const { height, spaceBelow } = block
    const isOver = top + height - spaceBelow > full
    if (isUnseen(node)) {
      hasEmptyLine ||= isOver
      if (++emptyLines <= mostBeyond) beyond += height
    } else {
      emptyLines = 0
      if ((hasEmptyLine || (isOver && beginsUnnoted(node))) && ++unnoted > 1) return undefined
      beyond = spaceBelow
    }
    top += height
    if (top > to + beyond) return undefined
  }
  return undefined
}

/** Whether its author saw a page begin within a page's blocks, but for the first one. */
function endsBelowNote(last: Element | undefined): boolean {
  for (let at = last; at?.previousElementSibling; at = at.previousElementSibling) {
    const node = peekRecord(at)?.node
    if (node && shareAboveNote(node) !== undefined) return true
  }
  return false
}

/** Whether the text is as its author saw it. */
function isFollowedByNote(pageBreak: Element): boolean {
  const parent = peekRecord(pageBreak)?.node?.getState<Node>('parent')
  if (!parent) return false
  let { index } = parent.findIndex(readOffset(pageBreak) ?? 0)
  let next = parent.maybeChild(++index)
  while (next && (isUnseen(next) || next.attrs.footnote !== undefined)) {
    next = parent.maybeChild(++index)
  }
  return next ? shareAboveNote(next) === 0 : false
}
