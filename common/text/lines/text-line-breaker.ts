import type { ScriptRules } from '../characters/script-rules.ts'
import type { TextMeasures } from '../measuring/text-measures.ts'
import { type DrawingStyle, mergeDrawingStyle, stripVerticalAlign } from './drawing-style.ts'
import { findEndingSpaces } from './ending-spaces.ts'
import {
  applyVerticalAlignMetrics,
  measureItem,
  measureTextAndLine,
  resolveInlineStyle,
} from './inline-boxes.ts'
import { type InlineItem, toJoinedText } from './inline-items.ts'
import { addJoiners, hasJoiningAfter, hasJoiningBefore, type JoiningRule } from './joining.ts'
import { LastTab, roomBeyond } from './last-tab.ts'
import { type LineBox, measuresInBox } from './line-box.ts'
import { type LineBoxMetrics, noLeast, toInlineMetrics, tolerance } from './line-box-metrics.ts'
import { endsInSoftHyphen, type LineEndReason, type LineResult } from './line-results.ts'
import { LineWrapContext, type LineWrapOptions } from './line-wrap-context.ts'
import { fillLinesBefore, type LineEnds, type SparingLines } from './lines-before-ends.ts'
import { narrowSpaces } from './narrow-spaces.ts'
import { narrowestLetter } from './paragraph-rules.ts'
import { TabHandler, type TabStop } from './tab-handler.ts'
import { type OverflowWrapMode, TextFitter, type TextFitterOptions } from './text-fitter.ts'
import {
  type SegmenterOptions,
  type TextChunk,
  type TextMeta,
  TextSegmenter,
} from './text-segmenter.ts'

export interface LineBreakerOptions extends SegmenterOptions, TextFitterOptions {
  /** in ascending order */
  readonly tabStops?: readonly TabStop[]
  readonly defaultTabStopStep?: number
  /** a piece for each chunk instead of one for each item and line */
  readonly splitInlinesByBreakOpportunities?: boolean
  /** no last line when nothing stands on it */
  readonly suppressEmptyLine?: boolean
  /** Where a word nearly fits into a justified line, its spaces get narrower (`narrow-spaces.ts`). */
  readonly narrowsSpaces?: boolean
  /** for lines that aren't as high as their fonts have them */
  readonly lineBox?: LineBox | undefined
}

/** px by which a word and its pieces may differ */
const roundingError = 0.5

/** The room that a word of usual length takes, as a share of what stands in its line */
const usualWord = 1 / 6

/** Breaks what stands in a paragraph into lines. */
export class TextLineBreaker {
  readonly #text: string
  readonly #scripts: ScriptRules | undefined
  readonly #measures: TextMeasures
  readonly #segmenter: TextSegmenter
  readonly #fitter: TextFitter
  readonly #tabs: TabHandler
  readonly #lastTab: LastTab
  readonly #splitsInlines: boolean
  readonly #suppressesEmptyLine: boolean
  readonly #narrowsSpaces: boolean
  readonly #defaultMetrics: LineBoxMetrics
  readonly #hasLineBox: boolean
  readonly #lineEnds: LineEnds | undefined
  /** px that the line's spaces give up for the chunk that is being placed (`#gainRoom`); 0 again once that has its place */
  #gained = 0
  /** The lines that leave room free this time, as `fillLinesBefore` breaks a paragraph several times. */
  #sparing: readonly SparingLines[] = []

  static create(items: Iterable<InlineItem>, options: LineBreakerOptions): TextLineBreaker {
    const defaultStyle = stripVerticalAlign(options.defaultStyle)
    const { lineBox } = options
    const measures = lineBox ? measuresInBox(options.measures, lineBox) : options.measures
    const metas: TextMeta[] = []
    const texts: string[] = []
    let from = 0
    for (const item of items) {
      const text = toJoinedText(item)
      const to = from + text.length
      const style = resolveInlineStyle(item, { defaultStyle })
      metas.push({ item, from, to, style, metrics: measureItem(measures, item, style) })
      texts.push(text)
      from = to
    }
    return new TextLineBreaker(texts.join(''), metas, { ...options, measures }, defaultStyle)
  }

