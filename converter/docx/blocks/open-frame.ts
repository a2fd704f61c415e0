import type { NodeJson } from '../../document-json.ts'
import { configOf } from '../../node-attrs.ts'
import {
  isObstacle,
  type LiftedDrawings,
  liftDrawings,
  lowered,
  topOfObstacle,
} from '../drawings/moved-drawings.ts'
import type { ParagraphBorder } from '../styles/paragraph-properties.ts'
import type { ReadParagraph, WordsAcross } from '../text/paragraph-builder.ts'
import { frameNode } from './frame-table.ts'
import { insideFrame, type ParagraphFrame, shiftDrawings, shiftInside } from './paragraph-frame.ts'
import { withoutSpaceAbove } from './paragraph-spaces.ts'
import type { UpperParagraph } from './space-rules.ts'
import { SpacedBlocks } from './spaced-blocks.ts'

/** px between text and the lines above and below it, at least */
const lineDistance = 1

interface FinishedFrame {
  readonly table: NodeJson
  /** drawings that belong above the table, as they reach below it beside its words */
  readonly beside: readonly NodeJson[]
  readonly last: UpperParagraph
}

/** Paragraphs that stand between the same lines, as far as they were read */
export class OpenFrame {
  readonly look: ParagraphFrame
  readonly #first: ReadParagraph
  /** px that the lines of the text around it are wide */
  readonly #width: number
  readonly #blocks: SpacedBlocks
  /** px that its paragraphs are high, without those that nobody has measured yet */
  #height = 0
  #unmeasured: ReadParagraph[] = []

  constructor(look: ParagraphFrame, first: ReadParagraph, width: number, joinsSpacing: boolean) {
    this.look = look
    this.#first = first
    this.#width = width
    this.#blocks = new SpacedBlocks(joinsSpacing)
  }

  /** `part` is one of the paragraph's parts. */
  add(part: NodeJson, paragraph: ReadParagraph): void {
    const inner = insideFrame(paragraph, part, this.look)
    // The space above the first one stands above the frame.
    this.#blocks.addParagraph(this.#blocks.nodes.length === 0 ? withoutSpaceAbove(inner) : inner)
    this.#unmeasured.push(paragraph)
  }

  /**
   * Takes those drawings out of the next part that stand below its words: the lines around a text end with it, but its
   * cell would have room for them. They count from the top of the frame then.
   */
  liftLower(part: NodeJson, paragraph: ReadParagraph): LiftedDrawings {
    // Only whole paragraphs are measured.
    const isWhole = paragraph.parts.length === 1
    if (!isWhole || !part.content?.some(isObstacle)) return { lifted: [], rest: part }
    const height = paragraph.heightIn(this.#width) - (paragraph.properties.after ?? 0)
    const isLower = (node: NodeJson) => isObstacle(node) && topOfObstacle(node) >= height
    const { lifted, rest } = liftDrawings(part, isLower)
    return { lifted: lifted.map(node => lowered(node, this.#measure())), rest }
  }

  #measure(): number {
    for (const paragraph of this.#unmeasured) this.#height += paragraph.heightIn(this.#width)
    this.#unmeasured = []
    return this.#height
  }

  /** `outerWidth` is that of the lines around it with the margins beside these, in px. */
  finish(outerWidth: number): FinishedFrame {
    const { top, bottom } = this.look.borders
    const distances = { before: distanceOf(top), after: distanceOf(bottom) }
    const { nodes, last } = this.#blocks.finishFramed(distances)
    if (nodes.length > 1)
      return { table: frameNode(this.look, nodes, outerWidth), beside: [], last }
    // Headings stand beside drawings, too.
    const words = this.#first.wordsIn(this.#width)
    const { lifted, rest } = this.#liftBeside(nodes[0]!, words)
    return { table: frameNode(this.look, [rest], outerWidth, words), beside: lifted, last }
  }

  /** Takes those drawings out of the frame's only text that reach below it, but stand beside its words. */
  #liftBeside(text: NodeJson, words: WordsAcross): LiftedDrawings {
    if (!text.content?.some(isObstacle)) return { lifted: [], rest: text }
    const height = this.#first.heightIn(this.#width)
    const shift = shiftInside(this.look)
    const isBeside = (node: NodeJson) => {
      if (!isObstacle(node)) return false
      const { left, right, bottom } = configOf(node)!.obstacle!
      return bottom > height && (left - shift >= words.right || right - shift <= words.left)
    }
    const { lifted, rest } = liftDrawings(text, isBeside)
    return { lifted: shiftDrawings(lifted, -shift), rest }
  }
}

function distanceOf(line: ParagraphBorder | undefined): number {
  return line?.width ? Math.max(line.space, lineDistance) : 0
}
