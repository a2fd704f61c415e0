import {
  type LineBoxMetrics,
  mergeLineBoxMetrics,
  normalizeLineBoxMetrics,
} from './line-box-metrics.ts'
import {
  concatInlineResults,
  type InlineResult,
  type LineEndReason,
  type LineResult,
  type LineSpaceOption,
  normalizeLineSpace,
} from './line-results.ts'

/** Marks an inline of the current line for later. */
export interface InlineTag {
  readonly id: string
  readonly inlineIndex: number
}

export interface LineWrapOptions {
  /** the room of a line, given its number from 0 on, the px above it, and where in the joined text it begins */
  readonly lineSpace:
    | LineSpaceOption
    | ((lineNumber: number, top: number, from: number) => LineSpaceOption)
  /** the least that every line's box holds */
  readonly defaultMetrics?: LineBoxMetrics | undefined
  /** of a line with nothing in it */
  readonly emptyMetrics?: LineBoxMetrics | undefined
  /** runs when the line has all that it will have */
  readonly onBeforeWrap?: (context: LineWrapContext, reason: LineEndReason) => void
  /** runs when the next line has taken over what was rolled back */
  readonly onAfterWrap?: (context: LineWrapContext) => void
}

export type InlineChanges = Partial<
  Pick<InlineResult, 'displayTextResult' | 'displayStyle' | 'displayTabStop'>
> & { readonly width?: number }

interface RolledBack {
  readonly inlines: readonly InlineResult[]
  /** in code units of the joined text */
  readonly length: number
  /** px */
  readonly width: number
  readonly tags: readonly InlineTag[]
}

/**
 * Fills lines piece by piece. Pieces are placed tentatively: `commit` keeps them, `rollback` takes them
 * off again, and `wrap` carries them over to the next line.
 */
export class LineWrapContext {
  readonly #options: LineWrapOptions
  readonly #lines: LineResult[] = []
  #line: LineResult
  /** up to where the paragraph's joined text is placed */
  #pos = 0
  #filledWidth: number
  #committedCount = 0
  #committedPos = 0
  #committedWidth: number
  /** A piece that goes on with the last committed inline, which stays as it is until the next commit. */
  #firstInlineExtend: InlineResult | undefined
  readonly #tags = new Map<string, InlineTag>()
  #height = 0

  constructor(options: LineWrapOptions) {
    this.#options = options
    this.#line = this.#startLine(0)
    this.#filledWidth = this.#line.metrics.width
    this.#committedWidth = this.#filledWidth
  }

  getPosition(): number {
    return this.#pos
  }

  getFilledWidth(): number {
    return this.#filledWidth
  }

  /** The width filled before the inline of this index. */
  getFilledWidthTo(index: number): number {
    const { inlines } = this.#line
    // From the end, as those who ask do so about one of the last: long lines stay cheap.
    let width = this.#filledWidth
    for (let i = inlines.length - 1; i >= index; i--) width -= inlines[i]!.metrics.width
    return index < this.#committedCount ? width - this.#extendWidth : width
  }

  /** The width filled by what is committed. */
  getCommittedWidth(): number {
    return this.#committedWidth
  }

  /** px that each space of the line is to lose */
  narrowSpaces(by: number): void {
    this.#line.narrowedBy = by
  }

  /** May be negative or infinite. */
  getRemainingWidth(): number {
    return this.#line.space.total - this.#filledWidth
  }

  getInlineWidth(index: number): number {
    const inline = this.#line.inlines[index]
    if (!inline) return 0
    const isExtended = index === this.#committedCount - 1
    return isExtended ? inline.metrics.width + this.#extendWidth : inline.metrics.width
  }

  getMargin(): readonly [start: number, end: number] {
    return this.#line.space.margin
  }

  getInlineCount(): number {
    return this.#line.inlines.length
  }

  getInlineResult(index: number): InlineResult | undefined {
    return this.#line.inlines[index]
  }

  hasCommittedChanges(): boolean {
    return this.#committedCount > 0
  }

  getUncommittedCount(): number {
    const added = this.#line.inlines.length - this.#committedCount
    return this.#firstInlineExtend ? added + 1 : added
  }

  addInline(inline: InlineResult): void {
    this.#line.inlines.push(inline)
    this.#moveBy(inline)
  }

  /** Adds a text to the text that the line ends with, if it does. */
  extendInline(inline: InlineResult): void {
    const { inlines } = this.#line
    const last = inlines.at(-1)
    if (inline.item.type !== 'text' || last?.item.type !== 'text') {
      this.addInline(inline)
      return
    }
    if (inlines.length > this.#committedCount) {
      inlines[inlines.length - 1] = concatInlineResults(last, inline)
    } else {
      const extend = this.#firstInlineExtend
      this.#firstInlineExtend = extend ? concatInlineResults(extend, inline) : inline
    }
    this.#moveBy(inline)
  }

