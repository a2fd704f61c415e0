import { once } from 'es-toolkit'
import type { NodeJson } from '../../document-json.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { ColumnBreaks } from './column-breaks.ts'
import { type Columns, readColumns, type Sides, sidesInColumn } from './columns.ts'
import type { PageSetup } from './page-setup.ts'
import { frameOfSection } from './section-frame.ts'
import { pageOfSection } from './section-paper.ts'
import { beginsColumn, beginsPage, partsByPaper, type Sections } from './sections.ts'
import { readTextGrid } from './text-grid.ts'
import { TopsBelowHeaders } from './tops-below-headers.ts'

interface EnteredSection {
  readonly index: number
  /** of its text */
  readonly sides: Sides
  readonly columns: Columns | undefined
  readonly grid: Frame['grid']
}

/**
 * Goes through the body's sections with its reader, and says where the text of each stands. While a section is read whose
 * paper differs, `page` and `textTop` of the source are those of that paper.
 */
export class BodySections {
  /** what stands before each section but the first, as far as they were read */
  readonly blocksBefore: (NodeJson | undefined)[] = []
  readonly #source: DocxSource
  readonly #sections: Sections
  readonly #mainPage: PageSetup
  /** where the text begins on the usual pages: as the document's first section says */
  readonly #mainTextTop: () => number
  readonly #textTops: TopsBelowHeaders
  readonly #columnBreaks = new ColumnBreaks()
  #entered: EnteredSection | undefined

  constructor(source: DocxSource, sections: Sections) {
    this.#source = source
    this.#sections = sections
    this.#mainPage = source.page
    this.#textTops = new TopsBelowHeaders(source, sections)
    this.#mainTextTop = once(() => this.#textTops.find(this.#mainPage))
    source.textTop = this.#mainTextTop
  }

  /** The section that is read, from 0. */
  get index(): number {
    return this.blocksBefore.length
  }

  get properties(): XmlElement | undefined {
    return this.#sections.all[this.index]
  }

  /** None of its blocks was read yet. */
  get isUnread(): boolean {
    return this.#entered?.index !== this.index
  }

  get nextBeginsPage(): boolean {
    return beginsPage(this.#sections, this.index + 1)
  }

  get nextBeginsColumn(): boolean {
    return beginsColumn(this.#sections, this.index + 1)
  }

  partsByPaper(parent: XmlElement): Iterable<XmlElement> {
    return partsByPaper(parent, this.#sections)
  }

  /** px that the text of the next part is wide. To be asked before any of its blocks is read. */
  widthOfPart(around: Frame): number {
    const isOnOwnPaper = around.isBody && this.#sections.paperEnds.size > 0
    return isOnOwnPaper ? this.#enter().sides.width : around.width
  }

  /** Where the next block stands. To be asked once for each, in order: it counts the column breaks on the way. */
  frameOf(frame: Frame, block: XmlElement): Frame {
    if (!frame.isBody) return frame
    const { sides, columns, grid } = this.#enter()
    if (!columns) return { ...frame, ...sides, grid }
    const areEqual = columns.every(({ width }) => width === columns[0]!.width)
    // Where their widths differ, it counts in which one the block stands.
    const column = areEqual ? 0 : this.#columnBreaks.next(block)
    return { ...frame, ...sidesInColumn(sides, columns, column), grid }
  }

  /**
   * Says that the section that is read begins below the node `last`: what was still added for the section above, such as a
   * page break, doesn't belong to it.
   */
  moveStart(last: NodeJson | undefined): void {
    if (this.index > 0) this.blocksBefore[this.index - 1] = last
  }

  /** `last` is the section's last node. */
  end(last: NodeJson | undefined): void {
    this.blocksBefore.push(last)
    this.#columnBreaks.clear()
  }

  /** The body is read. Headers and others that are read after it count from the usual pages. */
  leave(): void {
    this.#source.page = this.#mainPage
    this.#source.textTop = this.#mainTextTop
  }

  /** The section that is read. Prepares the source for it when it is asked for the first time. */
  #enter(): EnteredSection {
    const { index } = this
    if (index === this.#entered?.index) return this.#entered
    const { all, main, paperEnds } = this.#sections
    const section = all[index]
    const page = this.#mainPage
    if (paperEnds.size > 0) {
      const own = pageOfSection(section, main, page)
      this.#source.page = own
      this.#source.textTop =
        own === page ? this.#mainTextTop : once(() => this.#textTops.find(own, index))
    }
    const sides = frameOfSection(section, main, page)
    const columns = readColumns(section, sides.width)
    this.#entered = { index, sides, columns, grid: readTextGrid(section) }
    return this.#entered
  }
}
