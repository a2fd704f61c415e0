import type { NodeJson } from '../../document-json.ts'
import {
  isObstacle,
  type LiftedDrawings,
  liftDrawings,
  lowered,
  obstacleOf,
} from '../drawings/moved-drawings.ts'
import type { ReadParagraph, WordsAcross } from '../text/paragraph-builder.ts'
import { borderTable } from './border-table.ts'
import { withoutSpaceAbove } from './paragraph-spaces.ts'
import { insideBorders, type SharedBorders, shiftDrawings, shiftInside } from './shared-borders.ts'
import type { UpperParagraph } from './space-rules.ts'
import { SpacedBlocks } from './spaced-blocks.ts'

interface FinishedGroup {
  readonly table: NodeJson
  /** drawings that belong above the table, as they reach below it beside its words */
  readonly beside: readonly NodeJson[]
  readonly last: UpperParagraph
}

/** Paragraphs that stand between the same borders, as far as they were read */
export class BorderedGroup {
  readonly borders: SharedBorders
  readonly #first: ReadParagraph
  /** px that the lines of the text around it are wide */
  readonly #width: number
  readonly #blocks: SpacedBlocks
  /** px that its paragraphs are high, without those that nobody has measured yet */
  #height = 0
  #unmeasured: ReadParagraph[] = []

  constructor(borders: SharedBorders, first: ReadParagraph, width: number, joinsSpacing: boolean) {
    this.borders = borders
    this.#first = first
    this.#width = width
    this.#blocks = new SpacedBlocks(joinsSpacing)
  }

  /** `part` is one of the paragraph's parts. */
  add(part: NodeJson, paragraph: ReadParagraph): void {
    const inner = insideBorders(paragraph, part, this.borders)
    // The space above the first one stands above the table.
    this.#blocks.addParagraph(this.#blocks.nodes.length === 0 ? withoutSpaceAbove(inner) : inner)
    this.#unmeasured.push(paragraph)
  }

  /**
   * Takes those drawings out of the next part that stand below its words: borders end with the text, but the cell
   * between them would have room for the drawings. They count from the top of the group then. To be called before `add`.
   */
  liftLower(part: NodeJson, paragraph: ReadParagraph): LiftedDrawings {
    // Only whole paragraphs are measured.
    const isWhole = paragraph.parts.length === 1
    if (!isWhole || !part.content?.some(isObstacle)) return { lifted: [], rest: part }
    const height = paragraph.heightIn(this.#width) - (paragraph.properties.after ?? 0)
    const isLower = (node: NodeJson) => {
      const obstacle = obstacleOf(node)
      return obstacle !== undefined && obstacle.top >= height
    }
    const { lifted, rest } = liftDrawings(part, isLower)
    return { lifted: lifted.map(node => lowered(node, this.#measureHeight())), rest }
  }

  #measureHeight(): number {
    for (const paragraph of this.#unmeasured) this.#height += paragraph.heightIn(this.#width)
    this.#unmeasured = []
    return this.#height
  }

  /** `outerWidth` is that of the text around it with its margins, in px. */
  finish(outerWidth: number): FinishedGroup {
    const { top, bottom } = this.borders.distances
    const { nodes, last } = this.#blocks.finishBordered({ before: top, after: bottom })
    if (nodes.length > 1) {
      return { table: borderTable(this.borders, nodes, outerWidth), beside: [], last }
    }
    // It may be a heading, which stands beside drawings as the text around it does.
    const words = this.#first.wordsIn(this.#width)
    const { lifted, rest } = this.#liftBeside(nodes[0]!, words)
    return { table: borderTable(this.borders, [rest], outerWidth, words), beside: lifted, last }
  }

  /** Takes those drawings out of the group's only text that reach below it, but stand beside its words. */
  #liftBeside(text: NodeJson, words: WordsAcross): LiftedDrawings {
    if (!text.content?.some(isObstacle)) return { lifted: [], rest: text }
    const height = this.#first.heightIn(this.#width)
    const shift = shiftInside(this.borders)
    const isBeside = (node: NodeJson) => {
      const obstacle = obstacleOf(node)
      if (!obstacle) return false
      const { left, right, bottom } = obstacle
      return bottom > height && (left - shift >= words.right || right - shift <= words.left)
    }
    const { lifted, rest } = liftDrawings(text, isBeside)
    return { lifted: shiftDrawings(lifted, -shift), rest }
  }
}
