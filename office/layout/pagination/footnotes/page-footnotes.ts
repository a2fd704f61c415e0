import { directionOf } from '#office/schema/paragraph/direction.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import { FillResult, fits } from '../filling/fit.ts'
import type { SpaceFiller } from '../filling/space-filler.ts'
import { FootnoteMeasures, leastHeight } from './footnote-measures.ts'
import { type Footnotes, notesAt, separatorHeight } from './footnotes.ts'
import { findReferencePlaces } from './reference-places.ts'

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
  readonly measures: FootnoteMeasures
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
    this.measures = new FootnoteMeasures(notes, spaceFiller.provideContent, () => !this.#isEmpty)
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
   * Places the footnotes that this part of the block refers to. Gives what they take of the space. Those that don't fit in it
   * go on on the next page, and take no more than `sparing` px here if that is enough for a line.
   */
  add(block: Element, space: number, sparing = space): number {
    const notes = this.#notes.of(block)
    if (notes.size === 0) return 0
    const places = findReferencePlaces([block], this.#spaceFiller.provideContent)
    const added = [...places].flatMap(place => notesAt(place, notes))
    const { whole, least } = this.measures.measureNotes(added)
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

function startsRight(block: Element): boolean {
  const node = peekRecord(block)?.node
  const align = String(node?.attrs.textAlign ?? 'left')
  return node !== undefined && directionOf(node, block.textContent, align) === 'rtl'
}
