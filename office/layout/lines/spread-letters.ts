import { koreanLetter } from '#common/text/characters/korean-letter.ts'
import type { LineResult } from '#common/text/lines/line-results.ts'
import { countLetters } from '#common/text/measuring/count-letters.ts'
import { countSpaces } from '#common/text/measuring/text-spacing.ts'
import { spaceOut } from './fit-letters.ts'

/** Shares `free` px out between the letters of a line, so that next to nothing is left for its spaces. */
export function spreadLetters(line: HTMLElement, result: LineResult, free: number): void {
  const letters = countLetters(textOf(result))
  if (free > 0 && letters > 1) spaceOut(line, 'letter', free / letters)
}

/** Browsers also widen justified lines beside these. */
const chineseSigns = /[\u3001-\u303f\u3400-\u9fff\uff01-\uff60]/

/**
 * Has only the spaces of a justified Korean line grow: browsers would also part East Asian brackets from the words in
 * them.
 */
export function spreadKoreanWords(line: HTMLElement, result: LineResult, free: number): void {
  const text = textOf(result)
  if (free <= 0 || !chineseSigns.test(text) || !koreanLetter.test(text)) return
  const spaces = countSpaces(text)
  if (spaces > 0) spaceOut(line, 'word', free / spaces)
}

/** Nothing for a line with tabs: all before them stands where its stops have it. */
function textOf({ inlines }: LineResult): string {
  if (inlines.some(({ item }) => item.type === 'tab')) return ''
  return inlines
    .map(({ text }) => text)
    .join('')
    .trimEnd()
}
