import type { NodeJson } from '../document-json.ts'
import { configOf } from '../node-attrs.ts'
import { round } from '../round.ts'
import type { LowerLine } from './drawings/drawing-rows.ts'
import {
  isObstacle,
  isOverPage,
  liftDrawings,
  lowered,
  moveDrawings,
  topOfObstacle,
} from './drawings/moved-drawings.ts'
import { flatParagraph } from './flat-paragraph.ts'
import {
  frameNode,
  frameOf,
  insideFrame,
  moveOutside,
  type ParagraphFrame,
} from './framed-paragraphs.ts'
import { RowSpaces, setSpace } from './row-spaces.ts'
import type { ParagraphBorder } from './styles/paragraph-properties.ts'
import type { Margins } from './tables/cell-margins.ts'
import type { ReadParagraph, WordsAcross } from './text/paragraph-builder.ts'

/** px between text and the lines above and below it, at least */
const lineDistance = 1

/** px; a number in a small circle has no room for lines beside its paragraph */
const narrowestFrame = 50

/** Blocks below each other: paragraphs, tables and the ends of pages. */
export class BlockRow {
  readonly nodes: NodeJson[] = []
  readonly #joinsSpacing: boolean
  readonly #spaces: RowSpaces
  /** px that its lines are wide */
  #width: number
  #margins: Margins | undefined
  #frame: OpenFrame | undefined
  /** lines of drawings that stand lower than the last paragraph */
  #lower: readonly LowerLine[] = []

  constructor(joinsSpacing: boolean, width: number, margins?: Margins) {
    this.#joinsSpacing = joinsSpacing
    this.#spaces = new RowSpaces(this.nodes, joinsSpacing)
    this.#width = width
    this.#margins = margins
  }

