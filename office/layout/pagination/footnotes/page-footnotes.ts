import type { Node } from '#office/model/nodes/node.ts'
import { directionOf } from '#office/schema/paragraph/direction.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import {
  allSegments,
  isWhole,
  nextSegment,
  previousSegment,
  segmentsFrom,
} from '#office/view/core/pm-element/segments.ts'
import { blocksAhead } from '../blocks-ahead.ts'
import { FillResult, fits } from '../filling/fit.ts'
import type { SpaceFiller } from '../filling/space-filler.ts'
import { type Footnote, type Footnotes, type FootnotesById, separatorHeight } from './footnotes.ts'
import { findPlacesInRow, findReferencePlaces, type ReferencePlace } from './reference-places.ts'

/*
 * A footnote begins on the page of its reference, and goes on on the next one where it is too long: then the text ends
 * with the line that refers to it. All lengths are px.
 */

/** The share of a page that stays for its text when footnotes go on from the page before. */
const leastShareOfText = 1 / 8

/**
 * The first line of a footnote gets up to this much even where less is left, and reaches into the margin then: a footnote
 * begins on the page of its reference.
 */
const mostForFirstLine = 24

/** px by which a line may end below a place and still counts as above it */
const rounding = 1

/** px that footnotes take below some text */
export interface FootnoteRoom {
  readonly whole: number
  /** when the last one goes on on the next page */
  readonly least: number
}

interface RoomForText {
  readonly space: number
  /** px of the block that may lie outside of the space */
  readonly below: number
  /** The page has footnotes already: the separator above them is there. */
  readonly hasNotes: boolean
}

interface PlacedFootnote {
  /** the block with its reference; undefined for what goes on from the page before */
  readonly referring: Element | undefined
  readonly blocks: Element[]
  /** `#cut` and the length of `#waiting` before it was placed, to go back to if it leaves the page */
  readonly cutBefore: Element | undefined
  readonly waitingBefore: number
}

/** The page that the footnotes are for */
interface PageOfNotes {
  readonly index: number
  /** what holds its blocks */
  readonly text: Element
  /** px that it has for text in all */
  readonly height: number
}

/** The foot of one page while that is being filled. */
export class PageFootnotes {
  readonly #notes: Footnotes
  readonly #page: number
  readonly #text: Element
  readonly #spaceFiller: SpaceFiller
  /** px that the page has for text in all */
  readonly #textHeight: number
  readonly #foot: HTMLElement
  #placed: PlacedFootnote[] = []
  /** the last block, if it goes on on the next page */
  #cut: Element | undefined
  /** the blocks that had no room at all */
  #waiting: Element[] = []

  constructor(notes: Footnotes, spaceFiller: SpaceFiller, { index, text, height }: PageOfNotes) {
    this.#notes = notes
    this.#spaceFiller = spaceFiller
    this.#page = index
    this.#text = text
    this.#textHeight = height
    this.#foot = notes.createFoot(text)
  }

