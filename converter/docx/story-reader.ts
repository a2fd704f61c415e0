import { layoutCosts } from '#common/painting/costs.ts'
import type { NodeJson } from '../document-json.ts'
import type { DrawingSurroundings } from '../drawing/placed-drawing.ts'
import { childrenNamed, descendant, elements, type XmlElement } from '../xml/xml-element.ts'
import { BlockRow } from './blocks/block-row.ts'
import { beginsInBreak, belowFirstBreak } from './blocks/paragraph-breaks.ts'
import { giveLists } from './boxes/box-lists.ts'
import { type StoryBlocks, surroundingsIn } from './boxes/drawing-surroundings.ts'
import { framesAsBoxes } from './boxes/text-frames.ts'
import type { DocxSource, Frame, Story } from './docx-source.ts'
import { placeInCell } from './drawings/cell-drawings.ts'
import { readEmbedded } from './embedded/read-embedded.ts'
import { flatParagraph } from './flat-paragraph.ts'
import type { BodySections } from './sections/body-sections.ts'
import { SectionEnds } from './sections/section-ends.ts'
import { blockWrappers } from './sections/sections.ts'
import { drawingsAtTables } from './tables/drawings-at-table.ts'
import { listCells } from './tables/list-cells.ts'
import { leastWidth } from './tables/read-cell.ts'
import { readTable } from './tables/read-table.ts'
import { countsFromPage, tableAside } from './tables/table-aside.ts'
import { type TurnedText, turnedParagraph } from './tables/turned-cell.ts'
import { isUnseenAside } from './tables/unseen-table.ts'
import { chosenContent } from './text/chosen-content.ts'
import { partAtEquations } from './text/equation-lines.ts'
import type { ReadParagraph } from './text/paragraph-builder.ts'
import { ParagraphReader } from './text/paragraph-reader.ts'
import { deepestTable } from './text-limits.ts'

/** A table with more tables and boxes around it can't be read if it has no room, and damaged files may have thousands. */
const deepestWithoutRoom = 5
/** From this depth on, a browser lays a table out in one go with what is around it, so its cells count for the page. */
const countedDepth = 3
/** Editors allow 63. More would be too narrow to be read, but a browser would still lay out each of them. */
const mostCellsInRow = 100

/** What a paragraph without any text may hold */
const unseen = new Set(['w:pPr', 'w:bookmarkStart', 'w:bookmarkEnd'])

/** Reads the paragraphs and tables of one story. */
export class StoryReader {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #paragraphs: ParagraphReader
  readonly #sections: BodySections | undefined
  readonly #sectionEnds: SectionEnds | undefined

  /** `sections` are those of the body, whose pages they part. */
  constructor(source: DocxSource, story: Story, sections?: BodySections) {
    this.#source = source
    this.#story = story
    this.#sections = sections
    this.#sectionEnds = sections && new SectionEnds(sections, source, story)
    this.#paragraphs = new ParagraphReader(source, story, frame => this.#surroundingsIn(frame))
  }

  /** The blocks in `parent`, beginning with a paragraph. */
  read(parent: XmlElement, frame: Frame): NodeJson[] {
    const { width, margins } = frame
    const row = new BlockRow(this.#source.settings.joinsSpacing, width, margins)
    this.#readInto(row, parent, frame)
    // Cells are read by this, too, in the middle of a section.
    if (!frame.isBody) return row.finishInside()
    this.#sections?.leave()
    return row.finish()
  }

  #readInto(row: BlockRow, parent: XmlElement, around: Frame): void {
    const parts = this.#sections?.partsByPaper(parent) ?? [parent]
    for (const part of parts) this.#readPart(row, part, around)
  }

  #readPart(row: BlockRow, parent: XmlElement, around: Frame): void {
    const width = this.#sections?.widthOfPart(around) ?? around.width
    const isHeader = this.#story.kind === 'header' && around.depth === 0
    const standsAside = (table: XmlElement) =>
      around.isBody ? !isUnseenAside(table) : isHeader && countsFromPage(table)
    const boxesOfTable = (table: XmlElement) =>
      standsAside(table) ? tableAside(table, this.#source, width) : []
    const all = framesAsBoxes(parent, this.#source, width, boxesOfTable)
    const blocks = around.isBody ? drawingsAtTables(all) : all
    for (const [index, block] of blocks.entries()) {
      this.#source.package.budget.goOn()
      const frame = this.#sectionEnds?.enter(block, row, around) ?? around
      if (frame.isBody) this.#source.pages.follow(row.nodes, this.#source.paragraphs.usual)
      if (block.name !== 'w:p') this.#readBlock(row, block, frame)
      else this.#readParagraph(row, block, frame, nextBlock(blocks, index)?.name === 'w:p')
    }
  }

  #readBlock(row: BlockRow, block: XmlElement, frame: Frame): void {
    switch (block.name) {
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
        if (blockWrappers.has(block.name)) {
          this.#readInto(row, this.#source.boundTexts.fill(block), frame)
        }
    }
  }

