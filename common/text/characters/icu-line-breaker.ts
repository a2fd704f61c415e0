import { LineBreaker } from 'linebreak'

export interface BreakRecord {
  /** the offset before which a line may end */
  readonly position: number
}

/**
 * Letters and marks of the scripts that write no spaces between words (Thai, Lao, Myanmar, Khmer): their
 * breaks take a dictionary.
 */
const dictionaryRun =
  /(?:(?=[\p{L}\p{M}])[\p{Script=Thai}\p{Script=Lao}\p{Script=Myanmar}\p{Script=Khmer}])+/gu
/** Their blocks: a test that costs little where there are none, as in most texts. */
const dictionaryBlocks = /[\u0e00-\u0eff\u1000-\u109f\u1780-\u17ff\ua9e0-\ua9ff\uaa60-\uaa7f]/

let wordSegmenter: Intl.Segmenter | undefined

/** The breaks that Unicode's line breaking algorithm allows in one text, and the dictionary's. */
export class IcuLineBreaker {
  readonly textLength: number
  readonly #text: string
  readonly #breaker: LineBreaker
  readonly #hasDictionaryLetters: boolean
  /** For each offset up to the last known break, the first break after it. */
  readonly #breakAfter: BreakRecord[] = []
  #pos = 0

  constructor(text: string) {
    this.textLength = text.length
    this.#text = text
    this.#breaker = new LineBreaker(text)
    this.#hasDictionaryLetters = dictionaryBlocks.test(text)
  }

  /** Moves to an offset; a negative one counts from the end. Beyond the text, moves to its end and gives false. */
  seek(pos: number): boolean {
    const offset = pos < 0 ? pos + this.textLength : pos
    const isInside = offset >= 0 && offset <= this.textLength
    this.#pos = isInside ? offset : this.textLength
    return isInside
  }

  /** Moves to the next break; undefined when there is none. */
  nextToPos(): BreakRecord | undefined {
    if (this.#pos >= this.textLength) return undefined
    while (this.#breakAfter.length <= this.#pos) {
      if (!this.#findMore()) return undefined
    }
    const found = this.#breakAfter[this.#pos]!
    this.#pos = found.position
    return found
  }

  /** The same from `pos` on, where that is given. */
  next(pos?: number): BreakRecord | undefined {
    if (pos !== undefined) this.seek(pos)
    return this.nextToPos()
  }

  #findMore(): boolean {
    const found = this.#breaker.nextBreak()
    if (!found) return false
    if (this.#hasDictionaryLetters) this.#addWordBreaks(found.position)
    this.#addBreak(found.position)
    return true
  }

  #addWordBreaks(to: number): void {
    const from = this.#breakAfter.length
    for (const run of this.#text.slice(from, to).matchAll(dictionaryRun)) {
      // Browsers choose the dictionary by the letters, whatever the language.
      wordSegmenter ??= new Intl.Segmenter('th', { granularity: 'word' })
      for (const { index } of wordSegmenter.segment(run[0])) {
        if (index > 0) this.#addBreak(from + run.index + index)
      }
    }
  }

  #addBreak(position: number): void {
    const record = { position }
    while (this.#breakAfter.length < position) this.#breakAfter.push(record)
  }
}
