import { once } from 'es-toolkit'
import { layoutCosts } from '#common/painting/costs.ts'
import type { NodeJson } from '../document-json.ts'
import type { DrawingSurroundings, TextLook } from '../drawing/placed-drawing.ts'
import { sizeMark } from '../fonts/size-mark.ts'
import { blocksHeight } from '../measuring/blocks-height.ts'
import { childrenNamed, descendant, elements, type XmlElement } from '../xml/xml-element.ts'
import { BlockRow, beginsInBreak, isOverPage } from './block-row.ts'
import { giveLists } from './boxes/box-lists.ts'
import { framesAsBoxes } from './boxes/text-frames.ts'
import type { DocxSource, Frame, Story } from './docx-source.ts'
import { placeInCell } from './drawings/drawing-places.ts'
import { readEmbedded } from './embedded/read-embedded.ts'
import { FieldStack } from './fields/field-stack.ts'
import { flatParagraph, isFlat } from './flat-paragraph.ts'
import { ListMap } from './numbering/list-map.ts'
import { ColumnBreaks } from './sections/column-breaks.ts'
import { type Columns, readColumns, type Sides, sidesInColumn } from './sections/columns.ts'
import type { PageSetup } from './sections/page-setup.ts'
import { frameOfSection } from './sections/section-frame.ts'
import { pageOfSection } from './sections/section-paper.ts'
import {
  beginsColumn,
  beginsPage,
  blockWrappers,
  partsByPaper,
  type Sections,
} from './sections/sections.ts'
import { readTextGrid } from './sections/text-grid.ts'
import { findTextTop } from './sections/text-top.ts'
import { drawingsAtTables } from './tables/drawings-at-table.ts'
import { leastWidth } from './tables/read-cell.ts'
import { readTable } from './tables/read-table.ts'
import { countsFromPage, tableAside } from './tables/table-aside.ts'
import { listCells } from './tables/table-grid.ts'
import { type TurnedText, turnedParagraph } from './tables/turned-cell.ts'
import { isUnseenAside } from './tables/unseen-table.ts'
import { chosenContent } from './text/chosen-content.ts'
import { ParagraphReader, type ReadParagraph } from './text/paragraph-reader.ts'
import { deepestTable } from './text-limits.ts'

/** Beyond this many, a table in a cell without room can't be made out, and there may be thousands of them. */
const roomyDepth = 5
/** From this depth on, tables are small parts of a page, and a browser lays them out at once. */
const partDepth = 3
/** Editors allow 63. Of more than these, a page has room for next to none, but a browser lays out each line of all. */
const mostCellsInRow = 100

/** What a paragraph without any text may hold */
const unseen = new Set(['w:pPr', 'w:bookmarkStart', 'w:bookmarkEnd'])

interface EnteredSection {
  readonly index: number
  /** of its text */
  readonly sides: Sides
  readonly columns: Columns | undefined
  readonly grid: Frame['grid']
}

/** Reads the paragraphs and tables of one story. */
export class StoryReader {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #paragraphs: ParagraphReader
  readonly #sections: Sections | undefined
  readonly #columnBreaks = new ColumnBreaks()
  readonly #mainPage: PageSetup
  #section: EnteredSection | undefined
  /** what stands before each section but the first, as far as they were read */
  readonly blocksBefore: (NodeJson | undefined)[] = []

  /** `sections` for the body, whose pages they part. */
  constructor(source: DocxSource, story: Story, sections?: Sections) {
    this.#source = source
    this.#story = story
    this.#sections = sections
    this.#mainPage = source.page
    this.#paragraphs = new ParagraphReader(source, story, frame => this.#surroundingsIn(frame))
  }

  /** The blocks in `parent`, beginning with a paragraph. */
  read(parent: XmlElement, frame: Frame): NodeJson[] {
    const { width, margins } = frame
    const row = new BlockRow(this.#source.settings.joinsSpacing, width, margins)
    this.#readInto(row, parent, frame)
    // The cells of its tables are read by this, too.
    if (frame.isBody) this.#source.page = this.#mainPage
    return frame.isBody ? row.finish() : row.finishInside()
  }

  #readInto(row: BlockRow, parent: XmlElement, around: Frame): void {
    const parts = this.#sections ? partsByPaper(parent, this.#sections) : [parent]
    for (const part of parts) this.#readPart(row, part, around)
  }

