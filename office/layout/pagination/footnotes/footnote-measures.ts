import type { Node } from '#office/model/nodes/node.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import {
  allSegments,
  isWhole,
  nextSegment,
  previousSegment,
  segmentsFrom,
} from '#office/view/core/pm-element/segments.ts'
import { blocksAhead } from '../blocks-ahead.ts'
import { fits } from '../filling/fit.ts'
import type { ContentProvider } from '../filling/space-filler.ts'
import {
  type Footnote,
  type Footnotes,
  type FootnotesById,
  notesAt,
  separatorHeight,
} from './footnotes.ts'
import { findPlacesInRow, findReferencePlaces, type ReferencePlace } from './reference-places.ts'

/** px by which a line may end below a place and still counts as above it */
const rounding = 1

/** px that some footnotes take at the foot of a page */
export interface NotesHeight {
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

/** Works out how text and its footnotes share a page, before either is placed. Changes nothing. */
export class FootnoteMeasures {
  readonly #notes: Footnotes
  readonly #provideContent: ContentProvider
  readonly #hasNotes: () => boolean

  /** `hasNotes` tells whether any are on the page by now. */
  constructor(notes: Footnotes, provideContent: ContentProvider, hasNotes: () => boolean) {
    this.#notes = notes
    this.#provideContent = provideContent
    this.#hasNotes = hasNotes
  }

  /**
   * px that the block may take of the space, so that the footnotes of what stands there begin on the page, too. The last `below`
   * px of the block may lie outside.
   */
  findTextRoom(block: Element, space: number, below: number): number {
    const notes = this.#notes.of(block)
    if (notes.size === 0) return space + below
    const height = heightOf(block) - below
    if (isWhole(block) && fits(height + this.measureNotes([...notes.values()]).whole, space))
      return space + below
    const places = this.#withLinesOfCutRows(this.#placesIn(segmentsFrom(block)))
    return this.#findRoomAmong(places, notes, { space, below, hasNotes: this.#hasNotes() })
  }

  /** A row that was cut may be cut elsewhere now, so its lines count instead of its end on this page. */
  *#withLinesOfCutRows(places: Iterable<ReferencePlace>): Generator<ReferencePlace, void> {
    for (const place of places) {
      if (place.row && nextSegment(place.row)) yield* this.#placesInRow(place)
      else yield place
    }
  }

  /** As `findTextRoom`, for the places in the block that refer to footnotes, from the top down. */
  #findRoomAmong(
    places: Iterable<ReferencePlace>,
    notes: FootnotesById,
    { space, below, hasNotes }: RoomForText,
  ): number {
    let room = space
    for (const place of places) {
      const hasOthers = hasNotes || room < space
      const { whole, least } = this.measureNotes(notesAt(place, notes), hasOthers)
      const isWithin = fits(place.bottom + least, room)
      if (!isWithin && place.row) {
        const left = { space: room, below, hasNotes: hasOthers }
        return this.#findRoomAmong(this.#placesInRow(place), notes, left)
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

  /** For all footnotes of the text from the top of the first block to `bottom` */
  measureNotesOfText(blocks: Iterable<Element>, bottom = Number.POSITIVE_INFINITY): NotesHeight {
    const above: Footnote[] = []
    let left = bottom
    for (const { element, height } of left > 0 ? blocksAhead(blocks) : []) {
      above.push(...this.#notesAbove(element, height, left))
      left -= height
      if (left <= 0) break
    }
    return this.measureNotes(above)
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

  /** Whether all footnotes are there that the paragraph refers to. */
  areDrawn(paragraph: Node): boolean {
    return this.#notes.areDrawn(paragraph)
  }

  /** With `hasOthers`, the separator is there already, and takes nothing more. */
  measureNotes(notes: readonly Footnote[], hasOthers = this.#hasNotes()): NotesHeight {
    if (notes.length === 0) return { whole: 0, least: 0 }
    let whole = hasOthers ? 0 : separatorHeight
    let least = whole
    for (const { blocks } of notes) {
      least = whole + leastHeight(blocks[0]!)
      for (const block of blocks.flatMap(allSegments)) whole += heightOf(block)
    }
    return { whole, least }
  }

  #placesIn(segments: Iterable<Element>): Iterable<ReferencePlace> {
    return findReferencePlaces(segments, this.#provideContent)
  }

  #placesInRow(place: ReferencePlace): ReferencePlace[] {
    return findPlacesInRow(place, this.#provideContent)
  }
}

/** From the block's top to the end of its first line. */
export function leastHeight(block: Element): number {
  const line = findChildContainer(block)?.firstElementChild
  const above = PmElement.fly(block)!.getTopPaddingHeight()
  return line ? above + heightOf(line) : heightOf(block)
}
