import type { NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { LowerLine } from '../drawings/drawing-rows.ts'
import { isOverPage, liftDrawings } from '../drawings/moved-drawings.ts'
import type { Margins } from '../tables/cell-margins.ts'
import type { ReadParagraph } from '../text/paragraph-builder.ts'
import { BorderedGroup } from './bordered-group.ts'
import { beginsInBreak, breakNode, partsAndBreaks } from './paragraph-breaks.ts'
import { withoutSpaceAbove } from './paragraph-spaces.ts'
import { bordersOf, type SharedBorders } from './shared-borders.ts'
import { SpacedBlocks } from './spaced-blocks.ts'

/**
 * Blocks below each other: paragraphs, tables and the ends of pages. Two things stay open for the next paragraph: borders
 * around the last ones, which it may share, and drawings further down, above which it may have room. All else that is added
 * ends both first (`#endOpen`).
 */
export class BlockRow {
  readonly #blocks: SpacedBlocks
  /** See `SpaceRules`. */
  readonly #joinsSpacing: boolean
  /** px that its lines are wide */
  #width: number
  /** the last paragraphs, if they have borders; their table isn't among the blocks yet */
  #bordered: BorderedGroup | undefined
  /** lines of drawings that stand some way below the last paragraph, and aren't among the blocks yet either */
  #lower: readonly LowerLine[] = []

  constructor(joinsSpacing: boolean, width: number, margins?: Margins) {
    this.#joinsSpacing = joinsSpacing
    this.#blocks = new SpacedBlocks(joinsSpacing, margins)
    this.#width = width
  }

  /** without what is open */
  get nodes(): readonly NodeJson[] {
    return this.#blocks.nodes
  }

  /** without what is open */
  get last(): NodeJson | undefined {
    return this.nodes.at(-1)
  }

  /** See `SpacedBlocks`. */
  get endsInTable(): boolean {
    return !this.#bordered && this.#blocks.endsInTable
  }

  /**
   * First, drawings further down are added, unless the paragraph has room above them. Then it goes between its borders,
   * which may be those of the last one, or simply below the last block.
   */
  addParagraph(paragraph: ReadParagraph): void {
    const lower = linesBelow(paragraph, this.#lower, this.#width)
    if (lower) this.#lower = lower
    else this.#endOpen()
    const borders = bordersOf(paragraph, this.#width)
    if (this.#bordered?.borders.key !== borders?.key) this.endBorders()
    if (borders) this.#addBordered(paragraph, borders)
    else this.#blocks.addParagraph(paragraph)
    if (paragraph.below.length > 0) this.#lower = [...this.#lower, ...paragraph.below]
  }

  /** Borders end with their page, and begin anew below the break. */
  #addBordered(paragraph: ReadParagraph, borders: SharedBorders): void {
    if (paragraph.above.length > 0) {
      this.endBorders()
      // Only its drawings, which stand above the borders.
      this.#blocks.addParagraph({ ...paragraph, parts: [], endsColumns: [], endsInBreak: false })
    }
    const isPageBegun = this.#bordered !== undefined || this.#blocks.isPageBegun
    const nodes = partsAndBreaks(paragraph.parts, paragraph.endsColumns)
    // A line for the break alone would stand between borders at the end of the page.
    if (isPageBegun && beginsInBreak(paragraph)) nodes.shift()
    let rest = paragraph
    for (const node of nodes) {
      if (node.type === 'page_break') {
        this.#addBreak(node)
        // The space above the paragraph stands above its first part.
        rest = withoutSpaceAbove(paragraph)
      } else this.#addPart(node, rest, borders)
    }
  }

  #addPart(part: NodeJson, paragraph: ReadParagraph, borders: SharedBorders): void {
    if (!this.#bordered) {
      this.#blocks.makeRoomForBorders(paragraph)
      this.#bordered = new BorderedGroup(borders, paragraph, this.#width, this.#joinsSpacing)
    }
    const lower = this.#bordered.liftLower(part, paragraph)
    this.#blocks.addDrawings(lower.lifted)
    // In a table these would count from the top of their cell, not of the page.
    const overPage = liftDrawings(lower.rest, isOverPage)
    this.#blocks.addDrawingsAbove(overPage.lifted)
    this.#bordered.add(overPage.rest, paragraph)
  }

  addTable(table: NodeJson): void {
    this.#endOpen()
    this.#blocks.addTable(table)
  }

  /** A page that has just begun isn't ended again. */
  breakPage(): void {
    this.#addBreak(breakNode())
  }

  /** Ends the page only where there is no other column. */
  breakColumn(): void {
    this.#addBreak(breakNode({ endsColumn: true }))
  }

  #addBreak(node: NodeJson): void {
    this.#endOpen()
    this.#blocks.addBreak(node)
  }

  /** See `SpacedBlocks`. */
  leavePageFree(sectionEnd: NodeJson | undefined): void {
    this.#endOpen()
    this.#blocks.leavePageFree(sectionEnd)
  }

  /** What follows stands between other margins. */
  changeSides(width: number, margins?: Margins): void {
    if (this.#width === width && this.#blocks.margins?.left === margins?.left) return
    this.#endOpen()
    this.#blocks.changeSides(margins, width > this.#width)
    this.#width = width
  }

  /** The blocks of a container, all of which begin with a paragraph. */
  finish(): NodeJson[] {
    this.#endOpen()
    return this.#blocks.finish()
  }

  /** Like `finish`, for text that others stand below, such as that of a header or box: the space below its last lines counts. */
  finishInside(): NodeJson[] {
    this.#endOpen()
    return this.#blocks.finishInside()
  }

  #endOpen(): void {
    this.endBorders()
    if (this.#lower.length === 0) return
    this.#blocks.addDrawingLines(this.#lower.map(lineBelowGap))
    this.#lower = []
  }

  /** The next paragraph has borders of its own, even if they are the same. */
  endBorders(): void {
    if (!this.#bordered) return
    const { left = 0, right = 0 } = this.#blocks.margins ?? {}
    const { table, beside, last } = this.#bordered.finish(this.#width + left + right)
    this.#bordered = undefined
    this.#blocks.addDrawings(beside, { keepWithNext: true })
    this.#blocks.addBordered(table, last)
  }
}

/** `lines` as they stand below `next`, if there is room for it above them. */
function linesBelow(
  next: ReadParagraph,
  lines: readonly LowerLine[],
  width: number,
): readonly LowerLine[] | undefined {
  const [first, ...others] = lines
  if (!first) return lines
  if (next.breaksPage) return undefined
  const height = next.heightIn(width)
  if (height - (next.properties.after ?? 0) > first.gap) return undefined
  return [{ ...first, gap: Math.max(0, first.gap - height) }, ...others]
}

const lineBelowGap = ({ line, gap }: LowerLine): NodeJson => ({
  ...line,
  attrs: { ...line.attrs, paddingTop: round(gap) },
})