  #readPart(row: BlockRow, parent: XmlElement, around: Frame): void {
    const { width } =
      around.isBody && this.#sections?.paperEnds.size
        ? this.#enterSection(this.#sections).sides
        : around
    const isHeader = this.#story.kind === 'header' && around.depth === 0
    const standsAside = (table: XmlElement) =>
      around.isBody ? !isUnseenAside(table) : isHeader && countsFromPage(table)
    const boxesOfTable = (table: XmlElement) =>
      standsAside(table) ? tableAside(table, this.#source, width) : []
    const all = framesAsBoxes(parent, this.#source, width, boxesOfTable)
    const blocks = around.isBody ? drawingsAtTables(all) : all
    blocks.forEach((block, index) => {
      this.#source.package.budget.goOn()
      const before = this.blocksBefore.length
      const beginsSection = around.isBody && this.#section?.index !== before
      const frame = this.#sections ? this.#frameOfSection(around, this.#sections, block) : around
      if (this.#sections) row.changeSides(frame.width, frame.margins)
      // What ends with the sides of the section above belongs to that, such as lines around its last paragraphs.
      if (beginsSection && before > 0) this.blocksBefore[before - 1] = row.nodes.at(-1)
      if (frame.isBody) this.#source.pages.follow(row.nodes, this.#source.paragraphs.usual)
      switch (block.name) {
        case 'w:p':
          this.#readParagraph(row, block, frame, nextBlock(blocks, index)?.name === 'w:p')
          return
        case 'w:tbl':
          this.#readTable(row, block, frame)
          return
        case 'w:bookmarkStart':
          this.#paragraphs.addBookmark(block.attributes['w:name'])
          return
        case 'w:commentRangeStart':
          this.#source.comments.begin(block.attributes['w:id'])
          return
        case 'w:commentRangeEnd':
          this.#source.comments.end(block.attributes['w:id'])
          return
        case 'w:altChunk':
          this.#readEmbedded(row, block, frame)
          return
        case 'mc:AlternateContent':
          this.#readInto(row, chosenContent(block), frame)
          return
        default:
          if (blockWrappers.has(block.name))
            this.#readInto(row, this.#source.boundTexts.fill(block), frame)
      }
    })
  }

  /** A section whose first paragraph asks for a page of its own begins there. */
  #breakPage(row: BlockRow): void {
    const above = row.nodes.at(-1)
    row.breakPage()
    const last = this.blocksBefore.length - 1
    if (last >= 0 && this.blocksBefore[last] === above) this.blocksBefore[last] = row.nodes.at(-1)
  }

  /** The one that the next block belongs to. */
  #frameOfSection(frame: Frame, sections: Sections, block: XmlElement): Frame {
    if (!frame.isBody) return frame
    const { sides, columns, grid } = this.#enterSection(sections)
    const own = columns ? this.#sidesInColumn(sides, columns, block) : sides
    return { ...frame, ...own, grid }
  }