  /** What follows stands between other margins. */
  changeSides(width: number, margins?: Margins): void {
    if (this.#width === width && this.#margins?.left === margins?.left) return
    this.#placeLower()
    this.#endFrame()
    this.#spaces.changeSides(width > this.#width)
    this.#width = width
    this.#margins = margins
  }

  addParagraph(paragraph: ReadParagraph): void {
    this.#placeLower(paragraph)
    this.#addText(paragraph)
    this.#lower = [...this.#lower, ...paragraph.below]
  }

  /** Drawings that stand lower have the text above them that fits there, such as the next paragraph. */
  #placeLower(next?: ReadParagraph): void {
    const [first, ...others] = this.#lower
    if (!first) return
    if (next && !next.breaksPage) {
      const height = next.heightIn(this.#width)
      if (height - (next.properties.after ?? 0) <= first.gap) {
        this.#lower = [{ ...first, gap: Math.max(0, first.gap - height) }, ...others]
        return
      }
    }
    this.#lower = []
    this.#endFrame()
    this.#spaces.forgetLast()
    for (const { line, gap } of [first, ...others]) {
      this.nodes.push({ ...line, attrs: { ...line.attrs, paddingTop: round(gap) } })
    }
  }

  #addText(paragraph: ReadParagraph): void {
    const look = frameOf(paragraph)
    const isBetweenLines = Boolean(look?.distances.left || look?.distances.right)
    if (look && (this.#width >= narrowestFrame || !isBetweenLines)) this.#addFramed(paragraph, look)
    else {
      this.#endFrame()
      this.#addFlowing(paragraph)
    }
  }

  /** A paragraph with lines around itself, which stands in one table with those above that have the same. */
  #addFramed(paragraph: ReadParagraph, look: ParagraphFrame): void {
    const { parts, above, endsInBreak, endsColumns } = paragraph
    if (above.length > 0) {
      this.#endFrame()
      this.#addFlowing({ ...paragraph, parts: [], endsInBreak: false })
    }
    // A line for the break alone would stand as an empty frame at the end of the page.
    const first = this.#isPageBegun && beginsInBreak(paragraph) ? 1 : 0
    parts.forEach((part, index) => {
      if (index > 0) this.breakPage(endsColumns[index - 1])
      if (index < first) return
      let frame = this.#frame
      if (frame?.look.key !== look.key) {
        this.#endFrame()
        this.#spaces.beginFrame(paragraph, this.#marginAbove)
        const row = new BlockRow(this.#joinsSpacing, this.#width)
        frame = this.#frame = { look, first: paragraph, row, height: 0, unmeasured: [] }
      }
      const shown = parts.length === 1 ? this.#liftLower(part, paragraph, frame) : part
      const inner = insideFrame(paragraph, this.#liftOverPage(shown), look)
      // The space above the first one stands above the frame.
      frame.row.addParagraph(frame.row.nodes.length === 0 ? withoutSpaceAbove(inner) : inner)
      frame.unmeasured.push(paragraph)
    })
    if (endsInBreak) this.breakPage(endsColumns.at(-1))
  }

  /** In a table, its cell would stand for the page: such drawings go to the paragraph above that. */
  #liftOverPage(part: NodeJson): NodeJson {
    const { lifted, rest } = liftDrawings(part, isOverPage)
    if (lifted.length === 0) return part
    if (this.nodes.at(-1)?.type !== 'paragraph') this.nodes.push(flatParagraph())
    const above = this.nodes.at(-1)!
    above.content = [...lifted, ...(above.content ?? [])]
    return rest
  }

  /**
   * The lines around a text end with it. Its cell would also have room for drawings that stand below the text: these go
   * to a paragraph above the frame.
   */
  #liftLower(part: NodeJson, paragraph: ReadParagraph, frame: OpenFrame): NodeJson {
    if (!part.content?.some(isObstacle)) return part
    const height = paragraph.heightIn(this.#width) - (paragraph.properties.after ?? 0)
    const isLower = (node: NodeJson) => isObstacle(node) && topOfObstacle(node) >= height
    const { lifted, rest } = liftDrawings(part, isLower)
    if (lifted.length === 0) return part
    for (const above of frame.unmeasured.splice(0)) frame.height += above.heightIn(this.#width)
    const content = lifted.map(node => lowered(node, frame.height))
    this.nodes.push({ ...flatParagraph(), content })
    return rest
  }

  /** Like `#liftLower`, for those that reach below the only text between its lines, but stand beside its words. */
  #liftBeside(
    text: NodeJson,
    paragraph: ReadParagraph,
    frame: ParagraphFrame,
    words: WordsAcross,
  ): NodeJson {
    if (!text.content?.some(isObstacle)) return text
    const height = paragraph.heightIn(this.#width)
    const isBeside = (node: NodeJson) => {
      if (!isObstacle(node)) return false
      const { obstacle } = configOf(moveOutside([node], frame)[0]!)!
      const { left, right, bottom } = obstacle!
      return bottom > height && (left >= words.right || right <= words.left)
    }
    const { lifted, rest } = liftDrawings(text, isBeside)
    if (lifted.length === 0) return text
    const above = flatParagraph()
    above.attrs!.keepWithNext = true
    this.nodes.push({ ...above, content: moveOutside(lifted, frame) })
    return rest
  }

  #endFrame(): void {
    if (!this.#frame) return
    const { look, first, row } = this.#frame
    this.#frame = undefined
    const { left = 0, right = 0 } = this.#margins ?? {}
    const { top, bottom } = look.borders
    const content = row.finish()
    content[0]!.attrs = { ...content[0]!.attrs, paddingTop: distanceOf(top) }
    this.#spaces.endFrame(row.#spaces, distanceOf(bottom))
    // Headings stand beside drawings, too.
    const words = content.length === 1 ? first.wordsIn(this.#width) : undefined
    if (words) content[0] = this.#liftBeside(content[0]!, first, look, words)
    this.nodes.push(frameNode(look, content, this.#width + left + right, words))
  }

  #addFlowing(paragraph: ReadParagraph): void {
    const { parts, above, base, properties, endsColumns } = paragraph
    if (this.#isPageBegun && beginsInBreak(paragraph)) {
      // A line for the break alone could be all that stands on a page.
      this.breakPage(endsColumns[0])
      const rest = { parts: parts.slice(1), endsColumns: endsColumns.slice(1) }
      this.#addFlowing(withoutSpaceAbove({ ...paragraph, ...rest }))
      return
    }
    // Nobody sees it: the next one follows the one above it.
    if (parts.length === 0 && above.length === 0 && !paragraph.endsInBreak) return
    this.nodes.push(...above)
    const margin = this.#marginAbove
    const { space, ofTable } = this.#spaces.above(paragraph)
    const [first] = parts
    const last = parts.at(-1)
    const before = space + margin
    const top = first && above.length === 0 ? this.#spaces.leaveGround(first, before) : before
    parts.forEach((part, index) => {
      if (index > 0) this.breakPage(endsColumns[index - 1])
      this.nodes.push(part)
    })
    if (first) setSpace(first, 'paddingTop', top, base.before)
    // Drawings count from where the paragraph's own space begins.
    if (first && margin + ofTable > 0) moveDrawings(first, margin + ofTable)
    if (last && last !== first) setSpace(last, 'paddingTop', 0, base.before)
    if (first && last !== first) setSpace(first, 'paddingBottom', 0, base.after)
    const after = this.#spaces.below(properties)
    if (last) setSpace(last, 'paddingBottom', after, base.after)
    if (paragraph.endsInBreak) this.#breakBelow(paragraph, after)
    else this.#spaces.setLast(paragraph, last, last ? after : 0)
  }

  /** `after` is the space below what is left of the paragraph behind the break at its end. */
  #breakBelow(paragraph: ReadParagraph, after: number): void {
    const { parts, endsColumns, endOnNextPage: rest, base } = paragraph
    const isEmpty = parts.length === 0
    // The author left a page free.
    if (isEmpty && this.nodes.at(-1)?.type === 'page_break') this.nodes.push(flatParagraph())
    for (const endsColumn of isEmpty ? endsColumns : endsColumns.slice(-1)) {
      this.breakPage(endsColumn)
    }
    if (!rest) return
    setSpace(rest, 'paddingTop', 0, base.before)
    setSpace(rest, 'paddingBottom', after, base.after)
    this.nodes.push(rest)
    this.#spaces.setLast(paragraph, rest, after)
  }

  get #isPageBegun(): boolean {
    const last = this.nodes.at(-1)
    return this.#frame !== undefined || (last !== undefined && last.type !== 'page_break')
  }

  /** px that the margins keep above the next block */
  get #marginAbove(): number {
    return this.nodes.length === 0 ? (this.#margins?.top ?? 0) : 0
  }

  /** Adds a table. */
  addBlock(node: NodeJson): void {
    this.#placeLower()
    this.#endFrame()
    this.#spaces.beginBlock()
    this.nodes.push(node)
  }

  /** A page that has just begun isn't ended again. With `endsColumn`, it only is where there is no other column. */
  breakPage(endsColumn = false): void {
    this.#placeLower()
    this.#endFrame()
    this.#spaces.endPage()
    const last = this.nodes.at(-1)
    if (endsColumn) this.nodes.push({ type: 'page_break', attrs: { endsColumn } })
    else if (last?.attrs?.endsColumn) delete last.attrs
    else if (last && last.type !== 'page_break') this.nodes.push({ type: 'page_break' })
  }

  /** The blocks of a container, all of which begin with a paragraph. */
  finish(): NodeJson[] {
    this.#placeLower()
    this.#endFrame()
    this.#spaces.end(this.#margins?.bottom ?? 0)
    return this.#withFirstParagraph()
  }

  /** Like `finish`, for text that others stand below, such as that of a header or box: the space below its last lines counts. */
  finishInside(): NodeJson[] {
    this.#placeLower()
    this.#endFrame()
    this.#spaces.endInside(this.#margins?.bottom ?? 0)
    return this.#withFirstParagraph()
  }

  #withFirstParagraph(): NodeJson[] {
    if (this.nodes[0]?.type !== 'paragraph') this.nodes.unshift(flatParagraph(this.#margins?.top))
    return this.nodes
  }
}

/** Paragraphs that stand between the same lines, as far as they were read */
interface OpenFrame {
  readonly look: ParagraphFrame
  readonly first: ReadParagraph
  readonly row: BlockRow
  /** px, without those that nobody has measured yet */
  height: number
  readonly unmeasured: ReadParagraph[]
}

export function beginsInBreak({ parts, above }: ReadParagraph): boolean {
  return parts.length > 1 && !parts[0]!.content && above.length === 0
}

const withoutSpaceAbove = (paragraph: ReadParagraph): ReadParagraph => ({
  ...paragraph,
  properties: { ...paragraph.properties, before: 0, autoBefore: false },
})

function distanceOf(line: ParagraphBorder | undefined): number {
  return line?.width ? Math.max(line.space, lineDistance) : 0
}
