/*
 * Turns a cell's text into a TextBlock of lines and fragments. The text is first cut to an
 * estimate of what the room can show, then tried as a single line. What that declines goes through
 * runs, inline items and broken lines before it becomes fragments. Font and level travel beside
 * the items in two weak maps, filled when the items are created and read when fragments are made,
 * so both steps must see the same item objects.
 */
import { longestCellText } from '#common/longest-cell-text.ts'
import { isAnySpace } from '#common/text/characters/code-units.ts'
import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { InlineResult, LineResult } from '#common/text/lines/line-results.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { pageMeasures } from '../measuring/page-measures.ts'
import { measureTextWidth } from '../measuring/text-width.ts'
import { type BidiRun, cutByLevel } from './bidi-runs.ts'
import {
  CELL_TEXT_DEFAULT_STYLE,
  type CellFont,
  type CellFontOptions,
  getFontVariant,
  toCanvasFont,
} from './cell-fonts.ts'
import type { RichCellText } from './rich-cell-text.ts'
import { firstLetters, lettersPerLine, linesWithin } from './shown-letters.ts'
import { layoutSingleLine } from './single-line.ts'
import { TextBlock, TextFragment, TextLine } from './text-block.ts'

/** What the items of a cell's text came from, for the fragments that are made of them. */
const inlineItemLevel = new WeakMap<InlineItem, number>()
/**
 * Items carry only a CSS font string, while fragments need the CellFont itself. The maps go by
 * identity, so a copied item would lose its font and level.
 */
const inlineItemFont = new WeakMap<InlineItem, CellFont>()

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
  // A room 45 px high and 100 px wide at 12 pt gives 6 lines of 63 letters, so at most 378 letters
  // are laid out. Without a width or a height, longestCellText is the only bound.
  const mostLetters = Math.min(mostLines * lettersPerLine(width, size), longestCellText)
  const value = firstLetters(whole, mostLetters)
  // False for rich text and undefined for a string that needs the line breaker; both go on to the
  // full layout below.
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
    const fragments = inlines.map(toTextFragment)
    // Lines that end for another reason keep their trailing spaces, which then count towards their
    // width.
    if (reason === 'overflow') cutHangingSpaces(fragments)
    for (const fragment of fragments) line.addTextFragment(fragment)
    block.addTextLine(line)
  }
  return block
}

/**
 * The spaces at which a line was wrapped take no room: otherwise its middle and its end would be elsewhere. They may be in
 * several fonts.
 */
function cutHangingSpaces(fragments: TextFragment[]): void {
  // Goes backwards until a fragment has text left. Of "one " and " " in two fonts, the second
  // becomes empty and stays in the list, then the first becomes "one".
  for (let at = fragments.length - 1; at >= 0; at--) {
    fragments[at] = withoutEndSpaces(fragments[at]!)
    if (fragments[at]!.getText() !== '') return
  }
}

function withoutEndSpaces(fragment: TextFragment): TextFragment {
  const text = fragment.getText()
  const font = fragment.getFont()
  let end = text.length
  // Before the first letter charCodeAt gives NaN, which must not count as a space, or the loop
  // would not end.
  while (isAnySpace(text.charCodeAt(end - 1))) end--
  if (end === text.length || !font) return fragment
  const shown = text.slice(0, end)
  // Measured anew, since the fragment's own width includes the spaces and is already rounded up.
  const width = measureTextWidth(shown, toCanvasFont(font))
  return new TextFragment(shown, width, font, fragment.getLevel())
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
    // The limit holds for each run by itself, so several runs may together give more lines; the
    // height given to the breaker bounds those.
    for (const [index, text] of run.text.split('\n', mostLines).entries()) {
      // Breaks stand between pieces: "a\n\nb" gives a, break, break, b. A feed at the end of a run
      // leaves an empty last piece, so its break is kept and the next run begins a new line.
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
  // Without a width nothing wraps, and only break items end lines. With one, a word too long for a
  // line may be broken inside.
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

/**
 * An item wrapped over several lines gives a fragment for each, all with the same font and level.
 * Items not made by createCellInlineItems get no font and level 0, which runs left to right.
 */
export function toTextFragment({ displayTextResult, metrics, item }: InlineResult): TextFragment {
  return new TextFragment(
    displayTextResult.text,
    metrics.width,
    inlineItemFont.get(item) ?? null,
    inlineItemLevel.get(item) ?? 0,
  )
}
