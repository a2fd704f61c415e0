import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { PageDrawings } from './page-drawings.ts'
import type { PageTurn } from './page-turn.ts'
import type { SectionColumns } from './section-columns.ts'

/** Follows the pages that a text runs over. */
export interface PageFollower {
  /** Gives the section of the pages before, if others begin with this block. */
  turn(turn: PageTurn): XmlElement | undefined
  /** The same where text in columns begins on a page, or ends. `isFirst`: no text is above. */
  turnColumns(columns: SectionColumns | undefined, isFirst: boolean): XmlElement | undefined
  /** Whether all text of the current pages runs in columns. */
  readonly hasColumns: boolean
}

export const noPages: PageFollower = {
  turn: () => undefined,
  turnColumns: () => undefined,
  hasColumns: false,
}

/**
 * The master of a title names the master of the pages behind it, but nothing in the file says where the title ends. Nor are
 * texts measured here. So it ends at the first page break, if fewer paragraphs than this stand above that.
 */
const mostOnTitle = 50
/** Stands for more paragraphs than any title has. */
const noTitle = Number.POSITIVE_INFINITY

/** The kind of a block's style */
type BlockFamily = 'paragraph' | 'table'

export interface BlockStart {
  /** whether the block begins a page by a break, of its own or of the block before it */
  readonly breaks: boolean
  /** what ends the pages before, if others begin with the block */
  readonly end: readonly XmlElement[]
}

/** Knows which blocks of a text begin a page, and writes what ends those before. */
export class PageFlow {
  /** What stands on the pages, but not in the text. */
  readonly drawings = new PageDrawings()
  readonly #styles: OdfStyles
  readonly #follower: PageFollower
  /** how many cells, notes and frames lie around the current block */
  #depth = 0
  /** Whether any paragraph of the text itself was written. */
  #isBegun = false
  /** how many paragraphs stand on the pages of the last master; `noTitle` once these are no title page for certain */
  #onTitle = 0
  /** The last block ends its page. */
  #breaksNext = false

  constructor(styles: OdfStyles, follower: PageFollower) {
    this.#styles = styles
    this.#follower = follower
  }

  /** Whether the current block stands in a cell, a note or a frame. Only those of the text itself turn pages. */
  get isInside(): boolean {
    return this.#depth > 0
  }

  get hasColumns(): boolean {
    return this.#follower.hasColumns
  }

  /** For what stands in a cell, a note or a frame. */
  writeInside<Blocks>(write: () => Blocks): Blocks {
    this.#depth += 1
    const blocks = write()
    this.#depth -= 1
    return blocks
  }

  /** Has to be called once for each block, in order. `look` is that of the block. */
  begin(family: BlockFamily, style: string | undefined, look: Properties): BlockStart {
    if (this.isInside) {
      // Styles of notes, cells and frames may name a master, which says nothing there.
      this.#onTitle += 1
      return { breaks: false, end: [] }
    }
    const breaks = this.#breaksNext || look.get('fo:break-before') === 'page'
    this.#breaksNext = look.get('fo:break-after') === 'page'
    return { breaks, end: this.#turnPage(family, style, breaks) }
  }

  #turnPage(family: BlockFamily, style: string | undefined, breaks: boolean): XmlElement[] {
    const master = this.#styles.attributeOf(family, style, 'style:master-page-name')
    const isFirst = !this.#isBegun
    const endsTitle = this.#onTitle < mostOnTitle
    this.#isBegun = true
    this.#onTitle = master ? 0 : this.#onTitle + 1
    if (!master && !breaks) return []
    this.drawings.endPage()
    const own = this.#styles.propertiesOf(family, style).get('style:page-number')
    // "auto", or 0 in files of older programs
    const number = Number(own) || undefined
    const section = this.#follower.turn({ master: master || undefined, isFirst, number, endsTitle })
    if (section && !master) this.#onTitle = noTitle
    return endSection(section)
  }

  /** What ends the text above columns, if that isn't in the same section. */
  beginColumns(columns: SectionColumns): XmlElement[] {
    return endSection(this.#follower.turnColumns(columns, !this.#isBegun))
  }

  endColumns(): XmlElement[] {
    return endSection(this.#follower.turnColumns(undefined, false))
  }

  /** Has to be called where the author saw the next page begin. */
  flowOn(): void {
    this.drawings.endPage()
    this.#onTitle = noTitle
  }
}

/** The paragraph that ends a section: modern files describe its pages there. */
const endSection = (section: XmlElement | undefined): XmlElement[] =>
  section ? [makeElement('w:p', {}, [makeElement('w:pPr', {}, [section])])] : []
