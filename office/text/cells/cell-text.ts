import { pxFromPt } from '#common/css-units.ts'
import { longestCellText } from '#common/longest-cell-text.ts'
import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { InlineResult, LineResult } from '#common/text/lines/line-results.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { getEmbeddingLevels, runsLeftToRight } from '#office/text/embedding-levels.ts'
import { pageMeasures } from '../measuring/page-measures.ts'
import { measureTextWidth } from '../measuring/text-width.ts'
import {
  CELL_TEXT_DEFAULT_STYLE,
  type CellFont,
  type CellFontOptions,
  getFontVariant,
  toCanvasFont,
} from './cell-fonts.ts'
import { layoutSingleLine } from './single-line.ts'
import { TextBlock, TextFragment, TextLine } from './text-block.ts'

/** as workbooks store it */
interface TextRun {
  /** the text */
  readonly tx: string
  /** its font */
  readonly s?: CellFont | null
}

/** A text in parts with fonts of their own; where a part has none, the cell's holds. */
export interface RichCellText {
  /** the parts, in order */
  readonly v: readonly TextRun[]
  getText(): string
}

/** A part of a text on one embedding level and in one font. */
export interface BidiRun {
  readonly text: string
  readonly font?: CellFont | null
  readonly level: number
}

/** What the items of a cell's text came from, for the fragments that are made of them. */
const inlineItemLevel = new WeakMap<InlineItem, number>()
const inlineItemFont = new WeakMap<InlineItem, CellFont>()

/** A part with a font of its own takes as long to lay out as so many letters, however short it is. */
const lettersPerPart = 5
/**
 * Letters are on average wider than this share of their font's size. Single ones may be narrower: accents that stand by
 * themselves have no width.
 */
const narrowLetter = 0.1
/** Letters that can be read are wider than a third of a px. */
const mostLettersPerPx = 3
/** Lines of any width show a sign, which may be made of several letters. */
const leastLettersPerLine = 16
/** px; no line is lower */
const leastLineHeight = 10

export interface CellRoom {
  /** px; without one, lines end only where the text says so */
  readonly width?: number | undefined
  /** px; lines that begin below aren't made */
  readonly height?: number | undefined
}

/** Lays a cell's text out: in one line for each line feed, or wrapped to a width. */
export function layoutCellText(
  whole: string | RichCellText,
  fontOptions: CellFontOptions,
  scripts: ScriptRules | undefined,
  direction: TextDirection = 'ltr',
  { width = Number.POSITIVE_INFINITY, height }: CellRoom = {},
): TextBlock {
  const mostLines = linesWithin(height)
  const size = typeof whole === 'string' ? fontOptions.font.size : undefined
  const mostLetters = Math.min(mostLines * lettersPerLine(width, size), longestCellText)
  const value = firstLetters(whole, mostLetters)
  const single = typeof value === 'string' && layoutSingleLine(value, fontOptions, direction, width)
  if (single) return single

  const runs = cutByLevel(value, direction, scripts)
  const block = new TextBlock(direction)
  for (const { metrics, inlines, reason } of breakCellLines(
    createCellInlineItems(runs, fontOptions, mostLines),
    scripts,
    width,
    height,
  )) {
    const line = new TextLine(metrics)
    const last = reason === 'overflow' ? inlines.length - 1 : -1
    for (const [at, inline] of inlines.entries()) {
      const fragment = toTextFragment(inline)
      line.addTextFragment(at === last ? cutHangingSpaces(fragment) : fragment)
    }
    block.addTextLine(line)
  }
  return block
}

/**
 * At least as many lines as a room of that height shows. Layout goes no further: it would go through the whole text of
 * each cell in view.
 */
function linesWithin(height = Number.POSITIVE_INFINITY): number {
  return Math.min(Math.ceil(height / leastLineHeight) + 1, longestCellText)
}

/** At least as many letters as a line shows. The size is in pt, and unknown where the parts have their own. */
function lettersPerLine(width: number, size: number | null | undefined): number {
  const perPx = size
    ? Math.min(1 / (narrowLetter * pxFromPt(size)), mostLettersPerPx)
    : mostLettersPerPx
  return Math.max(Math.ceil(perPx * width), leastLettersPerLine)
}