  /** Where their widths differ, it counts in which one the block stands. */
  #sidesInColumn(
    sides: Sides,
    columns: Columns,
    block: XmlElement,
  ): ReturnType<typeof sidesInColumn> {
    const areEqual = columns.every(({ width }) => width === columns[0]!.width)
    return sidesInColumn(sides, columns, areEqual ? 0 : this.#columnBreaks.next(block))
  }

  #enterSection(sections: Sections): EnteredSection {
    const index = this.blocksBefore.length
    if (index === this.#section?.index) return this.#section
    const { all, main, paperEnds } = sections
    const section = all[index]
    const page = this.#mainPage
    if (paperEnds.size > 0) {
      this.#source.page = pageOfSection(section, main, page)
      const { page: own } = this.#source
      const first = own === page ? 0 : index
      this.#source.textTop = once(() => findTextTop(this.#source, sections, own, first))
    }
    const sides = frameOfSection(section, main, page)
    const columns = readColumns(section, sides.width)
    this.#section = { index, sides, columns, grid: readTextGrid(section) }
    return this.#section
  }

  #readParagraph(row: BlockRow, element: XmlElement, frame: Frame, hasNext: boolean): void {
    const endsSection = frame.isBody && descendant(element, 'w:pPr', 'w:sectPr') !== undefined
    const endsPage =
      endsSection &&
      this.#sections !== undefined &&
      beginsPage(this.#sections, this.blocksBefore.length + 1)
    // Tables always have a line below them, which keeps the next section off.
    const partsTable = row.nodes.at(-1)?.type === 'table' && !endsPage
    const isSign =
      endsSection &&
      !partsTable &&
      !this.#paragraphs.isWithin &&
      elements(element).every(({ name }) => unseen.has(name))
    // The sign of a section's end takes up no line. What leads to it leads to what follows.
    if (isSign) {
      for (const { attributes } of childrenNamed(element, 'w:bookmarkStart')) {
        this.#paragraphs.addBookmark(attributes['w:name'])
      }
    }
    const paragraph = isSign ? undefined : this.#paragraphs.read(element, frame, hasNext)
    const missing = paragraph?.emptyContents
    const entries = missing && this.#story.contents?.write(missing)
    const breaksBefore = frame.isBody && paragraph?.properties.pageBreakBefore === true
    if (breaksBefore) this.#breakPage(row)
    // What holds nothing but the place of its contents, or of another text, gives it to them.
    const isPlace =
      (entries?.children.length || paragraph?.textsBelow.length) && paragraph && isBare(paragraph)
    if (paragraph && !isPlace) {
      // Some programs write a break before a paragraph in both ways.
      const isDouble = breaksBefore && beginsInBreak(paragraph)
      row.addParagraph({
        ...paragraph,
        parts: paragraph.parts.slice(isDouble ? 1 : 0),
        endsColumns: paragraph.endsColumns.slice(isDouble ? 1 : 0),
        // Where a section ends, its sign would have the page for itself.
        endOnNextPage: endsSection ? undefined : paragraph.endOnNextPage,
      })
    }
    for (const text of paragraph?.textsBelow ?? []) this.#readInto(row, text, frame)
    if (entries) this.#readInto(row, entries, frame)
    if (!this.#sections || !endsSection) return
    if (endsPage) {
      if (isSign && row.nodes.at(-1)?.type === 'page_break') {
        leavePageFree(row.nodes, this.blocksBefore.at(-1))
      }
      row.breakPage()
    } else if (beginsColumn(this.#sections, this.blocksBefore.length + 1)) row.breakPage(true)
    this.blocksBefore.push(row.nodes.at(-1))
    this.#columnBreaks.clear()
    this.#story.fields.section = this.blocksBefore.length + 1
    this.#source.notes.beginSection(this.#sections.all[this.blocksBefore.length])
  }

  #readTable(row: BlockRow, element: XmlElement, frame: Frame): void {
    if (isUnseenAside(element)) return
    const isCramped = frame.depth > roomyDepth && frame.width <= leastWidth
    const rows = listCells(element, this.#source)
    const isWide = rows.some(cells => cells.length > mostCellsInRow)
    const isAsText = frame.depth >= deepestTable || isCramped || isWide
    if (isAsText || this.#hasTooManyParts(element, frame)) {
      for (const cell of rows.flat()) this.#readInto(row, withoutBlanks(cell), frame)
      return
    }
    const table = readTable(element, this.#source, frame, (cell, inner, turned) =>
      turned ? this.#readTurned(cell, inner, turned) : this.#readCell(cell, inner),
    )
    if (table) row.addBlock(table)
  }

  #hasTooManyParts(table: XmlElement, { depth }: Frame): boolean {
    if (depth < partDepth) return false
    const cells = elements(table).reduce((sum, row) => sum + elements(row).length, 0)
    return !this.#source.pages.budget.layOut('tables', cells * layoutCosts.cell)
  }

  /** Below a table that ends a cell stands an empty paragraph, which takes up no line. */
  #readCell(cell: XmlElement, frame: Frame): NodeJson[] {
    const blocks = this.read(cell, frame)
    this.#placeDrawings(blocks, frame)
    const [above, below] = elements(cell).slice(-2)
    if (above?.name !== 'w:tbl' || below?.name !== 'w:p' || blocks.at(-1)?.content) return blocks
    const margin = frame.margins?.bottom ?? 0
    return [...blocks.slice(0, -1), ...(margin > 0 ? [flatParagraph(margin)] : [])]
  }

  #placeDrawings(blocks: readonly NodeJson[], { width, margins }: Frame): void {
    const { left = 0, top = 0, right = 0 } = margins ?? {}
    const { usual } = this.#source.paragraphs
    let down = -top
    let measured = 0
    for (const [index, block] of blocks.entries()) {
      if (!block.content?.some(isOverPage)) continue
      down += blocksHeight(blocks.slice(measured, index), left + width + right, usual)
      measured = index
      placeInCell(block, down)
    }
  }

  #readTurned(cell: XmlElement, frame: Frame, turned: TurnedText): NodeJson[] {
    const paragraph = turnedParagraph(cell, turned, this.#surroundingsIn(frame, frame.cell))
    for (const node of paragraph.content ?? []) giveLists(node, this.#source.boxes.lists)
    return [paragraph]
  }

  #readEmbedded(row: BlockRow, element: XmlElement, frame: Frame): void {
    if (frame.depth >= deepestTable) return
    const embedded = readEmbedded(element, this.#source, this.#story)
    if (!embedded) return
    const { source, story, body } = embedded
    new StoryReader(source, story).#readInto(row, body, { ...frame, depth: frame.depth + 1 })
    if (story !== this.#story) this.#story.lists.takeIn(story.lists)
  }

  /** `cell` is the style of the table cell whose text stands in boxes. */
  #surroundingsIn({ ground, grid }: Frame, cell?: Frame['cell']): DrawingSurroundings {
    const { package: file, images, theme, page, pages, shapeTypes, boxes } = this.#source
    const { relationships } = this.#story
    return {
      package: file,
      relationships,
      images,
      theme,
      page,
      shapeTypes,
      isInBox: boxes.depth > 0,
      ground,
      get paint() {
        return pages.budget
      },
      readTextBox: (content, width, own) => this.#readTextBox(content, width, own, { cell, grid }),
      readDrawnText: (content, width, own) =>
        this.#readTextBox(content, width, own, { cell, grid }).map(block => this.#withBase(block)),
    }
  }

  #withBase(block: NodeJson): NodeJson {
    const { font, lineBox, before, after } = this.#source.paragraphs.baseFor(
      block.attrs?.headingLevel as number | undefined,
    )
    const base = [sizeMark(font.size), font.family]
    const content = block.content?.map(node => {
      const { marks = [] } = node
      const missing = base.filter(usual => !marks.some(({ _ }) => _ === usual._))
      return { ...node, marks: [...missing, ...marks] }
    })
    const attrs = {
      ...(block.attrs?.lineHeight === undefined && { lineBox }),
      paddingTop: before,
      paddingBottom: after,
      ...block.attrs,
    }
    return { ...block, attrs, content }
  }

  /** A box has lists and fields of its own. */
  #readTextBox(
    content: XmlElement,
    width: number,
    { ground, color }: TextLook,
    around: Pick<Frame, 'cell' | 'grid'>,
  ): NodeJson[] {
    const { boxes } = this.#source
    if (boxes.depth >= deepestTable) return []
    boxes.depth++
    const lists = new ListMap(`box${++boxes.count}-`)
    const story: Story = {
      ...this.#story,
      lists,
      fields: new FieldStack(),
    }
    const frame: Frame = {
      width,
      depth: 1,
      isBody: false,
      isBox: true,
      ...around,
      ground,
      textColor: color,
    }
    const nodes = new StoryReader(this.#source, story).read(content, frame)
    for (const [id, list] of lists.json) boxes.lists.set(id, list)
    boxes.depth--
    return nodes
  }
}

