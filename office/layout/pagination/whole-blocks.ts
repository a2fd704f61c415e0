import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'

/*
 * Blocks that go on on the next page, as if they didn't: where pages end is to be the same, whether those behind them
 * were there before or not.
 */

/** px, higher than all that is looked at for the end of one page */
const highest = 10_000

/** Without the further segments of those that come first. */
export function* wholeBlocks(blocks: Iterable<Element>): Generator<Element, void> {
  let isFirst = true
  for (const block of blocks) {
    if (isFirst || !previousSegment(block)) yield block
    isFirst = false
  }
}

/** Of the block with all its further segments */
export function wholeHeightOf(block: Element): number {
  if (!nextSegment(block)) return heightOf(block)
  let height = peekRecord(block)?.paddingHeight?.[0] ?? 0
  for (let at: Element | undefined = block; at && height < highest; at = nextSegment(at)) {
    const { contentHeight = 0, paddingHeight } = peekRecord(at) ?? {}
    height += contentHeight + (nextSegment(at) ? 0 : (paddingHeight?.[1] ?? 0))
  }
  return height
}
