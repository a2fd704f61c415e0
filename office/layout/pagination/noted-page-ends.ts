import type { Node } from '#office/model/nodes/node.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import type { LineBreakerPlugin } from '../lines/line-breaker-plugin.ts'
import type { SpaceFiller } from './filling/space-filler.ts'
import { findEndAtBreak } from './find-end-at-break.ts'
import { findNotedEnd, type NotedEnd } from './find-noted-end.ts'
import { findUnnotedEnd, shareAboveNote } from './find-unnoted-end.ts'
import type { FootnoteRoom } from './footnotes/page-footnotes.ts'
import { isUnseen, unseenBelow } from './page-edges.ts'
import { wholeBlocks, wholeHeightOf } from './whole-blocks.ts'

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
  /** px from the page's top to where no drawing lies beside the text any more: only what is below can come closer */
  readonly drawingsEnd: number
  readonly footnotes: FootnoteMeasures
}

export interface FootnoteMeasures {
  /** px for those of the text from the top of the first block to `bottom` */
  roomFor(blocks: Iterable<Element>, bottom?: number): FootnoteRoom
  /** Whether all are there that the paragraph refers to */
  areDrawn(paragraph: Node): boolean
}

/** What finding a page's end takes of whoever fills it. */
export interface EndSearch {
  /** The block is needed whole. */
  join(block: Element): void
  /** The paragraph has other lines now. */
  drawAgain(paragraph: Element): void
  /** The page may have to end elsewhere: `isKnown` tells of the blocks that are drawn by then whether it is time to see. */
  fillAgain(isKnown: (ahead: () => Iterable<Element>) => boolean): void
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
  find(block: Element, room: RoomLeft, filling: EndSearch): NotedEnd | undefined {
    const { space, margin, last, ahead, isInStep, drawingsEnd, footnotes } = room
    const { pageHeight } = this.#fillers
    const from = space - pageHeight * (isInStep ? mostEarlierInStep : mostEarlier)
    if (wholeHeightOf(block) + footnotes.roomFor([block], space).whole < from) return undefined
    const closer = last ? spacesAbove(movableUpTo(last, drawingsEnd)) * mostCloser : 0
    const to = space + Math.min(margin, pageHeight * mostBelow) + closer
    const cut = nextSegment(block) && this.#cuts.get(block)
    if (cut && cut.top >= this.#rangeOf(room, from, to).from && cut.top <= to) return cut
    joinNoted(ahead(), to, filling)
    const end = this.#findEnd(ahead, room, from, to)
    if (end === null) filling.fillAgain(later => this.#findEnd(later, room, from, to) !== null)
    if (!end?.within || !end.cutsBlock) return end ?? undefined
    const { paragraph, offset } = end.within
    const node = peekRecord(paragraph)?.node
    if (!node || node.content.size > mostLetters || !this.#lines) return end
    // The page is filled again when they come, and may end elsewhere then. The lines would stay as they are.
    if (!footnotes.areDrawn(node)) return undefined
    this.#lines.addLineEnd(node, offset)
    filling.drawAgain(paragraph)
    return this.#findEnd(ahead, room, from, to) ?? undefined
  }

  /** Null where that can't be told yet: too few blocks are drawn. */
  #findEnd(
    ahead: () => Iterable<Element>,
    room: RoomLeft,
    from: number,
    to: number,
  ): NotedEnd | null | undefined {
    const { space, last, isInStep, footnotes } = room
    const { pageHeight, provideContent } = this.#fillers
    const range = this.#rangeOf({ ...room, ahead }, from, to)
    const noted = findNotedEnd(wholeBlocks(ahead()), range, provideContent)
    const hasFootnotes = range.earliest !== from
    if (noted && !hasFootnotes) return noted
    if (noted) {
      const { whole, least } = footnotes.roomFor(ahead(), noted.top)
      if (noted.top + whole >= from && noted.top + least <= to) return noted
    } else if (noted === null) return null
    if (!hasFootnotes) {
      const edge = { full: space, to, spaceAbove: range.spaceAbove, last }
      const top = findEndAtBreak(wholeBlocks(ahead()), edge)
      if (top !== undefined) return { top, space: top, cutsBlock: top === 0 }
    }
    if (!isInStep) return undefined
    const page = { pageHeight, used: pageHeight - space, room: to, last }
    const measureFootnotes = (one: Element) => footnotes.roomFor([one]).whole
    const top = findUnnotedEnd(wholeBlocks(ahead()), page, measureFootnotes)
    return typeof top === 'number' ? { top, space: top, cutsBlock: top === 0 } : top
  }

  /** `earliest` is where the text may end, above its footnotes. */
  #rangeOf({ space, last, ahead, footnotes }: RoomLeft, from: number, to: number) {
    const earliest = from - Math.min(footnotes.roomFor(ahead(), space).whole, Math.max(space, 0))
    return {
      earliest,
      // What begins the page can't end it.
      from: last ? earliest : Math.max(earliest, leastText),
      to,
      spaceAbove: last ? unseenBelow(last) : 0,
    }
  }

  noteCut(block: Element, end: NotedEnd | undefined): void {
    if (end) this.#cuts.set(block, end)
    else this.#cuts.delete(block)
  }

  /** Moves the blocks up to the last one on the page together, which are `over` px too high. */
  closeUp(last: Element, over: number, drawingsEnd: number): void {
    const blocks = movableUpTo(last, drawingsEnd)
    const share = Math.min(over / spacesAbove(blocks), mostCloser)
    if (!(share > 0)) return
    for (const at of blocks) {
      const block = PmElement.fly(at)!
      block.setBlockerPadding(block.getBlockerPadding() - spaceAbove(at) * share)
    }
  }
}

/** What was cut for the next page may be noted to end elsewhere. */
function joinNoted(ahead: Iterable<Element>, to: number, filling: EndSearch): void {
  let top = 0
  for (const block of ahead) {
    if (top > to) return
    const node = nextSegment(block) && peekRecord(block)?.node
    if (node && shareAboveNote(node) !== undefined) filling.join(block)
    top += heightOf(block)
  }
}

/** Those on the page, without the first one that stands below all drawings: it would reach into these. */
function movableUpTo(last: Element, drawingsEnd: number): Element[] {
  const blocks: Element[] = []
  for (let at: Element | null = last; at; at = at.previousElementSibling) blocks.push(at)
  blocks.reverse()
  let top = 0
  const first = blocks.findIndex(block => {
    if (top >= drawingsEnd) return true
    top += heightOf(block) + PmElement.fly(block)!.getBlockerPadding()
    return false
  })
  return first === -1 ? [] : blocks.slice(first + 1)
}

const spacesAbove = (blocks: readonly Element[]): number =>
  blocks.reduce((sum, block) => sum + spaceAbove(block), 0)

/** What is left of it, between the block and the letters before it. */
function spaceAbove(block: Element): number {
  const before = PmElement.fly(block.previousElementSibling!)!
  const below =
    before.getBottomPaddingHeight() + (isUnseen(before.getNode()) ? before.getContentHeight() : 0)
  const own = PmElement.fly(block)!
  return Math.max(own.getTopPaddingHeight() + own.getBlockerPadding() + below, 0)
}