/**
 * The sign of a section's end is all that stands on the page which its author began. Sections that hold nothing else
 * leave one page free together. `sectionEnd` is the last node of the section before, by which the next one is found.
 */
function leavePageFree(nodes: NodeJson[], sectionEnd: NodeJson | undefined): void {
  const isFree = (end: number) =>
    nodes.at(end)?.type === 'page_break' &&
    isFlat(nodes.at(end - 1)!) &&
    nodes.at(end - 2)?.type === 'page_break'
  while (nodes.at(-1) !== sectionEnd && isFree(-1) && isFree(-3)) nodes.length -= 2
  if (!isFree(-1)) nodes.push(flatParagraph())
}

/** Whether it has neither text nor drawings, and breaks no page. */
const isBare = ({ parts, above, below, breaksPage }: ReadParagraph): boolean =>
  !breaksPage && above.length + below.length === 0 && parts.every(part => !part.content?.length)

/** Every cell ends with a paragraph, which is mostly an empty one below a table. */
function withoutBlanks(cell: XmlElement): XmlElement {
  const isBlank = (block: XmlElement) =>
    block.name === 'w:p' && elements(block).every(({ name }) => name === 'w:pPr')
  return { ...cell, children: elements(cell).filter(block => !isBlank(block)) }
}

/** Marks between paragraphs, such as the ends of bookmarks, are no blocks. */
function nextBlock(blocks: readonly XmlElement[], index: number): XmlElement | undefined {
  let next = index + 1
  while (blocks[next] && !blocks[next]?.children.length && blocks[next]?.name !== 'w:p') next++
  return blocks[next]
}
