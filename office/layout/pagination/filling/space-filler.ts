import type { Node } from '#office/model/nodes/node.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import { BlockFiller, type Filler } from './block-filler.ts'
import { CellFiller } from './cell-filler.ts'
import { FillResult, type FillResultType, type Fit, Need, type NeedType } from './fit.ts'
import { type CutSpace, KnownCuts } from './known-cuts.ts'
import { ParagraphFiller } from './paragraph-filler.ts'
import { type PlaceAdded, type Split, splitElement } from './split-element.ts'
import { TableFiller } from './table-filler.ts'
import { TableRowFiller } from './table-row-filler.ts'

export interface FillOptions {
  /** Nothing stands on the page or floats over it: the block stays, however high it is. */
  readonly page_empty?: boolean
  /** Asked if the block doesn't fit by its rules: whether to cut it all the same, and part what is to stand together. */
  readonly partsKept?: () => boolean
  /** The block is cut where the space ends, whatever is to stand together. */
  readonly endsAnywhere?: boolean
  /** how many footnotes of the block are drawn */
  readonly footnotes?: number
  /** px that a page has for text in all; 0 where nothing is known of pages */
  readonly textHeight?: number
}

/** What became of a block that was to fill a space. */
export interface FillRecord {
  readonly type: FillResultType
  /** what stands in the space: the block, or a new segment before it */
  readonly dom: Element
  /** the block's segments are other ones than before */
  readonly dirty: boolean
  /** what held the last of the block's further segments, before they all were joined to it */
  readonly joinedFrom?: Element | null
  /** the page ends here */
  readonly page_break?: boolean
}

/** Tells that an element has a further segment. */
export type SegmentListener = (node: Node, segment: Element) => void

/** Sees to it that everything in the element is there, as it is to be cut. */
export type ContentProvider = (element: Element) => void

/** Keeps the text of cells clear of their drawings, wherever the cells are cut. */
export interface CellPlacer {
  placeJoined(cell: Element): void
  /** Tells whether anything has changed. */
  placeRest(cell: Element): boolean
  /** Whether the drawings that a cell's paragraph brings along reach over the end of the space. */
  isTooHigh(paragraph: Element, space: number): boolean
}

const noPlacer: CellPlacer = {
  placeJoined: () => {},
  placeRest: () => false,
  isTooHigh: () => false,
}

/** Takes what belongs to the original alone out of a copy. */
export type CopyCleaner = (copy: Element) => void

/**
 * Puts as much of a block into a height as fits, and the rest into a segment after it. How much that is
 * follows from the stored sizes; only then is anything moved, and each line and row just once.
 */
export class SpaceFiller {
  readonly #block = new BlockFiller(this)
  readonly #paragraph = new ParagraphFiller(this)
  readonly #table = new TableFiller(this)
  readonly #row = new TableRowFiller(this)
  readonly #cell = new CellFiller(this)
  readonly #cuts = new KnownCuts()
  readonly #onSegment: SegmentListener
  readonly provideContent: ContentProvider
  readonly cleanCopy: CopyCleaner
  readonly cells: CellPlacer
  /** against widows and orphans: so many of a paragraph's first lines, and of its last ones, if it doesn't say it itself */
  linesTogether = 1
  /** The space below the last letters of a row may reach over the end of the page. */
  spaceEndsWithPage = false
  /** those of the block that is being cut, for the fillers */
  #options: FillOptions = {}

  constructor(
    onSegment: SegmentListener,
    provideContent: ContentProvider = () => {},
    cleanCopy: CopyCleaner = () => {},
    cells = noPlacer,
  ) {
    this.#onSegment = onSegment
    this.provideContent = provideContent
    this.cleanCopy = cleanCopy
    this.cells = cells
  }

