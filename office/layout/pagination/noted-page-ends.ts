import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import type { LineBreakerPlugin } from '../lines/line-breaker-plugin.ts'
import type { SpaceFiller } from './filling/space-filler.ts'
import { findEndAtBreak } from './find-end-at-break.ts'
import { findNotedEnd, type NotedEnd } from './find-noted-end.ts'
import { findUnnotedEnd } from './find-unnoted-end.ts'
import type { FootnoteRoom } from './footnotes/page-footnotes.ts'
import { isUnseen, unseenBelow } from './page-edges.ts'

/*
 * Word processors note in a text where each page began when its author last saw it. A page ends at such a note if it
 * would end near it anyway; all other notes are older than the text around them. What is a little too high then comes
 * closer together, and reaches into the margin. All lengths are px.
 */

/** Of a page's height: so much earlier than it is full, it may end. */
const mostEarlier = 0.2

/** The same where it begins at a note, too: the text between these two is as its author saw it, in higher lines. */
const mostEarlierInStep = 0.3

/** Of a page's height: so far its text may reach into the margin, down to the footer. */
const mostBelow = 1 / 20

/** Of the space and empty lines between paragraphs, which they may give up. */
const mostCloser = 1 / 2

/** px: a page shows at least a line. */
const leastText = 20

/** Letters of a paragraph whose lines are broken anew, to end one at a note: that takes time on each of its pages. */
const mostLetters = 20_000

/** What is left of a page for the next block. */
export interface RoomLeft {
  readonly space: number
  /** between the end of the page's text and its footer */
  readonly margin: number
  /** the last block that stands on the page */
  readonly last: Element | undefined
  /** The block that is to be placed, and those behind it */
  readonly ahead: () => Iterable<Element>
  /** The page begins where its author saw it begin. */
  readonly isInStep: boolean
  /** The blocks on the page can't come closer: drawings lie beside them. */
  readonly isRigid: boolean
  readonly footnotes: FootnoteMeasures
}

export interface FootnoteMeasures {
  /** px for those of the text from the top of the first block to `bottom` */
  roomFor(blocks: Iterable<Element>, bottom?: number): FootnoteRoom
}

/** What finding a page's end takes of whoever fills it. */
export interface EndSearch {
  /** The block is needed whole. */
  join(): void
  /** The paragraph has other lines now. */
  drawAgain(paragraph: Element): void
  /** Once more blocks are drawn, the page may have to end elsewhere. */
  fillAgain(): void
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

  /** Where the page is to end, in the block or below it. Has its paragraph drawn again if that has other lines then. */
  find(
    block: Element,
    { space, margin, last, ahead, isInStep, isRigid, footnotes }: RoomLeft,
    filling: EndSearch,
  ): NotedEnd | undefined {
    const { pageHeight, provideContent } = this.#fillers
    const from = space - pageHeight * (isInStep ? mostEarlierInStep : mostEarlier)
    if (heightOf(block) + footnotes.roomFor([block], space).whole < from) return undefined
    const closer = last && !isRigid ? spacesUpTo(last) * mostCloser : 0
    const to = space + Math.min(margin, pageHeight * mostBelow) + closer
    const earliest = from - Math.min(footnotes.roomFor(ahead(), space).whole, Math.max(space, 0))
    const range = {
      // What begins the page can't end it.
      from: last ? earliest : Math.max(earliest, leastText),
      to,
      spaceAbove: last ? unseenBelow(last) : 0,
    }
    const cut = nextSegment(block) && this.#cuts.get(block)
    if (cut && cut.top >= range.from && cut.top <= to) return cut
    const search = () => {
      const end = findNotedEnd(ahead(), range, provideContent)
      if (!end || earliest === from) return end
      const { whole, least } = footnotes.roomFor(ahead(), end.top)
      return end.top + whole >= from && end.top + least <= to ? end : undefined
    }
    let end = search()
    if (end?.cutsBlock && nextSegment(block)) {
      filling.join()
      end = search()
    }
    if (end === undefined && earliest === from) {
      const top = findEndAtBreak(ahead(), { full: space, to, spaceAbove: range.spaceAbove, last })
      if (top !== undefined) return { top, space: top, cutsBlock: top === 0 }
    }
    if (end === undefined && isInStep) {
      const page = { pageHeight, used: pageHeight - space, room: to, last }
      const top = findUnnotedEnd(ahead(), page, block => footnotes.roomFor([block]).whole)
      end = typeof top === 'number' ? { top, space: top, cutsBlock: top === 0 } : top
    }
    if (end === null) filling.fillAgain()
    if (!end?.within || !end.cutsBlock) return end ?? undefined
    const { paragraph, offset } = end.within
    const node = peekRecord(paragraph)?.node
    if (!node || node.content.size > mostLetters || !this.#lines) return end
    this.#lines.addLineEnd(node, offset)
    filling.drawAgain(paragraph)
    return search() ?? undefined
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

/** What is left of it, between the block and the letters before it. */
function spaceAbove(block: Element): number {
  const before = PmElement.fly(block.previousElementSibling!)!
  const below =
    before.getBottomPaddingHeight() + (isUnseen(before.getNode()) ? before.getContentHeight() : 0)
  const own = PmElement.fly(block)!
  return Math.max(own.getTopPaddingHeight() + own.getBlockerPadding() + below, 0)
}
