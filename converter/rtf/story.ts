import type { ReadingBudget } from '../container/reading-budget.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { ListNumbers } from './lists/list-numbers.ts'
import { StoryRuns } from './story-runs.ts'
import { BlockStack } from './tables/block-stack.ts'
import type { RowFormat } from './tables/row-format.ts'
import type { CharacterFormat } from './text/character-format.ts'
import type { FontTable } from './text/font-table.ts'
import type { ParagraphFormat } from './text/paragraph-format.ts'
import { makeParagraphProperties } from './text/paragraph-properties.ts'
import { makeRunProperties } from './text/run-properties.ts'
import type { StyleTable } from './text/style-table.ts'

/** What a text's looks refer to. */
export interface Looks {
  readonly fonts: FontTable
  readonly styles: StyleTable
  readonly lists: ListNumbers
  readonly colors: readonly (string | undefined)[]
}

/** What a paragraph consists of beside its text and tab stops, roughly */
const elementsOfParagraph = 10

/** Writes one text of a document: its body, a header, a note. */
export class Story {
  readonly #looks: Looks
  readonly #budget: ReadingBudget
  readonly #blocks: BlockStack
  /** of the paragraph that is being written, as is the next one */
  readonly runs: StoryRuns
  /** The paragraph's number or bullet as text, for readers that don't count. */
  #marker: XmlElement[] = []

  constructor(looks: Looks, budget: ReadingBudget) {
    this.#looks = looks
    this.#budget = budget
    this.#blocks = new BlockStack(looks.colors, budget)
    this.runs = new StoryRuns(looks)
  }

  /** What is written until the given function is called is the paragraph's marker. */
  startMarker(): () => void {
    const start = this.runs.count
    return () => {
      this.#marker = this.runs.take(start)
    }
  }

  /** `mark` is the look of the sign that ends the paragraph. It gives an empty one its height. */
  endParagraph(format: ParagraphFormat, mark: CharacterFormat, section?: XmlElement): void {
    const runs = this.runs.take()
    this.#budget.addElements(elementsOfParagraph + (format.tabs?.length ?? 0))
    const { fonts, colors, styles, lists } = this.#looks
    const { outlineLevel = styles.headingLevel(format.style) } = format
    const list = lists.idOf(format.list)
    const marker = this.#marker
    this.#marker = []
    const placed = list !== undefined && beginsWithTab(marker) ? withNumberAtStop(format) : format
    const whole = { ...placed, outlineLevel, list }
    const { name, attributes, children } = makeParagraphProperties(whole, colors)
    const look = makeRunProperties({ ...mark, isAsian: false }, fonts, colors)
    const properties = makeElement(name, attributes, [...children, look, section])
    const depth = format.depth ?? 0
    this.#blocks.add(
      makeElement('w:p', {}, [properties, ...(list === undefined ? marker : []), ...runs]),
      depth,
    )
  }

  startRowFormat(format: ParagraphFormat): RowFormat {
    return this.#blocks.startRowFormat(format.depth ?? 1)
  }

  endCell(format: ParagraphFormat, mark: CharacterFormat): void {
    const depth = Math.max(format.depth ?? 1, 1)
    this.endParagraph({ ...format, depth }, mark)
    this.#blocks.endCell(depth)
  }

  endRow(format: ParagraphFormat): void {
    this.#blocks.endRow(format.depth ?? 1)
  }

  /** All of it. A text that no paragraph ends still counts. */
  finish(format: ParagraphFormat): XmlElement[] {
    if (this.runs.count > 0) this.endParagraph(format, this.runs.format)
    return this.#blocks.finish()
  }
}

const beginsWithTab = ([first]: readonly XmlElement[]): boolean =>
  childElement(first, 'w:tab') !== undefined

/**
 * Editors on Macs write a tab before each number, so that it stands at the first tab stop. Only the number's text for
 * older readers shows that.
 */
function withNumberAtStop(format: ParagraphFormat): ParagraphFormat {
  const { left = 0, tabs: [stop, ...tabs] = [] } = format
  if (!stop || stop.position >= left) return format
  return { ...format, firstLine: stop.position - left, tabs }
}