  private constructor(
    text: string,
    metas: readonly TextMeta[],
    options: LineBreakerOptions,
    defaultStyle: DrawingStyle | undefined,
  ) {
    this.#text = text
    this.#scripts = options.scripts
    this.#measures = options.measures
    this.#segmenter = new TextSegmenter(text, metas, options)
    // Without the default style, which every item's own has taken in already.
    this.#fitter = new TextFitter({ ...options, defaultStyle: undefined })
    this.#tabs = new TabHandler(options.tabStops, options.defaultTabStopStep)
    this.#lastTab = new LastTab(this.#tabs)
    this.#splitsInlines = options.splitInlinesByBreakOpportunities ?? false
    this.#suppressesEmptyLine = options.suppressEmptyLine ?? false
    this.#narrowsSpaces = options.narrowsSpaces ?? false
    this.#hasLineBox = options.lineBox !== undefined
    this.#lineEnds = options.lineEnds
    const style = mergeDrawingStyle(undefined, defaultStyle)
    const empty = measureTextAndLine(options.measures, '', style)
    this.#defaultMetrics = applyVerticalAlignMetrics(
      options.measures,
      toInlineMetrics(empty.text, empty.font),
      style,
    )
  }

  /** No more lines than reach the height, in px. */
  breakLines(
    lineSpace: LineWrapOptions['lineSpace'],
    height = Number.POSITIVE_INFINITY,
  ): LineResult[] {
    const breakSparing = (sparing: readonly SparingLines[]) => {
      this.#sparing = sparing
      return this.#fillLines(this.#segmenter.iterateTextChunks(), lineSpace, height)
    }
    return this.#lineEnds ? fillLinesBefore(this.#lineEnds, breakSparing) : breakSparing([])
  }

  /**
   * Like `breakLines`, where there is room for all that stands between forced breaks. Nobody looks for other places where
   * lines may end, which takes most of the time.
   */
  breakLinesInAmpleRoom(lineSpace: LineWrapOptions['lineSpace']): LineResult[] {
    return this.#fillLines(this.#segmenter.iterateOwnLines(), lineSpace, Number.POSITIVE_INFINITY)
  }

  #fillLines(
    chunks: Iterable<TextChunk>,
    lineSpace: LineWrapOptions['lineSpace'],
    height: number,
  ): LineResult[] {
    const context = new LineWrapContext({
      lineSpace,
      // How high a line with a box of its own is, what stands in it decides alone.
      ...(this.#hasLineBox
        ? { defaultMetrics: noLeast, emptyMetrics: this.#defaultMetrics }
        : { defaultMetrics: this.#defaultMetrics }),
      onBeforeWrap: (line, reason) => this.#finishLine(line, reason),
      onAfterWrap: line => this.#startLine(line),
    })
    let from = 0
    for (const { to, forceBreak, endsLine } of chunks) {
      // In endless room only a forced break counts: all up to there is measured at once.
      const isPassedOver = !forceBreak && to < this.#text.length
      if (isPassedOver && context.getRemainingWidth() === Number.POSITIVE_INFINITY) continue
      while (context.getPosition() < to) {
        if (context.getHeight() >= height) return context.getLineResults()
        this.#placePieces(context, { from, to, forceBreak, endsLine })
      }
      from = to
    }
    const isEnded = this.#lineEnds?.has(this.#text.length) || this.#suppressesEmptyLine
    if (context.hasCommittedChanges() || !isEnded) context.commitWrap('end')
    return context.getLineResults()
  }

  /** Places the chunk's pieces, from the context's position on, until the line or the chunk ends. */
  #placePieces(context: LineWrapContext, chunk: TextChunk): void {
    for (;;) {
      const meta = this.#segmenter.findTextMeta(context.getPosition())
      const mode = this.#computeEnableOverflowWrap(context, meta)
      const pieceEnd = Math.min(meta.to, chunk.to)
      const isPlaced = meta.metrics
        ? this.#placeObject(context, meta, meta.metrics, mode)
        : this.#placeText(context, meta, chunk, mode)

      if (!isPlaced) {
        if (!mode && this.#narrowsSpaces && this.#gainRoom(context, chunk)) continue
        if (this.#gained > 0) context.narrowSpaces(0)
        this.#gained = 0
        // Without a mode the chunk goes to the next line whole.
        if (mode) context.commitWrap('overflow')
        else context.wrap('overflow')
        return
      }
      if (context.getPosition() < pieceEnd) {
        context.commitWrap('overflow')
        return
      }
      if (pieceEnd >= chunk.to) {
        this.#gained = 0
        if (chunk.forceBreak) context.commitWrap('break')
        else if (chunk.endsLine) this.#endLine(context)
        else context.commit()
        return
      }
    }
  }

  /** Makes the line's spaces narrower if its next word fits then. */
  #gainRoom(context: LineWrapContext, { from, to }: TextChunk): boolean {
    const isSettled = this.#gained > 0 || this.#sparedBy(context) > 0
    const word = isSettled ? undefined : this.#measureWord(from, to)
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
    this.#gained = lacking + roundingError
    context.narrowSpaces(lost)
    return true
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
      width += this.#distanceBefore(at, meta.from, meta.style)
      width += this.#fitter.measureText(text, { style: meta.style }).metrics.width
      at = next
    }
    return width
  }

  /** Ends the line at one of `lineEnds`. One that has room for more than another word isn't stretched. */
  #endLine(context: LineWrapContext): void {
    const isFull = context.getRemainingWidth() < context.getFilledWidth() * usualWord
    context.commitWrap(isFull ? 'overflow' : 'break')
  }

  /** How a piece may be placed that is too wide for the rest of the line. */
  #computeEnableOverflowWrap(context: LineWrapContext, { item }: TextMeta): OverflowWrapMode {
    if (context.hasCommittedChanges()) return undefined
    if (this.#fitter.getOverflowWrapType() === 'normal') return 'allow_overflow'
    const count = context.getUncommittedCount()
    if (count === 0) return 'allow_overflow'
    const isTabAlone = count === 1 && this.#lastTab.isFirst(context)
    // A tab up to the line's end leaves the text to the next line. A drawing can't be parted, as words can.
    const hasRoom = item.type !== 'object' && context.getRemainingWidth() >= narrowestLetter
    return isTabAlone && hasRoom ? 'allow_overflow' : 'prevent_overflow'
  }

  #placeObject(
    context: LineWrapContext,
    { item, style, from, to }: TextMeta,
    metrics: LineBoxMetrics,
    mode: OverflowWrapMode,
  ): boolean {
    const isTab = item.type === 'tab'
    if (isTab) this.#lastTab.settle(context)
    const x = context.getMargin()[0] + context.getFilledWidth()
    const stop = isTab ? this.#tabs.findNextTabStop(x) : undefined
    const beyond = roomBeyond(context, stop ?? this.#lastTab.findStop(context))
    const room = context.getRemainingWidth() + beyond + tolerance
    // At the end of a full line a tab hangs, as spaces do.
    const hangs = isTab && context.getInlineCount() > 0 && room <= 2 * tolerance
    const width = isTab && !hangs ? this.#tabs.computeTabInitialWidth(x, stop) : metrics.width
    // A hard break takes no room: after spaces that hang it would else make a line of its own.
    const isFree = item.type === 'break' || mode === 'allow_overflow' || hangs
    if (!isFree && (room < 0 || width > room)) return false

    const text = this.#text.slice(from, to)
    context.addInline({
      item,
      text,
      displayTextResult: addJoiners(text, this.#scripts),
      displayStyle: this.#fitter.generateEffectiveTextDrawingStyle(style),
      displayTabStop: stop,
      metrics: isTab ? { ...metrics, width } : metrics,
    })
    if (isTab) this.#lastTab.begin(context)
    return true
  }

  #placeText(
    context: LineWrapContext,
    { item, style, from, to }: TextMeta,
    chunk: TextChunk,
    mode: OverflowWrapMode,
  ): boolean {
    const position = context.getPosition()
    const end = Math.min(to, chunk.to)
    const distance = context.getInlineCount() > 0 ? this.#distanceBefore(position, from, style) : 0
    const piece = this.#text.slice(position, end)
    const hyphen = this.#widthOfHyphen(piece, style)
    const beyond = this.#gained + roomBeyond(context, this.#lastTab.findStop(context))
    const taken = distance + hyphen + this.#sparedBy(context)
    const room = context.getRemainingWidth() + beyond + tolerance - taken
    const fit = this.#fitter.fitText(room, piece, {
      style,
      enableOverflowWrap: mode,
      joiningRule: {
        preceding:
          context.getInlineCount() > 0 && hasJoiningBefore(this.#text, position, this.#scripts),
        subsequent: hasJoiningAfter(this.#text, end, this.#scripts),
      },
    })
    if (!fit) return false

    const { text, displayTextResult, displayStyle } = fit
    const metrics = applyVerticalAlignMetrics(
      this.#measures,
      toInlineMetrics(fit.metrics, this.#measures.measureFont(style)),
      style,
    )
    const inline = {
      item,
      text,
      displayTextResult,
      displayStyle,
      displayTabStop: undefined,
      metrics: distance ? { ...metrics, width: metrics.width + distance } : metrics,
    }
    const isNew = position === from || (this.#splitsInlines && position === chunk.from)
    if (isNew) context.addInline(inline)
    else context.extendInline(inline)
    return true
  }

  /** px of its room that the line leaves free for the sake of a later one */
  #sparedBy(context: LineWrapContext): number {
    const at = context.getPosition()
    const lines = this.#sparing.find(({ from, to }) => from <= at && at < to)
    return lines ? lines.share * (context.getRemainingWidth() + context.getFilledWidth()) : 0
  }

  /** px between a piece and what stands before it in its line; `from` is where its text begins. */
  #distanceBefore(position: number, from: number, style: DrawingStyle | undefined): number {
    if (position === from) return this.#fitter.findScriptGap(this.#text, position, style)
    return this.#fitter.measureKerning(this.#text, position, style)
  }

  /** px of what is drawn where a line ends behind the text */
  #widthOfHyphen(text: string, style: DrawingStyle | undefined): number {
    if (!endsInSoftHyphen(text, 'overflow')) return 0
    return this.#fitter.measureText('-', { style }).metrics.width
  }

  /** Before a line ends: its last letter joins nothing any more, and its last tab gets its width. */
  #finishLine(context: LineWrapContext, reason: LineEndReason): void {
    const last = context.getInlineCount() - 1
    const { displayTextResult: joined, text, displayStyle } = context.getInlineResult(last) ?? {}
    if (joined?.suffixedJoiner) {
      this.#measureAgain(context, last, { preceding: joined.hasPrecedingJoiner })
    }
    if (endsInSoftHyphen(text, reason)) {
      const hyphen = this.#widthOfHyphen(text!, displayStyle)
      context.squash(last, { width: context.getInlineWidth(last) + hyphen })
    }
    this.#lastTab.settle(context)
  }

  /** What was carried over has no neighbour before it any more, and a tab starts from another place. */
  #startLine(context: LineWrapContext): void {
    const carried = context.getInlineResult(0)?.displayTextResult
    if (carried) this.#measureAgain(context, 0, { subsequent: carried.hasSubsequentJoiner })
    this.#lastTab.startAgain(context)
  }

  #measureAgain(context: LineWrapContext, index: number, joiningRule: JoiningRule): void {
    const inline = context.getInlineResult(index)
    if (inline?.item.type !== 'text') return
    const measured = this.#fitter.measureText(inline.text, {
      style: inline.displayStyle,
      joiningRule,
    })
    context.squash(index, {
      displayTextResult: measured.displayTextResult,
      displayStyle: measured.displayStyle,
      width: measured.metrics.width,
    })
  }
}