  get #isEmpty(): boolean {
    return this.#placed.every(({ blocks }) => blocks.length === 0)
  }

  /** Begins with what the page before had no room for. Gives what that takes of the space. */
  begin(space: number): number {
    this.#placed = []
    this.#cut = undefined
    this.#waiting = []
    const rest = this.#notes.rest(this.#page - 1)
    if (rest.length === 0) return 0
    return this.#place(undefined, rest, space - this.#textHeight * leastShareOfText)
  }

  /**
   * px that the block may take of the space, so that the footnotes of what stands there begin on the page, too. The last `below`
   * px of the block may lie outside.
   */
  roomBeside(block: Element, space: number, below: number): number {
    const notes = this.#notes.of(block)
    if (notes.size === 0) return space + below
    const height = heightOf(block) - below
    if (isWhole(block) && fits(height + this.#heightOf([...notes.values()]).whole, space))
      return space + below
    const places = this.#withLinesOfCutRows(this.#placesIn(segmentsFrom(block)))
    return this.#roomAmong(places, notes, { space, below, hasNotes: !this.#isEmpty })
  }

  /** A row that was cut may be cut elsewhere now, so its lines count instead of its end on this page. */
  *#withLinesOfCutRows(places: Iterable<ReferencePlace>): Generator<ReferencePlace, void> {
    for (const place of places) {
      if (place.row && nextSegment(place.row)) yield* this.#placesInRow(place)
      else yield place
    }
  }

  /** As `roomBeside`, for the places in the block that refer to footnotes, from the top down. */
  #roomAmong(
    places: Iterable<ReferencePlace>,
    notes: FootnotesById,
    { space, below, hasNotes }: RoomForText,
  ): number {
    let room = space
    for (const place of places) {
      const hasOthers = hasNotes || room < space
      const { whole, least } = this.#heightOf(notesAt(place, notes), hasOthers)
      const isWithin = fits(place.bottom + least, room)
      if (!isWithin && place.row) {
        const left = { space: room, below, hasNotes: hasOthers }
        return this.#roomAmong(this.#placesInRow(place), notes, left)
      }
      // The page is full above this place, whatever footnotes it has.
      if (!fits(place.bottom, room)) break
      // The part of the block that stays here also keeps `place.below` px free under its text.
      if (!isWithin) return place.top + place.below
      if (!fits(place.bottom + whole, room)) return place.bottom + place.below
      room -= whole
    }
    return room + below
  }

  /** For the text from the top of the first block to `bottom`. */
  roomFor(blocks: Iterable<Element>, bottom = Number.POSITIVE_INFINITY): FootnoteRoom {
    const above: Footnote[] = []
    let left = bottom
    for (const { element, height } of left > 0 ? blocksAhead(blocks) : []) {
      above.push(...this.#notesAbove(element, height, left))
      left -= height
      if (left <= 0) break
    }
    return this.#heightOf(above)
  }

  areDrawn(paragraph: Node): boolean {
    return this.#notes.areDrawn(paragraph)
  }

  #notesAbove(block: Element, height: number, bottom: number): Footnote[] {
    const notes = this.#notes.of(block)
    if (notes.size === 0) return []
    if (!previousSegment(block) && fits(height, bottom)) return [...notes.values()]
    const above: Footnote[] = []
    for (const place of this.#placesIn(segmentsFrom(block))) {
      const isAbove = (one: ReferencePlace) => one.bottom <= bottom + rounding
      const places = isAbove(place) ? [place] : this.#placesInRow(place).filter(isAbove)
      for (const one of places) above.push(...notesAt(one, notes))
      if (!isAbove(place)) break
    }
    return above
  }

  #placesIn(segments: Iterable<Element>): Iterable<ReferencePlace> {
    return findReferencePlaces(segments, this.#spaceFiller.provideContent)
  }

  #placesInRow(place: ReferencePlace): ReferencePlace[] {
    return findPlacesInRow(place, this.#spaceFiller.provideContent)
  }

  #heightOf(notes: readonly Footnote[], hasOthers = !this.#isEmpty): FootnoteRoom {
    if (notes.length === 0) return { whole: 0, least: 0 }
    let whole = hasOthers ? 0 : separatorHeight
    let least = whole
    for (const { blocks } of notes) {
      least = whole + leastHeight(blocks[0]!)
      for (const block of blocks.flatMap(allSegments)) whole += heightOf(block)
    }
    return { whole, least }
  }

  /**
   * Places the footnotes that this part of the block refers to. Gives what they take of the space. Those that don't fit in it
   * go on on the next page, and take no more than `sparing` px here if that is enough for a line.
   */
  add(block: Element, space: number, sparing = space): number {
    const notes = this.#notes.of(block)
    if (notes.size === 0) return 0
    const added = [...this.#placesIn([block])].flatMap(place => notesAt(place, notes))
    const { whole, least } = this.#heightOf(added)
    const room = fits(whole, space) || !fits(least, sparing) ? space : sparing
    let left = room
    for (const note of added) left -= this.#place(block, note.blocks, left)
    return room - left
  }

  /** Some of them go on on the next page, and the text ends here. */
  get goesOn(): boolean {
    return this.#cut !== undefined || this.#waiting.length > 0
  }

  #place(referring: Element | undefined, blocks: readonly Element[], space: number): number {
    let left = space - (this.#isEmpty ? separatorHeight : 0)
    const placed: Element[] = []
    this.#placed.push({
      referring,
      blocks: placed,
      cutBefore: this.#cut,
      waitingBefore: this.#waiting.length,
    })
    for (const [index, block] of blocks.entries()) {
      if (this.#cut || this.#waiting.length > 0) {
        this.#waiting.push(block)
        continue
      }
      this.#foot.append(block)
      const isFirst = index === 0
      const least = isFirst ? Math.min(leastHeight(block), mostForFirstLine) : 0
      // The space below it may lie outside.
      const below = PmElement.fly(block)!.getBottomPaddingHeight()
      const filled = this.#spaceFiller.fillPage(block, Math.max(left, least) + below, {
        // Some of a footnote that goes on from the page before has to stay here, or it would go on for ever.
        page_empty: isFirst && referring === undefined,
        partsKept: () => isFirst,
        textHeight: this.#textHeight,
      })
      if (filled.type === FillResult.NONE) {
        block.remove()
        this.#waiting.push(block)
        continue
      }
      placed.push(filled.dom)
      left -= heightOf(filled.dom)
      const rest = nextSegment(filled.dom)
      if (!rest) continue
      this.#cut = filled.dom
      // A new rest stands behind the block. One from before is where the next page has put it.
      if (rest.parentElement === this.#foot) rest.remove()
    }
    return placed.length > 0 ? space - left : 0
  }

  /** The blocks go to the next page after all, with their footnotes. */
  leave(blocks: readonly Element[]): void {
    const isLeaving = ({ referring }: PlacedFootnote) =>
      referring !== undefined && blocks.includes(referring)
    const index = this.#placed.findIndex(isLeaving)
    const first = this.#placed[index]
    if (!first) return
    for (const each of this.#placed.splice(index).flatMap(each => each.blocks)) each.remove()
    this.#cut = first.cutBefore
    this.#waiting.length = first.waitingBefore
  }

  /** Tells whether the next page has to be filled again. */
  finish(): boolean {
    const hadRest = this.#notes.rest(this.#page).length > 0
    const foot = {
      element: this.#foot,
      height: this.#height,
      cut: this.#cut,
      waiting: this.#waiting,
    }
    const isBare = this.#isEmpty && this.#waiting.length === 0
    const { firstElementChild: first } = this.#foot
    if (first && startsRight(first)) this.#foot.style.setProperty('--orli-line-place', '100%')
    this.#notes.setFoot(this.#page, this.#text, isBare ? undefined : foot)
    return hadRest || this.#notes.rest(this.#page).length > 0
  }

  get #height(): number {
    const blocks = this.#placed.flatMap(each => each.blocks)
    return blocks.reduce((sum, block) => sum + heightOf(block), this.#isEmpty ? 0 : separatorHeight)
  }
}

const notesAt = ({ ids }: ReferencePlace, notes: FootnotesById): Footnote[] =>
  ids.flatMap(id => notes.get(id) ?? [])

function startsRight(block: Element): boolean {
  const node = peekRecord(block)?.node
  const align = String(node?.attrs.textAlign ?? 'left')
  return node !== undefined && directionOf(node, block.textContent, align) === 'rtl'
}

/** From the block's top to the end of its first line. */
function leastHeight(block: Element): number {
  const line = findChildContainer(block)?.firstElementChild
  const above = PmElement.fly(block)!.getTopPaddingHeight()
  return line ? above + heightOf(line) : heightOf(block)
}