  #readParagraph(row: BlockRow, element: XmlElement, frame: Frame, hasNext: boolean): void {
    const endsSection = frame.isBody && descendant(element, 'w:pPr', 'w:sectPr') !== undefined
    if (endsSection && this.#isSectionSign(element, row)) this.#passSectionSign(element, row)
    else {
      const { paragraphs, settings } = this.#source
      const lookOf = (own: XmlElement | undefined) => paragraphs.propertiesOf(own, frame.cell)
      const parts = partAtEquations(element, lookOf, settings.stretchesBreaks)
      if (parts.length > 1) this.#paragraphs.addBookmark(this.#story.contents?.nameOf(element))
      for (const part of parts) {
        const paragraph = this.#paragraphs.read(part, frame, hasNext && part === parts.at(-1))
        if (paragraph) this.#addParagraph(row, paragraph, frame, endsSection)
      }
    }
    if (endsSection) this.#sectionEnds?.end(row)
  }

  /** Whether a paragraph is nothing but the sign of a section's end, which takes up no line. */
  #isSectionSign(paragraph: XmlElement, row: BlockRow): boolean {
    // Tables always have a line below them, which keeps the next section off.
    const isBelowTable = row.endsInTable && !this.#sections?.nextBeginsPage
    const isEmpty = elements(paragraph).every(({ name }) => unseen.has(name))
    return isEmpty && !isBelowTable && !this.#paragraphs.hasTextToGoOn
  }

  /** The paragraph isn't shown, so links to it lead to the next one. */
  #passSectionSign(paragraph: XmlElement, row: BlockRow): void {
    for (const { attributes } of childrenNamed(paragraph, 'w:bookmarkStart')) {
      this.#paragraphs.addBookmark(attributes['w:name'])
    }
    const sections = this.#sections
    if (sections?.nextBeginsPage) row.leavePageFree(sections.blocksBefore.at(-1))
  }

  #addParagraph(row: BlockRow, paragraph: ReadParagraph, frame: Frame, endsSection: boolean): void {
    const { emptyContents, textsBelow } = paragraph
    const entries = emptyContents && this.#story.contents?.write(emptyContents)
    const breaksBefore = frame.isBody && paragraph.properties.pageBreakBefore === true
    if (breaksBefore) this.#breakPage(row)
    // A paragraph that only marks where contents or other text stand isn't shown itself.
    const isPlaceholder =
      (entries?.children.length || textsBelow.length > 0) && !breaksOrShows(paragraph)
    if (!isPlaceholder) {
      // Some programs write a break before a paragraph in both ways.
      const isBrokenTwice = breaksBefore && beginsInBreak(paragraph)
      const isAtTop = breaksBefore && this.#source.settings.beginsPagesAtTop
      row.addParagraph({
        ...(isBrokenTwice ? belowFirstBreak(paragraph) : paragraph),
        ...(isAtTop && { properties: { ...paragraph.properties, before: 0 } }),
        // Where a section ends, its sign would have the page for itself.
        endOnNextPage: endsSection ? undefined : paragraph.endOnNextPage,
      })
    }
    for (const text of textsBelow) this.#readInto(row, text, frame)
    if (entries) this.#readInto(row, entries, frame)
  }

  #breakPage(row: BlockRow): void {
    row.endBorders()
    const above = row.last
    row.breakPage()
    this.#sectionEnds?.moveBelowBreak(row, above)
  }

  #readTable(row: BlockRow, element: XmlElement, frame: Frame): void {
    if (isUnseenAside(element)) return
    const isCramped = frame.depth > deepestWithoutRoom && frame.width <= leastWidth
    const rows = listCells(element, this.#source)
    const isWide = rows.some(cells => cells.length > mostCellsInRow)
    const isAsText = frame.depth >= deepestTable || isCramped || isWide
    if (isAsText || this.#hasTooManyCells(element, frame)) {
      for (const cell of rows.flat()) this.#readInto(row, withoutBlanks(cell), frame)
      return
    }
    const table = readTable(element, this.#source, frame, (cell, inner, turned) =>
      turned ? this.#readTurned(cell, inner, turned) : this.#readCell(cell, inner),
    )
    if (table) row.addTable(table)
  }

  /** Whether the page has no room for the cells of a table that stands deep in others. If it has, the cells take it up. */
  #hasTooManyCells(table: XmlElement, { depth }: Frame): boolean {
    if (depth < countedDepth) return false
    const cells = elements(table).reduce((sum, row) => sum + elements(row).length, 0)
    return !this.#source.pages.budget.layOut('tables', cells * layoutCosts.cell)
  }

  /** Below a table that ends a cell stands an empty paragraph, which takes up no line. */
  #readCell(cell: XmlElement, frame: Frame): NodeJson[] {
    const read = this.read(cell, frame)
    const blocks = placeInCell(read, frame, this.#source.paragraphs.usual)
    const [above, below] = elements(cell).slice(-2)
    if (above?.name !== 'w:tbl' || below?.name !== 'w:p' || blocks.at(-1)?.content) return blocks
    const margin = frame.margins?.bottom ?? 0
    return [...blocks.slice(0, -1), ...(margin > 0 ? [flatParagraph(margin)] : [])]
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

  #surroundingsIn(frame: Frame, cell?: Frame['cell']): DrawingSurroundings {
    const readBlocks: StoryBlocks = (story, content, inner) =>
      new StoryReader(this.#source, story).read(content, inner)
    return surroundingsIn(frame, this.#source, this.#story, readBlocks, cell)
  }
}

const breaksOrShows = ({ parts, above, below, breaksPage }: ReadParagraph): boolean =>
  breaksPage || above.length + below.length > 0 || parts.some(part => part.content?.length)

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