/** The first `most` letters; fewer of a text in many parts, by `lettersPerPart`. */
export function firstLetters(
  value: string | RichCellText,
  most = longestCellText,
): string | RichCellText {
  if (typeof value === 'string') return value.slice(0, most)
  const runs: TextRun[] = []
  let length = 0
  for (const run of value.v) {
    const rest = most - length
    if (rest <= 0 || runs.length * lettersPerPart >= most) break
    runs.push(run.tx.length > rest ? { ...run, tx: run.tx.slice(0, rest) } : run)
    length += run.tx.length
  }
  return runs.length === value.v.length && length <= most
    ? value
    : { v: runs, getText: () => runs.map(run => run.tx).join('') }
}

/** The spaces at which a line was wrapped take no room: otherwise its middle and its end would be elsewhere.
 * Text from right to left keeps them. */
function cutHangingSpaces(fragment: TextFragment): TextFragment {
  const text = fragment.getText()
  const font = fragment.getFont()
  let end = text.length
  while (text[end - 1] === ' ') end--
  if (end === text.length || fragment.getRtl() || !font) return fragment
  const shown = text.slice(0, end)
  const width = measureTextWidth(shown, toCanvasFont(font))
  return new TextFragment(shown, width, font, fragment.getLevel())
}

function cutByLevel(
  value: string | RichCellText,
  direction: TextDirection,
  scripts: ScriptRules | undefined,
): BidiRun[] {
  const isPlain = typeof value === 'string'
  const text = isPlain ? value : value.getText()
  const parts: readonly TextRun[] = isPlain ? [{ tx: value }] : value.v
  if (runsLeftToRight(text, direction)) {
    return parts.map(({ tx, s }) => ({ text: tx, font: s, level: 0 }))
  }

  const { levels } = getEmbeddingLevels(text, direction, scripts)
  const runs: BidiRun[] = []
  let partStart = 0
  for (const { tx, s } of parts) {
    let from = 0
    while (from < tx.length) {
      const level = levels[partStart + from]!
      let to = from + 1
      while (to < tx.length && levels[partStart + to] === level) to++
      runs.push({ text: tx.slice(from, to), font: s, level })
      from = to
    }
    partStart += tx.length
  }
  return runs
}

export function createCellInlineItems(
  runs: readonly BidiRun[],
  { font, forceBold, forceItalic }: CellFontOptions,
  mostLines = longestCellText,
): InlineItem[] {
  const items: InlineItem[] = []
  for (const run of runs) {
    const runFont = getFontVariant(run.font ?? font, forceBold, forceItalic)
    const style = { font: toCanvasFont(runFont) }
    for (const [index, text] of run.text.split('\n', mostLines).entries()) {
      if (index > 0) items.push({ type: 'break' })
      if (!text) continue
      const item: InlineItem = { type: 'text', text, style }
      inlineItemLevel.set(item, run.level)
      inlineItemFont.set(item, runFont)
      items.push(item)
    }
  }
  return items
}

export function breakCellLines(
  items: readonly InlineItem[],
  scripts: ScriptRules | undefined,
  width = Number.POSITIVE_INFINITY,
  height = Number.POSITIVE_INFINITY,
): LineResult[] {
  const breaker = TextLineBreaker.create(items, {
    measures: pageMeasures,
    scripts,
    overflowWrapType: 'break-word',
    whiteSpaceRule: {
      textWrapping: width === Number.POSITIVE_INFINITY ? 'nowrap' : 'wrap',
      endOfLineSpace: 'hang',
      endOfLineOtherSpace: 'hang',
    },
    defaultStyle: CELL_TEXT_DEFAULT_STYLE,
  })
  return breaker.breakLines(width, height)
}

export function toTextFragment({ displayTextResult, metrics, item }: InlineResult): TextFragment {
  return new TextFragment(
    displayTextResult.text,
    metrics.width,
    inlineItemFont.get(item) ?? null,
    inlineItemLevel.get(item) ?? 0,
  )
}
