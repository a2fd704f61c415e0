import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import type { ParagraphRooms } from '../../lines/paragraph-rooms.ts'
import { BlockAhead, blocksAhead } from '../blocks-ahead.ts'
import { isSameSpace } from '../filling/fit.ts'
import type { ContentProvider } from '../filling/space-filler.ts'
import type { FootnoteMeasures } from '../footnotes/footnote-measures.ts'
import { unseenBelow } from '../unseen-lines.ts'
import type { IsKnown } from '../unsettled-pages.ts'
import { findMostCloser } from './closer-blocks.ts'
import { findEndAtBreak } from './find-end-at-break.ts'
import { type BlockEndRange, type EndRange, findNotedEnd, type NotedEnd } from './find-noted-end.ts'
import { type LineChanges, NotedLineEnds } from './noted-line-ends.ts'
import { hasNotes } from './noted-page-starts.ts'

/*
 * Word processors note in a text where each page began when its author last saw it. A page ends at such a note if it
 * would end near it anyway; all other notes are older than the text around them, and are ignored. Where the text up to the
 * note is a little too high, its paragraphs move closer together (`closer-blocks.ts`), and it may reach into the margin. All
 * lengths are px.
 */

/** A page may end at a note though this share of its height stays empty. */
const mostEarlier = 0.2

/** The same for a page that begins at a note, too. Then its text is surely the same, and the author's lines were just higher. */
const mostEarlierInStep = 0.3

/** The share of its height by which a page's text may reach into the margin, down to the footer at most. */
const mostBelow = 1 / 20

/** px that stay free above the footer */
const aboveFooter = 4

/** px by which a page's content may seem too high, as the height of each line and picture is rounded */
const rounding = 1

/** px: a page shows at least one line */
const leastText = 20

/** Longer paragraphs don't have their lines broken anew to end one at a note, which takes time on each of their pages. */
const mostLetters = 20_000

/** What is left of a page for the next block. */
export interface RoomLeft {
  readonly page: number
  readonly space: number
  /** px that the page has for text in all */
  readonly textHeight: number
  /** between the end of the page's text and its footer */
  readonly margin: number
  /** the last block that stands on the page */
  readonly last: Element | undefined
  /** The block that is to be placed, and those behind it */
  readonly ahead: () => Iterable<Element>
  /** The page begins where its author saw it begin. */
  readonly isInStep: boolean
  /** px from the page's top to the end of its lowest drawing: only blocks below that can move closer together */
  readonly drawingsEnd: number
  readonly footnotes: FootnoteMeasures
}

/** What whoever fills the page does for `NotedPageEnds`. */
export interface EndSearch extends LineChanges {
  /** Too few blocks are drawn to tell where the page ends. It is to be filled again as soon as `isKnown` says that there are enough. */
  fillAgain(isKnown: IsKnown): void
}

export class NotedPageEnds {
  readonly #provideContent: ContentProvider
  readonly #lineEnds: NotedLineEnds | undefined
  /** The noted ends at which blocks were cut. The note itself is on the next page by then, and can't be found again. */
  readonly #cuts = new WeakMap<Element, NotedEnd>()
  /** what `#measureRoom` gave for each of these ends: while it gives the same, the end holds */
  readonly #measuredRooms = new WeakMap<NotedEnd, readonly number[]>()

  constructor(provideContent: ContentProvider, rooms: ParagraphRooms | undefined) {
    this.#provideContent = provideContent
    this.#lineEnds = rooms && new NotedLineEnds(rooms)
  }

