import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { ListNumbers } from './lists/list-tables.ts'
import { BlockStack } from './tables/block-stack.ts'
import type { RowFormat } from './tables/row-format.ts'
import { type CharacterFormat, makeRunProperties } from './text/character-format.ts'
import type { FontTable } from './text/font-table.ts'
import { makeParagraphProperties, type ParagraphFormat } from './text/paragraph-format.ts'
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
  #runs: XmlElement[] = []
  /** The paragraph's number or bullet as text, for readers that don't count. */
  #marker: XmlElement[] = []
  #text = ''
  /** what parts the last field's instruction from its result */
  #resultStart: XmlElement | undefined
  /** the properties written for each format: many runs share one */
  readonly #written = new WeakMap<CharacterFormat, XmlElement>()
  /** for each format, the same one with letters that run to the left */
  readonly #leftward = new WeakMap<CharacterFormat, CharacterFormat>()
  /** Of the text that waits to become a run. */
  #format: CharacterFormat = {}

  constructor(looks: Looks, budget: ReadingBudget) {
    this.#looks = looks
    this.#budget = budget
    this.#blocks = new BlockStack(looks.colors, budget)
  }

  addText(text: string, format: CharacterFormat): void {
    if (format.isDeleted) return
    if (format !== this.#format) this.#endRun()
    this.#format = format
    this.#text += text
  }

  /** Something among the text: a tab, a picture, a part of a field. */
  addElement(element: XmlElement, format: CharacterFormat): void {
    if (format.isDeleted) return
    this.#endRun()
    this.#runs.push(this.#makeRun(element, format))
  }

  /** What is written until the given function is called is the paragraph's marker. */
  startMarker(): () => void {
    this.#endRun()
    const start = this.#runs.length
    return () => {
      this.#endRun()
      this.#marker = this.#runs.splice(start)
    }
  }

  /** A place between letters, such as one that links lead to. */
  addMark(mark: XmlElement): void {
    this.#endRun()
    this.#runs.push(mark)
  }

  /** `form` describes the blank of a form that the field is. */
  beginField(instruction: string, format: CharacterFormat, form?: XmlElement): void {
    this.#addFieldMark('begin', format, form)
    this.addElement(makeElement('w:instrText', {}, [instruction]), format)
    this.#addFieldMark('separate', format)
    this.#resultStart = this.#runs.at(-1)
  }

  /** Without a result the text may stand in the instruction: "[Click here]" in templates. */
  endField(format: CharacterFormat): void {
    this.#endRun()
    if (this.#resultStart && this.#runs.at(-1) === this.#resultStart) this.#runs.pop()
    this.#addFieldMark('end', format)
  }

  /** `mark` is the look of the sign that ends the paragraph. It gives an empty one its height. */
  endParagraph(format: ParagraphFormat, mark: CharacterFormat, section?: XmlElement): void {
    this.#endRun()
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
      makeElement('w:p', {}, [properties, ...(list === undefined ? marker : []), ...this.#runs]),
      depth,
    )
    this.#runs = []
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
    this.#endRun()
    if (this.#runs.length > 0) this.endParagraph(format, this.#format)
    return this.#blocks.finish()
  }

  #addFieldMark(type: string, format: CharacterFormat, form?: XmlElement): void {
    this.addElement(makeElement('w:fldChar', { 'w:fldCharType': type }, [form]), format)
  }

  #endRun(): void {
    if (!this.#text) return
    const text = makeElement('w:t', { 'xml:space': 'preserve' }, [this.#text])
    const isLeftward = isUnmarkedRightToLeft(this.#text, this.#format)
    const format = isLeftward ? this.#leftwardOf(this.#format) : this.#format
    this.#runs.push(this.#makeRun(text, format))
    this.#text = ''
  }

  #leftwardOf(format: CharacterFormat): CharacterFormat {
    const made = this.#leftward.get(format) ?? { ...format, isAsian: false, isRightToLeft: true }
    this.#leftward.set(format, made)
    return made
  }

  #makeRun(content: XmlElement, format: CharacterFormat): XmlElement {
    let look = this.#written.get(format)
    if (!look) {
      look = makeRunProperties(format, this.#looks.fonts, this.#looks.colors)
      this.#written.set(format, look)
    }
    return makeElement('w:r', {}, [look, content])
  }
}

const latinLetter = /\p{Script=Latin}/u

/**
 * Whether a text runs to the left though its run doesn't say so: some programs describe the look of such letters once
 * for a paragraph, and mark only the words that differ.
 */
const isUnmarkedRightToLeft = (
  text: string,
  { isRightToLeft, rightToLeft }: CharacterFormat,
): boolean =>
  !isRightToLeft &&
  rightToLeft !== undefined &&
  rightToLeftLetter.test(text) &&
  !latinLetter.test(text)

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