  /** Changes an inline that stands already. */
  squash(index: number, { width, ...changes }: InlineChanges): void {
    const inline = this.#line.inlines[index]
    if (!inline) return
    const metrics = width === undefined ? inline.metrics : { ...inline.metrics, width }
    this.#line.inlines[index] = { ...inline, ...changes, metrics }
    const growth = metrics.width - inline.metrics.width
    this.#filledWidth += growth
    if (index < this.#committedCount) this.#committedWidth += growth
  }

  /** Marks the last inline. */
  tag(id: string): void {
    const inlineIndex = this.#line.inlines.length - 1
    if (inlineIndex >= 0) this.#tags.set(id, { id, inlineIndex })
  }

  getTag(id: string): InlineTag | undefined {
    return this.#tags.get(id)
  }

  deleteTag(id: string): void {
    this.#tags.delete(id)
  }

  commit(): void {
    const { inlines } = this.#line
    const extend = this.#firstInlineExtend
    if (extend) {
      const last = this.#committedCount - 1
      inlines[last] = concatInlineResults(inlines[last]!, extend)
      this.#firstInlineExtend = undefined
    }
    this.#committedCount = inlines.length
    this.#committedPos = this.#pos
    this.#committedWidth = this.#filledWidth
  }

  /** Takes off what isn't committed, and gives it. */
  rollback(): RolledBack {
    const count = this.#committedCount
    const added = this.#line.inlines.splice(count)
    const extend = this.#firstInlineExtend
    // Places in what is taken off, which begins with the piece that went on with the last committed inline, if any.
    const shift = extend ? 1 - count : -count
    const tags: InlineTag[] = []
    for (const { id, inlineIndex } of this.#tags.values()) {
      if (inlineIndex >= count) tags.push({ id, inlineIndex: inlineIndex + shift })
    }
    for (const { id } of tags) this.#tags.delete(id)
    const taken = {
      inlines: extend ? [extend, ...added] : added,
      length: this.#pos - this.#committedPos,
      width: this.#filledWidth - this.#committedWidth,
      tags,
    }
    this.#firstInlineExtend = undefined
    this.#pos = this.#committedPos
    this.#filledWidth = this.#committedWidth
    return taken
  }

  /** Ends the line after what is committed; the rest goes on to the next one, not committed there. */
  wrap(reason: LineEndReason): void {
    const carried = this.rollback()
    if (this.#options.onBeforeWrap) {
      this.#options.onBeforeWrap(this, reason)
      this.commit()
    }
    const line = this.#line
    line.to = this.#committedPos
    line.reason = reason
    line.metrics = finishMetrics(line, this.#options.emptyMetrics)
    this.#lines.push(line)
    this.#height += line.space.above + line.metrics.height

    this.#line = this.#startLine(this.#lines.length)
    for (const inline of carried.inlines) this.#line.inlines.push(inline)
    this.#committedCount = 0
    this.#committedWidth = this.#line.metrics.width
    this.#filledWidth = this.#committedWidth + carried.width
    this.#pos += carried.length
    this.#tags.clear()
    for (const tag of carried.tags) this.#tags.set(tag.id, tag)
    this.#options.onAfterWrap?.(this)
  }

  commitWrap(reason: LineEndReason): void {
    this.commit()
    this.wrap(reason)
  }

  /** Of all lines that have ended. */
  getHeight(): number {
    return this.#height
  }

  getLineResults(): LineResult[] {
    return this.#lines
  }

  get #extendWidth(): number {
    return this.#firstInlineExtend?.metrics.width ?? 0
  }

  #moveBy(inline: InlineResult): void {
    this.#pos += inline.text.length
    this.#filledWidth += inline.metrics.width
  }

  #startLine(lineNumber: number): LineResult {
    const { lineSpace, defaultMetrics } = this.#options
    const from = this.#committedPos
    const space = normalizeLineSpace(
      typeof lineSpace === 'function' ? lineSpace(lineNumber, this.#height, from) : lineSpace,
    )
    const { filled } = space
    const metrics =
      filled && defaultMetrics
        ? mergeLineBoxMetrics(defaultMetrics, filled)
        : normalizeLineBoxMetrics(filled ?? defaultMetrics)
    return { from, to: from, reason: 'overflow', space, metrics, inlines: [] }
  }
}

/** The line's metrics so far are those of its start: what stands there, and the least height. */
function finishMetrics(
  { metrics, inlines }: LineResult,
  empty: LineBoxMetrics | undefined,
): LineBoxMetrics {
  const start = inlines.length === 0 && empty ? mergeLineBoxMetrics(metrics, empty) : metrics
  let { width, lineBoxAscent, lineBoxDescent } = start
  for (const inline of inlines) {
    width += inline.metrics.width
    lineBoxAscent = Math.max(lineBoxAscent, inline.metrics.lineBoxAscent)
    lineBoxDescent = Math.max(lineBoxDescent, inline.metrics.lineBoxDescent)
  }
  return {
    width,
    height: lineBoxAscent + lineBoxDescent,
    textBoxAscent: lineBoxAscent,
    textBoxDescent: lineBoxDescent,
    lineBoxAscent,
    lineBoxDescent,
  }
}