  /** Leaves as much of the block in its place as fits into `space` px, and puts the rest into a segment after it. */
  fillPage(block: Element, space: number, options: FillOptions = {}): FillRecord {
    const { page_empty = false, partsKept } = options
    if (peekRecord(block)?.node?.is('PageBreak')) {
      return { type: FillResult.ALL, dom: block, dirty: false, page_break: true }
    }
    if (this.isCutFor(block, space, options)) {
      return { type: FillResult.PARTIAL, dom: block, dirty: false }
    }
    this.#options = options
    const wasCut = nextSegment(block) !== undefined
    const measure = () => {
      const found = this.measure(block, space, page_empty ? Need.SOMETHING : Need.NOTHING)
      const isParted = found === FillResult.NONE && partsKept?.()
      return isParted ? this.measure(block, space, Need.WHAT_FITS) : found
    }
    let fit = measure()
    if (fit === FillResult.NONE) return { type: fit, dom: block, dirty: false }
    let joinedFrom: Element | null | undefined
    if (wasCut) {
      joinedFrom = this.join(block)
      fit = measure()
    }
    if (fit === FillResult.ALL || fit === FillResult.NONE) {
      return { type: fit, dom: block, dirty: wasCut, joinedFrom }
    }
    const { front } = this.cut(block, fit)
    this.#cuts.add(front, cutSpaceOf(space, options))
    return { type: FillResult.PARTIAL, dom: front, dirty: true, joinedFrom }
  }

  /** Whether the block was cut for the same space before, and so stays as it is. */
  isCutFor(block: Element, space: number, options: FillOptions): boolean {
    return nextSegment(block) !== undefined && this.#cuts.has(block, cutSpaceOf(space, options))
  }

  /** Puts a block that was cut together again. Gives what held the last segment. */
  join(block: Element): Element | null {
    const grown = new Set<Element>()
    let holder: Element | null = null
    for (let next = nextSegment(block); next; next = nextSegment(block)) {
      holder = next.parentElement
      this.joinNext(block, next, grown)
    }
    for (const element of grown) {
      // Empty, it would be measured as such.
      this.provideContent(element)
      this.cells.placeJoined(element)
      const resized = new PmElement(element)
      if (resized.getNode()?.is('Table')) {
        resized._setPaddingHeight(resized.calcPaddingHeight()!)
      }
      resized.updateContentSize()
    }
    return holder
  }

  // For the fillers, which call each other by the kinds of the elements

  get endsAnywhere(): boolean {
    return this.#options.endsAnywhere === true
  }

  get textHeight(): number {
    return this.#options.textHeight ?? 0
  }

  getFiller(element: Element): Filler {
    const node = peekRecord(element)?.node
    if (node?.is('Paragraph')) return this.#paragraph
    if (node?.is('Table')) return this.#table
    if (node?.is('TableCell')) return this.#cell
    return node?.is('TableRow') ? this.#row : this.#block
  }

  measure(element: Element, space: number, need: NeedType): Fit {
    return this.getFiller(element).measure(element, space, need)
  }

  /** Everything goes into the rest when nothing fits, and nothing when all does. */
  cut(element: Element, fit: Fit, place?: PlaceAdded): Split {
    const split = this.#cut(element, fit, place)
    const added = split.front === element ? split.rest : split.front
    this.#onSegment(peekRecord(element)!.node!, added)
    return split
  }

  #cut(element: Element, fit: Fit, place?: PlaceAdded): Split {
    if (fit !== FillResult.ALL && fit !== FillResult.NONE) {
      return this.getFiller(element).cut(element, fit, place)
    }
    const child = findChildContainer(element)?.firstElementChild
    if (fit === FillResult.NONE && child) return this.#block.cut(element, { child }, place)
    const split = splitElement(element, null, place)
    new PmElement(split.rest)._setContentHeight(0)
    return split
  }

  joinNext(element: Element, next: Element, grown: Set<Element>): void {
    const node = peekRecord(element)?.node
    if (node?.is('Table')) this.#table.joinNext(element, next, grown)
    else if (node?.is('TableCell')) this.#cell.joinNext(element, next, grown)
    else this.#block.joinNext(element, next, grown)
  }
}

const cutSpaceOf = (
  space: number,
  { page_empty = false, endsAnywhere = false, footnotes = 0 }: FillOptions,
): CutSpace => ({ space, forced: page_empty, endsAnywhere, footnotes })
