import type { Node } from '#office/model/nodes/node.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import {
  firstSegment,
  lastSegment,
  previousSegment,
} from '#office/view/core/pm-element/segments.ts'
import { BlockAhead } from '../blocks-ahead.ts'
import type { ContentProvider } from '../filling/space-filler.ts'
import { cellMarginOf, spaceBelowRow, spaceOf } from '../page-edges.ts'
import { isUnseen, mostBeyond } from '../unseen-lines.ts'
import { hasNotes } from './noted-page-starts.ts'

/*
 * Files note where pages began for their author: behind which letters of a paragraph (`pageStarts`). Pages here end there,
 * too, if that is near to where they are full. All lengths are px.
 */

/** Where a page may end; from the top of a block */
export interface EndRange {
  readonly from: number
  readonly to: number
}

export interface BlockEndRange extends EndRange {
  /** below the last letters above the block */
  readonly spaceAbove: number
}

export interface NotedEnd {
  /** from the top of a block to what begins the next page */
  readonly top: number
  /** what the block has to be given to end there: also what it keeps free below its text */
  readonly space: number
  /** The page ends within the block, which goes on on the next one. */
  readonly cutsBlock: boolean
  /** the paragraph whose line is to end there, and the offset in its joined text */
  readonly within?: { readonly paragraph: Element; readonly offset: number }
}

/**
 * The first noted page end in the range below the top of the first block, which may be in one further down; undefined
 * without any. Null where that can't be told yet: too few blocks are drawn.
 */
export function findNotedEnd(
  blocks: Iterable<BlockAhead>,
  range: BlockEndRange,
  provideContent: ContentProvider,
): NotedEnd | null | undefined {
  let first: Element | undefined
  let top = 0
  // px by which a page may end below the range: spaces and empty lines at its end may lie beyond it.
  let beyond = range.spaceAbove
  let emptyLines = 0
  if (range.to + beyond < 0) return undefined
  for (const block of blocks) {
    if (block.node?.is('PageBreak')) return undefined
    first ??= firstSegment(block.element)
    const to = Math.max(range.to, top)
    const end = findIn(block, moveRange({ from: range.from, to }, top), provideContent)
    if (end) return { ...moveEnd(end, top), cutsBlock: firstSegment(block.element) === first }
    top += block.height
    emptyLines = isUnseen(block.node) ? emptyLines + 1 : 0
    if (emptyLines > 0 && emptyLines <= mostBeyond) beyond += block.height
    else beyond = top > range.to ? spaceBelowLast(block, provideContent) : 0
    if (top > range.to + beyond) return undefined
  }
  return null
}

/** below the last letters of a block that ends on the page */
function spaceBelowLast(block: BlockAhead, provideContent: ContentProvider): number {
  if (!block.node?.is('Table')) return block.spaceBelow
  const row = findChildContainer(lastSegment(block.element))?.lastElementChild
  if (!row) return 0
  provideContent(row)
  return spaceBelowRow(row)
}

const moveRange = ({ from, to }: EndRange, up: number): EndRange => ({
  from: from - up,
  to: to - up,
})

const moveEnd = (end: NotedEnd, down: number, below = 0): NotedEnd => ({
  ...end,
  top: end.top + down,
  space: end.space + down + below,
})

/**
 * Lines here may end elsewhere than the author's, so a note may be within one. With at least this share of it before the
 * note, the line ends there, as the page's last one. Else all of it begins the next page.
 */
const shortestLine = 0.2

const atTop: NotedEnd = { top: 0, space: 0, cutsBlock: false }

function findIn(
  block: BlockAhead,
  range: EndRange,
  provideContent: ContentProvider,
): NotedEnd | undefined {
  const { element, node } = block
  if (!node || range.to < 0 || range.from > block.height) return undefined
  if (node.is('Paragraph')) return findInParagraph(block, node, range, provideContent)
  const isRow = node.is('TableRow')
  if (!isRow && !node.is('Table') && !node.is('TableCell')) return undefined
  if (isRow && !hasNotes(node)) return undefined
  if (isRow) provideContent(element)
  const above = PmElement.fly(element)!.getTopPaddingHeight()
  const below = PmElement.fly(element)!.getBottomPaddingHeight()
  const margin = cellMarginOf(node, 'marginBottom')
  let top = above
  let beyond = 0
  for (const part of findChildContainer(element)?.children ?? []) {
    const child = BlockAhead.asDrawn(part)
    // The first part is looked at even if it is below the range: what begins it begins the element, too, and ends the page above.
    if (top > Math.max(range.to, above) + beyond) return undefined
    const to = Math.max(range.to, top)
    const found = findIn(child, moveRange({ from: range.from, to }, top), provideContent)
    // The space below a paragraph may lie in the cell's margin (`CellFiller`), which `moveEnd` adds, so it needs no room of its own.
    const isCellText = node.is('TableCell') && child.node?.is('Paragraph')
    const end = found && isCellText ? { ...found, space: found.top } : found
    // What begins a cell begins its row.
    if (end && top + end.top <= above) return atTop
    if (end) return withRoomForRow(moveEnd(end, top, below + margin), element)
    if (!isRow) top += child.height
    // Only rows that end there are looked at.
    if (top > range.to && node.is('Table')) {
      provideContent(part)
      beyond = spaceBelowRow(part)
    }
  }
  return undefined
}

/** A row holds nothing in less than its least height. */
function withRoomForRow(end: NotedEnd, element: Element): NotedEnd {
  const least = peekRecord(element)?.data?.table_row_min_height ?? 0
  return least > end.space ? { ...end, space: least } : end
}

function findInParagraph(
  block: BlockAhead,
  node: Node,
  { from, to }: EndRange,
  provideContent: ContentProvider,
): NotedEnd | undefined {
  const starts = node.attrs.pageStarts as readonly number[] | undefined
  if (!starts) return undefined
  const { element: paragraph } = block
  if (starts[0] === 0 && from <= 0 && !previousSegment(paragraph)) return atTop
  provideContent(paragraph)
  const below = PmElement.fly(paragraph)!.getBottomPaddingHeight()
  let top = PmElement.fly(paragraph)!.getTopPaddingHeight()
  for (const { height, result } of block.lines()) {
    const last = to + (result ? spaceOf(result, node) : 0)
    if (top > last) return undefined
    const noted = result && starts.find(start => start >= result.from && start < result.to)
    if (result && noted !== undefined && noted > 0 && top + height >= from) {
      const share = (noted - result.from) / (result.to - result.from)
      if (share < shortestLine && top >= from) return { top, space: top + below, cutsBlock: true }
      const bottom = top + height
      const within = { paragraph, offset: noted }
      if (share >= shortestLine && bottom <= last)
        return { top: bottom, space: bottom + below, cutsBlock: true, within }
    }
    top += height
  }
  return undefined
}
