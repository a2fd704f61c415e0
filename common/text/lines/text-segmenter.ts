import { partitionPoint } from '#common/partition-point.ts'
import {
  BreakOpportunityIterator,
  type BreakSpaceType,
  defaultBreakSpaceType,
} from '../characters/break-opportunities.ts'
import { isAnySpace, isAsciiSpace } from '../characters/code-units.ts'
import type { ScriptRules } from '../characters/script-rules.ts'
import { ChunkList, type TextChunk } from './chunk-list.ts'
import type { DrawingStyle } from './drawing-style.ts'
import { type InlineItem, objectCharacter } from './inline-items.ts'
import type { LineBoxMetrics } from './line-box-metrics.ts'
import type { LineEnds } from './lines-before-ends.ts'
import { resolveWhiteSpaceRule, type WhiteSpaceOption } from './white-space-rule.ts'

/** An inline item's place in the paragraph's joined text. */
export interface TextMeta {
  readonly item: InlineItem
  readonly from: number
  readonly to: number
  readonly style?: DrawingStyle
  /** of everything but texts, which are measured while they are fitted */
  readonly metrics?: LineBoxMetrics
}

export interface SegmenterOptions {
  readonly scripts: ScriptRules | undefined
  readonly breakSpaceType?: BreakSpaceType
  readonly whiteSpaceRule?: WhiteSpaceOption
  readonly keepsKoreanWords?: boolean
  /** Lines end there, even within a word. */
  readonly lineEnds?: LineEnds | undefined
}

const lineFeed = 0x0a
const tab = 0x09
/** No line ends beside it. */
const joiner = '\u2060'

/** No line ends between these and a drawing after or before them. Drawings that touch may be one group. */
const clingsBefore = /["'([{«‹“‘„¿¡\u00a0\u2060\ufffc]/
const clingsAfter = /[!"'),./:;?\]}%»›”’…\s\u00a0\u2060\ufffc]/

/** Where a segment holds its spaces, and what counts as one. */
const spaceRuns: Readonly<
  Record<BreakSpaceType, { readonly atStart: boolean; readonly isSpace: (unit: number) => boolean }>
> = {
  before_every_spaces: { atStart: true, isSpace: isAnySpace },
  before_space_run: { atStart: true, isSpace: isAsciiSpace },
  after_space_run: { atStart: false, isSpace: isAsciiSpace },
  after_every_spaces: { atStart: false, isSpace: isAnySpace },
}

/** Cuts a paragraph's joined text into chunks, which cover it without gaps. */
export class TextSegmenter {
  readonly #text: string
  readonly #metas: readonly TextMeta[]
  readonly #options: SegmenterOptions
  #lastMetaIndex = -1

  constructor(text: string, metas: readonly TextMeta[], options: SegmenterOptions) {
    this.#text = text
    this.#metas = metas
    this.#options = options
  }

  iterateTextChunks(): IterableIterator<TextChunk> {
    const { whiteSpaceRule, lineEnds } = this.#options
    if (resolveWhiteSpaceRule(whiteSpaceRule).textWrapping !== 'wrap') return this.iterateOwnLines()
    const chunks = new ChunkList()
    this.#cutAtOpportunities(chunks)
    chunks.close(this.#text.length)
    for (const end of lineEnds?.keys() ?? []) chunks.endLine(end)
    return chunks.values()
  }

  /** What stands between forced breaks. */
  iterateOwnLines(): IterableIterator<TextChunk> {
    const chunks = new ChunkList()
    for (let at = this.#text.indexOf('\n'); at >= 0; at = this.#text.indexOf('\n', at + 1)) {
      chunks.close(at + 1, true)
    }
    chunks.close(this.#text.length)
    return chunks.values()
  }

  /** The item around the offset: at once for those who walk forward. */
  findTextMeta(offset: number): TextMeta {
    const metas = this.#metas
    for (let index = Math.max(this.#lastMetaIndex, 0); index <= this.#lastMetaIndex + 1; index++) {
      if (contains(metas[index], offset)) return this.#found(index)
    }
    const index = partitionPoint(metas, ({ to }) => to <= offset)
    if (contains(metas[index], offset)) return this.#found(index)
    const range = [metas[0]?.from, metas.at(-1)?.to].join(',')
    throw new Error(`Given position is out of range. pos: ${offset}, range: ${range}`)
  }

  #found(index: number): TextMeta {
    this.#lastMetaIndex = index
    return this.#metas[index]!
  }

  #cutAtOpportunities(chunks: ChunkList): void {
    const { breakSpaceType = defaultBreakSpaceType, scripts, keepsKoreanWords } = this.#options
    const run = Object.hasOwn(spaceRuns, breakSpaceType) ? spaceRuns[breakSpaceType] : undefined
    if (!run) throw new Error(`Invalid break space type: ${breakSpaceType}`)

    const text = this.#text
    const opportunities = new BreakOpportunityIterator(text, {
      breakSpaceType,
      scripts,
      keepsKoreanWords,
    })
    let nextObject = text.indexOf(objectCharacter)
    let from = 0
    for (let to = opportunities.next(0); to >= 0; to = opportunities.next(to)) {
      // The segment's spaces: tabs and line feeds are among them.
      let runFrom = from
      let runTo = to
      if (run.atStart) {
        runTo = from
        while (runTo < to && run.isSpace(text.charCodeAt(runTo))) runTo++
      } else {
        runFrom = to
        while (runFrom > from && run.isSpace(text.charCodeAt(runFrom - 1))) runFrom--
      }
      nextObject = this.#cutAroundObjects(chunks, from, to, nextObject)
      this.#cutAtControls(chunks, runFrom, runTo)
      // A tab goes with the text after it, whose width it may depend on.
      if (!this.#isTabItem(to - 1)) chunks.close(to)
      from = to
    }
  }

  /**
   * `firstObject` is the first one from the segment on, or −1. Gives the first one behind it: were each segment searched anew,
   * long texts would take the square of their length.
   */
  #cutAroundObjects(chunks: ChunkList, from: number, to: number, firstObject: number): number {
    const text = this.#text
    let at = firstObject
    for (; at >= 0 && at < to; at = text.indexOf(objectCharacter, at + 1)) {
      const { item } = this.findTextMeta(at)
      if (item.type !== 'object' || item.inlineText !== undefined) continue
      if (at > from && !clingsBefore.test(text[at - 1]!)) chunks.close(at)
      if (at + 1 < to && !clingsAfter.test(text[at + 1]!)) chunks.close(at + 1)
    }
    return at
  }

  #cutAtControls(chunks: ChunkList, from: number, to: number): void {
    const text = this.#text
    for (let at = from; at < to; at++) {
      if (text.charCodeAt(at) === lineFeed) chunks.close(at + 1, true)
      else if (this.#isTabItem(at) && text[at - 1] !== joiner) chunks.close(at)
    }
  }

  #isTabItem(offset: number): boolean {
    return this.#text.charCodeAt(offset) === tab && this.findTextMeta(offset).item.type === 'tab'
  }
}

function contains(meta: TextMeta | undefined, offset: number): boolean {
  return meta !== undefined && offset >= meta.from && offset < meta.to
}
