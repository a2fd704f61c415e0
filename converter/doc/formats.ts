import { attempt } from '../attempt.ts'
import { type BinaryView, nothing } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { type CharacterFormat, readCharacterFormat } from './character-format.ts'
import type { DocumentHead } from './document-head.ts'
import type { DocumentText } from './document-text.ts'
import type { TextRuns } from './format-runs.ts'
import { type ParagraphFormat, readParagraphFormat } from './paragraph-format.ts'
import type { Styles } from './styles.ts'

/** Bytes of modifiers that take about as long as an element. Thousands of texts may name the same long list. */
const bytesOfElement = 64

/**
 * Finds how characters and paragraphs look. Equal formats are read once, as `FormatRuns` gives the same object for them. Only
 * those of text pieces with changes of their own (`modifiers`) are read each time.
 */
export class Formats {
  readonly #text: DocumentText
  readonly #data: BinaryView
  readonly #budget: ReadingBudget
  readonly #styles: Styles
  readonly #runs: TextRuns
  readonly #paragraphs = new Map<BinaryView, ParagraphFormat>()
  /** by the style of their paragraph */
  readonly #characters = new Map<number, Map<BinaryView, CharacterFormat>>()

  constructor(
    head: DocumentHead,
    text: DocumentText,
    styles: Styles,
    runs: TextRuns,
    budget: ReadingBudget,
  ) {
    this.#text = text
    this.#data = head.data
    this.#budget = budget
    this.#styles = styles
    this.#runs = runs
  }

  /** The format of the paragraph that the character ends. */
  paragraphAt(character: number): ParagraphFormat {
    const { modifiers } = this.#text.pieceAt(character)
    const { format } = this.#runs.paragraphs.at(this.#text.placeOf(character))
    const runsLeft = (style: number) => this.#styles.runsLeft(style)
    const readLong = (place: number) => this.#counted(this.#longList(place))
    const read = () => readParagraphFormat(format, this.#counted(modifiers), readLong, runsLeft)
    return modifiers.length > 0 ? read() : remembered(this.#paragraphs, format, read)
  }

  /** Whether a paragraph's format ends with the character. */
  endsParagraph(character: number): boolean {
    const { characterSize } = this.#text.pieceAt(character)
    const place = this.#text.placeOf(character)
    return this.#runs.paragraphs.at(place).to === place + characterSize
  }

  /** The format of the character in a paragraph of this style, and of those after it up to `to`. */
  charactersAt(character: number, style: number): { format: CharacterFormat; to: number } {
    const { modifiers, characterSize, to } = this.#text.pieceAt(character)
    const place = this.#text.placeOf(character)
    const run = this.#runs.characters.at(place)
    const count = Math.max(1, Math.ceil((run.to - place) / characterSize))
    // What both styles switch on is off again.
    const isOn = (toggle: string, own: number | undefined) =>
      this.#styles.isOn(style, toggle) !== (own !== undefined && this.#styles.isOn(own, toggle))
    const context = { fonts: this.#styles.fonts, isOn }
    const read = () => readCharacterFormat([run.format, this.#counted(modifiers)], context)
    const format =
      modifiers.length > 0
        ? read()
        : remembered(
            remembered(this.#characters, style, () => new Map()),
            run.format,
            read,
          )
    return { format, to: Math.min(to, character + count) }
  }

  #longList(place: number): BinaryView {
    const read = () => this.#data.part(place + 2, this.#data.u16(place))
    return attempt('A long format', read) ?? nothing
  }

  #counted(list: BinaryView): BinaryView {
    this.#budget.addElements(Math.floor(list.length / bytesOfElement))
    return list
  }
}

function remembered<Key, Value>(known: Map<Key, Value>, key: Key, read: () => Value): Value {
  let value = known.get(key)
  if (value === undefined) {
    value = read()
    known.set(key, value)
  }
  return value
}
