import type { LineResult } from '#common/text/lines/line-results.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { firstSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import type { ContentProvider } from './filling/space-filler.ts'
import { isUnseen, mostBeyond, spaceBelow, spaceBelowRow, spaceOf } from './page-edges.ts'
import { wholeHeightOf } from './whole-blocks.ts'

/* All lengths are px. */

/** Both from the top of a block */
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
  /** It is in the block itself, which goes on on the next page. */
  readonly cutsBlock: boolean
  /** the paragraph whose line is to end there, and the offset in its joined text */
  readonly within?: { readonly paragraph: Element; readonly offset: number }
}

/**
 * The first noted page end in the range below the top of the first block, which may be in one further down. Null where
 * that can't be told yet: too few blocks are drawn.
 */
export function findNotedEnd(
  blocks: Iterable<Element>,
  range: BlockEndRange,
  provideContent: ContentProvider,
): NotedEnd | null | undefined {
  let block: Element | undefined
  let top = 0
  // What ends above may reach beyond the range with the space below its letters.
  let beyond = range.spaceAbove
  let emptyLines = 0
  for (const at of blocks) {
    if (top > range.to + beyond || peekRecord(at)?.node?.is('PageBreak')) return undefined
    block ??= firstSegment(at)
    const to = Math.max(range.to, top)
    const end = findIn(at, moveRange({ from: range.from, to }, top), provideContent)
    if (end) return { ...moveEnd(end, top), cutsBlock: firstSegment(at) === block }
    top += wholeHeightOf(at)
    emptyLines = isUnseen(peekRecord(at)?.node) ? emptyLines + 1 : 0
    if (emptyLines > 0 && emptyLines <= mostBeyond) beyond += heightOf(at)
    else beyond = top > range.to ? spaceBelowLast(at, provideContent) : 0
  }
  return null
}

/** below the last letters of a block that ends on the page */
function spaceBelowLast(block: Element, provideContent: ContentProvider): number {
  if (!peekRecord(block)?.node?.is('Table')) return spaceBelow(block)
  const row = findChildContainer(block)?.lastElementChild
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

/** Of a line that ends at a note. What is shorter stands on the next page with the rest of its line. */
const shortestLine = 0.2

const atTop: NotedEnd = { top: 0, space: 0, cutsBlock: false }

function findIn(
  element: Element,
  range: EndRange,
  provideContent: ContentProvider,
): NotedEnd | undefined {
  const node = peekRecord(element)?.node
  if (!node || range.to < 0 || range.from > heightOf(element)) return undefined
  if (node.is('Paragraph')) return findInParagraph(element, node, range, provideContent)
  const isRow = node.is('TableRow')
  if (!isRow && !node.is('Table') && !node.is('TableCell')) return undefined
  if (isRow && !hasNotes(node)) return undefined
  if (isRow) provideContent(element)
  const above = PmElement.fly(element)!.getTopPaddingHeight()
  const below = PmElement.fly(element)!.getBottomPaddingHeight()
  const margin = node.is('TableCell') ? (node.getAttrValue<number>('marginBottom') ?? 0) : 0
  let top = above
  let beyond = 0
  for (const child of findChildContainer(element)?.children ?? []) {
    // What begins the element ends the page above it.
    if (top > Math.max(range.to, above) + beyond) return undefined
    const to = Math.max(range.to, top)
    const end = findIn(child, moveRange({ from: range.from, to }, top), provideContent)
    // What begins a cell begins its row.
    if (end) return top + end.top > above ? moveEnd(end, top, below + margin) : atTop
    if (!isRow) top += heightOf(child)
    // Only rows that end there are looked at.
    if (top > range.to && node.is('Table')) {
      provideContent(child)
      beyond = spaceBelowRow(child)
    }
  }
  return undefined
}

function hasNotes(node: Node): boolean {
  return node.is('Paragraph')
    ? node.attrs.pageStarts !== undefined
    : node.getContent().some(hasNotes)
}

function findInParagraph(
  paragraph: Element,
  node: Node,
  { from, to }: EndRange,
  provideContent: ContentProvider,
): NotedEnd | undefined {
  const starts = node.attrs.pageStarts as readonly number[] | undefined
  if (!starts) return undefined
  if (starts[0] === 0 && from <= 0 && !previousSegment(paragraph)) return atTop
  provideContent(paragraph)
  const below = PmElement.fly(paragraph)!.getBottomPaddingHeight()
  let top = PmElement.fly(paragraph)!.getTopPaddingHeight()
  for (const line of findChildContainer(paragraph)?.children ?? []) {
    const height = heightOf(line)
    const result = peekRecord(line)?.data?.['line_breaker:line_result'] as LineResult | undefined
    const last = to + (result ? spaceOf(result) : 0)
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
