import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import type { LineBreakerPlugin } from '../lines/line-breaker-plugin.ts'
import type { SpaceFiller } from './filling/space-filler.ts'
import { findNotedEnd, type NotedEnd } from './find-noted-end.ts'

/*
 * Word processors note in a text where each page began when its author last saw it. A page ends at such a note if it
 * would end near it anyway; all other notes are older than the text around them. What is a little too high then comes
 * closer together, and reaches into the margin. All lengths are px.
 */

/** Of a page's height: so much earlier than it is full, it may end. */
const mostEarlier = 1 / 5

/** Of a page's height: so far its text may reach into the margin, down to the footer. */
const mostBelow = 1 / 20

/** Of the space between paragraphs, which they may give up. */
const mostCloser = 1 / 2

/** Letters of a paragraph whose lines are broken anew, to end one at a note: that takes time on each of its pages. */
const mostLetters = 20_000

/** What is left of a page for the next block. */
export interface RoomLeft {
  readonly space: number
  /** between the end of the page's text and its footer */
  readonly margin: number
  /** the last block that stands on the page; undefined where these can't come closer */
  readonly last: Element | undefined
}

export class NotedPageEnds {
  readonly #fillers: SpaceFiller
  readonly #lines: LineBreakerPlugin | undefined
  /** Blocks that were cut there. What follows stands on the next page, with its note. */
  readonly #cuts = new WeakMap<Element, NotedEnd>()

  constructor(fillers: SpaceFiller, lines: LineBreakerPlugin | undefined) {
    this.#fillers = fillers
    this.#lines = lines
  }

  /** Where the page is to end, in the block or below it. Has the block drawn again when it has other lines then. */
  find(
    block: Element,
    { space, margin, last }: RoomLeft,
    drawAgain: () => void,
  ): NotedEnd | undefined {
    const { pageHeight, provideContent } = this.#fillers
    const from = space - pageHeight * mostEarlier
    if (heightOf(block) < from) return undefined
    const closer = last ? spacesUpTo(last) * mostCloser : 0
    const to = space + Math.min(margin, pageHeight * mostBelow) + closer
    const cut = nextSegment(block) && this.#cuts.get(block)
    if (cut && cut.top >= from && cut.top <= to) return cut
    const end = findNotedEnd(block, { from, to }, provideContent)
    if (!end?.within || !end.cutsBlock) return end
    const { paragraph, offset } = end.within
    const node = peekRecord(paragraph)?.node
    if (paragraph !== block || !node || node.content.size > mostLetters || !this.#lines) return end
    this.#lines.addLineEnd(node, offset)
    drawAgain()
    return findNotedEnd(block, { from, to }, provideContent)
  }

  noteCut(block: Element, end: NotedEnd | undefined): void {
    if (end) this.#cuts.set(block, end)
    else this.#cuts.delete(block)
  }

  /** Moves the blocks up to the last one on the page together, which are `over` px too high. */
  closeUp(last: Element, over: number): void {
    const spaces = spacesUpTo(last)
    const share = Math.min(over / spaces, mostCloser)
    if (!(share > 0)) return
    for (let at = last; at.previousElementSibling; at = at.previousElementSibling) {
      const block = PmElement.fly(at)!
      block.setBlockerPadding(block.getBlockerPadding() - spaceAbove(at) * share)
    }
  }
}

function spacesUpTo(last: Element): number {
  let sum = 0
  for (let at = last; at.previousElementSibling; at = at.previousElementSibling) {
    sum += spaceAbove(at)
  }
  return sum
}

/** What is left of it, between the block and the one before it. */
function spaceAbove(block: Element): number {
  const own =
    PmElement.fly(block)!.getTopPaddingHeight() + PmElement.fly(block)!.getBlockerPadding()
  return Math.max(own + PmElement.fly(block.previousElementSibling!)!.getBottomPaddingHeight(), 0)
}
