import type { TextChunk } from './chunk-list.ts'
import { findEndingSpaces } from './ending-spaces.ts'
import type { LineWrapContext } from './line-wrap-context.ts'
import { narrowSpaces } from './narrow-spaces.ts'
import type { TextFitter } from './text-fitter.ts'
import type { TextSegmenter } from './text-segmenter.ts'

/** px by which a word and its pieces may differ */
const roundingError = 0.5

/**
 * The room that a line's spaces give up for one more word. It is there for the chunk that is being placed alone: `settle` or
 * `giveBack` ends it before the next one.
 */
export class GainedRoom {
  readonly #text: string
  readonly #segmenter: TextSegmenter
  readonly #fitter: TextFitter
  #width = 0

  /** `text` is the joined one that the segmenter cuts. */
  constructor(text: string, segmenter: TextSegmenter, fitter: TextFitter) {
    this.#text = text
    this.#segmenter = segmenter
    this.#fitter = fitter
  }

  /** px */
  get width(): number {
    return this.#width
  }

  /** Makes the line's spaces narrower if the chunk, its next word, fits then. */
  gain(context: LineWrapContext, { from, to }: TextChunk): boolean {
    const word = this.#width > 0 ? undefined : this.#measureWord(from, to)
    if (word === undefined) return false
    const { count, width } = this.#measureSpaces(context)
    if (count === 0) return false
    const last = from - findEndingSpaces(this.#text.slice(0, from))
    const room = context.getRemainingWidth() + context.getFilledWidth()
    // px that the words before leave free, with the spaces behind them and without
    const rest = room - context.getCommittedWidth()
    const free = rest + (last * width) / count
    const lacking = Math.max(0, word - rest)
    const lost = narrowSpaces({ count, width, last, free, lacking })
    if (lost === undefined) return false
    this.#width = lacking + roundingError
    context.narrowSpaces(lost)
    return true
  }

  /** The word has its place: the spaces stay as they are. */
  settle(): void {
    this.#width = 0
  }

  /** The word goes to the next line all the same. */
  giveBack(context: LineWrapContext): void {
    if (this.#width > 0) context.narrowSpaces(0)
    this.#width = 0
  }

  /** Those that may be narrower: what stands before a tab keeps its place. */
  #measureSpaces(context: LineWrapContext): { readonly count: number; readonly width: number } {
    let count = 0
    let width = 0
    for (let index = context.getInlineCount() - 1; index >= 0; index--) {
      const { item, text, displayStyle } = context.getInlineResult(index)!
      if (item.type === 'tab') break
      const own = text.split(' ').length - 1
      if (own === 0) continue
      count += own
      width += own * this.#fitter.measureText(' ', { style: displayStyle }).metrics.width
    }
    return { count, width }
  }

  /** px from the text before it, without the spaces at its end; undefined where there is more than text */
  #measureWord(from: number, to: number): number | undefined {
    const end = from + findEndingSpaces(this.#text.slice(from, to))
    let width = 0
    for (let at = from; at < end; ) {
      const meta = this.#segmenter.findTextMeta(at)
      if (meta.metrics) return undefined
      const next = Math.min(meta.to, end)
      const text = this.#text.slice(at, next)
      width += this.#fitter.measureDistance(this.#text, at, meta)
      width += this.#fitter.measureText(text, { style: meta.style }).metrics.width
      at = next
    }
    return width
  }
}