  /** Where the page is to end, in the block or below it. Has its paragraph drawn again if that has other lines then. */
  find(block: Element, room: RoomLeft, filling: EndSearch): NotedEnd | undefined {
    const { page, space, footnotes } = room
    const cut = nextSegment(block) && this.#cuts.get(block)
    if (cut && isSameRoom(this.#measuredRooms.get(cut), this.#measureRoom(room, cut))) return cut
    this.#lineEnds?.forget(block, page, filling)
    const { height } = BlockAhead.inPlace(block)
    if (height + footnotes.measureNotesOfText([block], space).whole < earliestEnd(room))
      return undefined
    const range = endsOf(room)
    joinNoted(room.ahead(), range.to, filling)
    const end = this.#findEnd(room, range)
    if (end === null) {
      filling.fillAgain(ahead => this.#findEnd({ ...room, ahead }, range) !== null)
      return undefined
    }
    const settled = end?.cutsBlock && end.within ? this.#endLine(block, end, room, filling) : end
    if (settled?.cutsBlock) this.#measuredRooms.set(settled, this.#measureRoom(room, settled))
    return settled
  }

  /** The note is within a line. Has the line end there instead, if the page can end there then. */
  #endLine(
    block: Element,
    end: NotedEnd,
    room: RoomLeft,
    filling: EndSearch,
  ): NotedEnd | undefined {
    const { paragraph, offset } = end.within!
    const node = peekRecord(paragraph)?.node
    if (!node || node.content.size > mostLetters || !this.#lineEnds) return end
    // Once the rest of its footnotes is drawn, the page is filled again, and may end elsewhere.
    if (!room.footnotes.areDrawn(node)) return undefined
    this.#lineEnds.add(block, paragraph, { page: room.page, offset }, filling)
    const settled = this.#findEnd(room, endsOf(room))
    if (!settled?.cutsBlock) this.#lineEnds.forget(block, room.page, filling)
    return settled ?? undefined
  }

  /**
   * The first noted end with which the page is neither too low nor too high, together with the footnotes of the text above it.
   * Null where that can't be told yet: too few blocks are drawn.
   */
  #findEnd(room: RoomLeft, ends: EndRange): NotedEnd | null | undefined {
    const range = endsOfText(room, ends)
    // Each turn looks below the end that was found before.
    for (let start = range.from; ; start++) {
      const further = { ...range, from: start }
      const noted = findNotedEnd(blocksAhead(room.ahead()), further, this.#provideContent)
      // Where footnotes take nothing, every end in the range is right.
      if (range.earliest === ends.from) return noted ?? findBreak(room, range, noted)
      if (!noted) return noted
      const { whole, least } = room.footnotes.measureNotesOfText(room.ahead(), noted.top)
      if (noted.top + least > range.to) return undefined
      if (noted.top + whole >= ends.from) return noted
      start = Math.max(start, noted.top)
    }
  }

  #measureRoom(room: RoomLeft, end: NotedEnd): readonly number[] {
    const { from, to } = endsOf(room)
    const { earliest, spaceAbove } = endsOfText(room, { from, to })
    const { whole, least } = room.footnotes.measureNotesOfText(room.ahead(), end.top)
    return [from, to, earliest, spaceAbove, whole, least]
  }

  /** For each part of a block that was placed: `end` is the noted end at which it was cut, if it was. */
  noteCut(block: Element, end: NotedEnd | undefined): void {
    if (end) this.#cuts.set(block, end)
    else this.#cuts.delete(block)
  }
}

/** Where the page may end, with its footnotes: px below the top of the next block */
const endsOf = (room: RoomLeft): EndRange => ({ from: earliestEnd(room), to: lowestEnd(room) })

const earliestEnd = ({ space, textHeight, isInStep }: RoomLeft): number =>
  space - textHeight * (isInStep ? mostEarlierInStep : mostEarlier)

function lowestEnd(room: RoomLeft): number {
  const below = Math.min(room.margin - aboveFooter, room.textHeight * mostBelow)
  return room.space + Math.max(below, 0) + findMostCloser(room) + rounding
}

/** Where the text may end, of a page that ends in the range: `earliest` and `from` are above the footnotes. */
function endsOfText({ space, last, ahead, footnotes }: RoomLeft, { from, to }: EndRange) {
  const notes = footnotes.measureNotesOfText(ahead(), space).whole
  const earliest = from - Math.min(notes, Math.max(space, 0))
  return {
    earliest,
    // What begins the page can't end it.
    from: last ? earliest : Math.max(earliest, leastText),
    to,
    spaceAbove: last ? unseenBelow(last) : 0,
  }
}

/** The break or the end of the text, if the page is to end there. Otherwise `noted`, which `findNotedEnd` gave, or null, too. */
function findBreak(
  { space, last, isInStep, ahead }: RoomLeft,
  { to, spaceAbove }: BlockEndRange,
  noted: null | undefined,
): NotedEnd | null | undefined {
  const top = findEndAtBreak(blocksAhead(ahead()), { full: space, to, spaceAbove, last, isInStep })
  if (typeof top !== 'number') return top === null ? null : noted
  return { top, space: top, cutsBlock: top === 0 }
}

/** Puts blocks together again that were cut, as notes may be in any part of them. */
function joinNoted(ahead: Iterable<Element>, to: number, filling: EndSearch): void {
  let top = 0
  for (const { element, node, height } of blocksAhead(ahead)) {
    if (node && nextSegment(element) && hasNotes(node)) filling.join(element)
    top += height
    if (top > to) return
  }
}

const isSameRoom = (one: readonly number[] | undefined, other: readonly number[]): boolean =>
  one?.every((length, index) => isSameSpace(length, other[index]!)) === true
