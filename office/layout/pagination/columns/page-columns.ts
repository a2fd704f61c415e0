import type { ColumnSection, TextColumn } from '#office/schema/containers/column-sections.ts'
import type { ColumnLine } from './column-lines.ts'
import { ColumnTrials } from './column-trials.ts'
import type { ColumnPlace } from './drawings-in-columns.ts'

/*
 * Columns lie beside each other, but their blocks follow each other in one container: the first one of a column is pulled up
 * beside the column before. All lengths are px, and all places count from the top of the page's content.
 */

interface OpenColumns {
  readonly section: ColumnSection
  readonly top: number
  /** Nothing stands above them. */
  readonly isAtTop: boolean
  /** among the section's columns */
  readonly index: number
  /** where the lowest block ends in the columns before; `top` without any */
  readonly lowest: number
  readonly hasBlocks: boolean
  /** The author ended the column before by a break. */
  readonly isBegunByAuthor: boolean
}

/** The columns on one page, while that is being filled. Text without columns counts, too: `end` and `space` are its own then. */
export class PageColumns {
  /** The page has columns. */
  isUsed = false
  /** the lines between the columns of sections that end further up on the page */
  #lines: ColumnLine[] = []
  #end = 0
  #open: OpenColumns | undefined
  /** what the footnotes on the page take by now */
  #notes = 0
  /** All else begins anew each time that the page is filled. */
  readonly #trials = new ColumnTrials()
  /** of the page's content */
  readonly #height: number

  constructor(height: number) {
    this.#height = height
  }

  /** The page is filled from `end` on, and its footnotes take `notes` px already. */
  begin(end: number, notes: number): void {
    this.#open = undefined
    this.#end = end
    this.#notes = notes
    this.#lines = []
  }

  get section(): ColumnSection | undefined {
    return this.#open?.section
  }

  /** that is being filled */
  get column(): TextColumn | undefined {
    return this.#open?.section.columns[this.#open.index]
  }

  get place(): ColumnPlace | undefined {
    const { section, column } = this
    return section && column && { section, column }
  }

  /** where the last block ends */
  get end(): number {
    return this.#end
  }

  get #lowestEnd(): number {
    return Math.max(this.#end, this.#open?.lowest ?? 0)
  }

  /** where columns end at the latest, and other text without them */
  get #lastBottom(): number {
    return this.#height - Math.max(this.#notes, this.#open ? this.#trials.leastNotes : 0)
  }

  get #bottom(): number {
    const open = this.#open
    const isBound = this.hasNext || this.#trials.mayGoOn
    const height = open && isBound ? this.#trials.balancedHeightOf(open.section) : undefined
    return height === undefined ? this.#lastBottom : Math.min(open!.top + height, this.#lastBottom)
  }

  /** what is left of the column, or of the page where there is none */
  get space(): number {
    return this.#bottom - this.#end
  }

  /** of each column */
  get height(): number {
    return this.#bottom - (this.#open?.top ?? 0)
  }

  /** What is left on the page for the text of the column together with its footnotes. */
  get spaceWithNotes(): number {
    // Footnotes over the columns before have the page filled again, as long as that may be done.
    const from = this.#trials.mayGoOn ? this.#end : this.#lowestEnd
    return this.#height - this.#notes - from
  }

  /** What is left for footnotes below all columns. The last `free` px of the column may lie under them. */
  spaceBelowColumns(free: number): number {
    return this.#height - this.#notes - Math.max(this.#end - free, this.#open?.lowest ?? 0)
  }

  /** The columns end before the page does, at about the same height. */
  get isBalanced(): boolean {
    return this.#bottom < this.#lastBottom
  }

  /** Nothing stands on the page that is above the column, or in it. */
  get isAtTopOfPage(): boolean {
    return this.#open?.isAtTop === true && !this.#open.hasBlocks
  }

  /** The column begins where the one before was full. */
  get isContinued(): boolean {
    const open = this.#open
    return open !== undefined && open.index > 0 && !open.hasBlocks && !open.isBegunByAuthor
  }

  /**
   * What follows stands below all that is on the page: in columns, or across it. Gives the px between it and the last block.
   * `isAtTop`: there is nothing yet.
   */
  enter(section: ColumnSection | undefined, isAtTop: boolean): number {
    const top = this.#lowestEnd
    const gap = top - this.#end
    this.#lines = this.lines
    if (section) this.isUsed = true
    this.#open = section && {
      section,
      top,
      isAtTop,
      index: 0,
      lowest: top,
      hasBlocks: false,
      isBegunByAuthor: false,
    }
    this.#end = top
    return gap
  }

  /** Between the columns on the page, as high as the highest one. */
  get lines(): ColumnLine[] {
    const { section, top = 0 } = this.#open ?? {}
    const height = this.#lowestEnd - top
    const own = height > 0 ? (section?.lines ?? []) : []
    return [...this.#lines, ...own.map(left => ({ left, top, height }))]
  }

  /** `height` is what the columns need to take all blocks. */
  balance(height: number): void {
    if (this.section) this.#trials.balance(this.section, height)
  }

  /** Whether there is another column for what this one has no room for. */
  get hasNext(): boolean {
    return this.#open !== undefined && this.#open.index + 1 < this.#open.section.columns.length
  }

  get hasBlocks(): boolean {
    return this.#open?.hasBlocks === true
  }

  /** `reason`: how the column before ends. Gives the px between the last block and the top of the next column: less than 0. */
  next(reason: 'full' | 'break'): number {
    const open = this.#open!
    const gap = open.top - this.#end
    this.#open = {
      ...open,
      index: open.index + 1,
      lowest: this.#lowestEnd,
      hasBlocks: false,
      isBegunByAuthor: reason === 'break',
    }
    this.#end = open.top
    return gap
  }

  /** A block of that height stands there, with the px between it and the one before. */
  add(height: number): void {
    this.#end += height
    if (this.#open && !this.#open.hasBlocks) this.#open = { ...this.#open, hasBlocks: true }
  }

  /** A block of that height goes to the next column instead. */
  takeBack(height: number): void {
    this.#end -= height
  }

  addNotes(height: number): void {
    this.#notes += height
  }

  /** Has columns end earlier where footnotes would lie over those before. Tells whether the page has to be filled again for that. */
  makeRoomForNotes(): boolean {
    const notes = this.#notes
    if (notes <= this.#trials.leastNotes || !this.#open || !this.#trials.mayGoOn) return false
    if (this.#open.lowest <= this.#height - notes) return false
    this.#trials.learnNotes(notes)
    return true
  }

  /** Makes balanced columns higher. Tells whether that was possible: the page has to be filled again then. */
  grow(): boolean {
    if (!this.section || !this.isBalanced) return false
    this.#trials.learnHeight(this.section, this.hasNext)
    return true
  }
}
