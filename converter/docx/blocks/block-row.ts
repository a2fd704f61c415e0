import type { NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { LowerLine } from '../drawings/drawing-rows.ts'
import { isOverPage, liftDrawings } from '../drawings/moved-drawings.ts'
import type { Margins } from '../tables/cell-margins.ts'
import type { ReadParagraph } from '../text/paragraph-builder.ts'
import { OpenFrame } from './open-frame.ts'
import { beginsInBreak, breakNode, partsAndBreaks } from './paragraph-breaks.ts'
import { frameOf, type ParagraphFrame } from './paragraph-frame.ts'
import { SpacedBlocks } from './spaced-blocks.ts'

/** px; a number in a small circle has no room for lines beside its paragraph */
const narrowestFrame = 50

/**
 * Blocks below each other: paragraphs, tables and the ends of pages. The last paragraphs may have left something open that
 * the next one belongs to: a frame, and drawings that stand lower. Whatever else is added ends both first (`#endOpen`).
 */
export class BlockRow {
  readonly #blocks: SpacedBlocks
  readonly #joinsSpacing: boolean
  /** px that its lines are wide */
  #width: number
  /** It isn't among the blocks yet. */
  #frame: OpenFrame | undefined
  /** Lines of drawings that stand lower than the last paragraph. They follow the frame. */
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

  /**
   * Drawings that stand lower wait if this one has room above them, or else come first. Then the paragraph goes into a
   * frame, mostly that of the last one, or below the last block.
   */
  addParagraph(paragraph: ReadParagraph): void {
    const lower = linesBelow(paragraph, this.#lower, this.#width)
    if (lower) this.#lower = lower
    else this.#endOpen()
    const look = this.#frameAround(paragraph)
    if (this.#frame?.look.key !== look?.key) this.#endFrame()
    if (look) this.#addFramed(paragraph, look)
    else this.#blocks.addParagraph(paragraph)
    if (paragraph.below.length > 0) this.#lower = [...this.#lower, ...paragraph.below]
  }

  #frameAround(paragraph: ReadParagraph): ParagraphFrame | undefined {
    const look = frameOf(paragraph)
    const isBetweenLines = Boolean(look?.distances.left || look?.distances.right)
    return this.#width < narrowestFrame && isBetweenLines ? undefined : look
  }

  /** Frames end with their page, and go on below the break. */
  #addFramed(paragraph: ReadParagraph, look: ParagraphFrame): void {
    if (paragraph.above.length > 0) {
      this.#endFrame()
      // Only its drawings, which stand above the frame.
      this.#blocks.addParagraph({ ...paragraph, parts: [], endsColumns: [], endsInBreak: false })
    }
    const isPageBegun = this.#frame !== undefined || this.#blocks.isPageBegun
    const nodes = partsAndBreaks(paragraph.parts, paragraph.endsColumns)
    // A line for the break alone would stand as an empty frame at the end of the page.
    if (isPageBegun && beginsInBreak(paragraph)) nodes.shift()
    for (const node of nodes) {
      if (node.type === 'page_break') this.#addBreak(node)
      else this.#addToFrame(node, paragraph, look)
    }
  }

  #addToFrame(part: NodeJson, paragraph: ReadParagraph, look: ParagraphFrame): void {
    if (!this.#frame) {
      this.#blocks.makeRoomForFrame(paragraph)
      this.#frame = new OpenFrame(look, paragraph, this.#width, this.#joinsSpacing)
    }
    const lower = this.#frame.liftLower(part, paragraph)
    this.#blocks.addDrawings(lower.lifted)
    // The frame's cell would stand for the page.
    const overPage = liftDrawings(lower.rest, isOverPage)
    this.#blocks.addDrawingsAbove(overPage.lifted)
    this.#frame.add(overPage.rest, paragraph)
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
    this.#addBreak(breakNode(true))
  }

  #addBreak(node: NodeJson): void {
    this.#endOpen()
    this.#blocks.addBreak(node)
  }

  /** What `SpacedBlocks` says. */
  leavePageFree(sectionEnd: NodeJson | undefined): void {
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
    this.#endFrame()
    if (this.#lower.length === 0) return
    this.#blocks.addDrawingLines(this.#lower.map(lineBelowGap))
    this.#lower = []
  }

  #endFrame(): void {
    if (!this.#frame) return
    const { left = 0, right = 0 } = this.#blocks.margins ?? {}
    const { table, beside, last } = this.#frame.finish(this.#width + left + right)
    this.#frame = undefined
    this.#blocks.addDrawings(beside, { keepWithNext: true })
    this.#blocks.addFrame(table, last)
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
