import { pxFromPt } from '#common/css-units.ts'
import { longestCellText } from '#common/longest-cell-text.ts'
import type { RichCellText, TextRun } from './rich-cell-text.ts'

// How much of a cell's text is laid out: no more than its room can show, as a small cell may hold a very long text.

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

/**
 * At least as many lines as a room of that height shows. Layout goes no further: it would go through the whole text of
 * each cell in view.
 */
export function linesWithin(height = Number.POSITIVE_INFINITY): number {
  return Math.min(Math.ceil(height / leastLineHeight) + 1, longestCellText)
}

/** At least as many letters as a line shows. The size is in pt, and unknown where the parts have their own. */
export function lettersPerLine(width: number, size: number | null | undefined): number {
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
