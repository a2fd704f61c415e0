import type { ScriptRules } from '../characters/script-rules.ts'
import type { TextMeasures } from '../measuring/text-measures.ts'
import type { TextChunk } from './chunk-list.ts'
import { type DrawingStyle, mergeDrawingStyle, stripVerticalAlign } from './drawing-style.ts'
import { GainedRoom } from './gained-room.ts'
import { applyVerticalAlignMetrics, measureTextAndLine } from './inline-boxes.ts'
import type { InlineItem } from './inline-items.ts'
import { joinItems } from './join-items.ts'
import { addJoiners, hasJoiningAfter, hasJoiningBefore } from './joining.ts'
import { LastTab, roomBeyond } from './last-tab.ts'
import { type LineBox, measuresInBox } from './line-box.ts'
import { type LineBoxMetrics, noLeast, toInlineMetrics, tolerance } from './line-box-metrics.ts'
import { LineEdges } from './line-edges.ts'
import type { LineResult } from './line-results.ts'
import { LineWrapContext, type LineWrapOptions } from './line-wrap-context.ts'
import { fillLinesBefore, type LineEnds, type SparingLines } from './lines-before-ends.ts'
import { narrowestLetter } from './paragraph-rules.ts'
import { TabHandler, type TabStop } from './tab-handler.ts'
import { type OverflowWrapMode, TextFitter, type TextFitterOptions } from './text-fitter.ts'
import { type SegmenterOptions, type TextMeta, TextSegmenter } from './text-segmenter.ts'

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
  readonly #edges: LineEdges
  readonly #gained: GainedRoom
  readonly #splitsInlines: boolean
  readonly #suppressesEmptyLine: boolean
  readonly #narrowsSpaces: boolean
  readonly #defaultMetrics: LineBoxMetrics
  readonly #hasLineBox: boolean
  readonly #lineEnds: LineEnds | undefined
  /** The lines that leave room free this time, as `fillLinesBefore` breaks a paragraph several times. */
  #sparing: readonly SparingLines[] = []

  static create(items: Iterable<InlineItem>, options: LineBreakerOptions): TextLineBreaker {
    const defaultStyle = stripVerticalAlign(options.defaultStyle)
    const { lineBox } = options
    const measures = lineBox ? measuresInBox(options.measures, lineBox) : options.measures
    const { text, metas } = joinItems(items, measures, defaultStyle)
    return new TextLineBreaker(text, metas, { ...options, measures }, defaultStyle)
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
    this.#edges = new LineEdges(this.#fitter, this.#lastTab)
    this.#gained = new GainedRoom(text, this.#segmenter, this.#fitter)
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
    const breakSparing = (sparing: readonly SparingLines[]) =>
      this.#fillLines(this.#segmenter.iterateTextChunks(), lineSpace, height, sparing)
    return this.#lineEnds ? fillLinesBefore(this.#lineEnds, breakSparing) : breakSparing([])
  }

  /**
   * Like `breakLines`, where there is room for all that stands between forced breaks. Nobody looks for other places where
   * lines may end, which takes most of the time.
   */
  breakLinesInAmpleRoom(lineSpace: LineWrapOptions['lineSpace']): LineResult[] {
    return this.#fillLines(
      this.#segmenter.iterateOwnLines(),
      lineSpace,
      Number.POSITIVE_INFINITY,
      [],
    )
  }

  #fillLines(
    chunks: Iterable<TextChunk>,
    lineSpace: LineWrapOptions['lineSpace'],
    height: number,
    sparing: readonly SparingLines[],
  ): LineResult[] {
    this.#sparing = sparing
    const context = new LineWrapContext({
      lineSpace,
      // How high a line with a box of its own is, what stands in it decides alone.
      ...(this.#hasLineBox
        ? { defaultMetrics: noLeast, emptyMetrics: this.#defaultMetrics }
        : { defaultMetrics: this.#defaultMetrics }),
      onBeforeWrap: (line, reason) => this.#edges.finish(line, reason),
      onAfterWrap: line => this.#edges.start(line),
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
        if (!mode && this.#mayNarrowSpaces(context) && this.#gained.gain(context, chunk)) continue
        this.#gained.giveBack(context)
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
        this.#gained.settle()
        if (chunk.forceBreak) context.commitWrap('break')
        else if (chunk.endsLine) this.#endLine(context)
        else context.commit()
        return
      }
    }
  }

  /** Lines that leave room free for a later one have no use for more. */
  #mayNarrowSpaces(context: LineWrapContext): boolean {
    return this.#narrowsSpaces && this.#sparedBy(context) === 0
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
    meta: TextMeta,
    chunk: TextChunk,
    mode: OverflowWrapMode,
  ): boolean {
    const { item, style, from, to } = meta
    const position = context.getPosition()
    const end = Math.min(to, chunk.to)
    const isFirst = context.getInlineCount() === 0
    const distance = isFirst ? 0 : this.#fitter.measureDistance(this.#text, position, meta)
    const piece = this.#text.slice(position, end)
    const hyphen = this.#fitter.measureHyphen(piece, style)
    const beyond = this.#gained.width + roomBeyond(context, this.#lastTab.findStop(context))
    const taken = distance + hyphen + this.#sparedBy(context)
    const room = context.getRemainingWidth() + beyond + tolerance - taken
    const fit = this.#fitter.fitText(room, piece, {
      style,
      enableOverflowWrap: mode,
      joiningRule: {
        preceding: !isFirst && hasJoiningBefore(this.#text, position, this.#scripts),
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
}
