import type { LineResult } from '#common/text/lines/line-results.ts'

/** Vowels and tones above or below a letter belong to it. */
const marks = /\p{M}+/gu

/** Shares `free` px out between the letters of a line, so that next to nothing is left for its spaces. */
export function spreadLetters(line: HTMLElement, { inlines }: LineResult, free: number): void {
  if (inlines.some(({ item }) => item.type === 'tab')) return
  const text = inlines.map(({ text = '' }) => text).join('')
  const letters = text.trimEnd().replace(marks, '').length
  if (free > 0 && letters > 1) line.style.letterSpacing = `${free / letters}px`
}
