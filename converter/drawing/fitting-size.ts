import type { Box } from './figure.ts'

/** Widths of letters and heights of lines, in sizes of the font. */
const letterWidth = 0.6
const lineHeight = 1.2

/** The size, in pt, of letters that fill a box as files draw them to. */
export function fittingSize(words: string, { width, height }: Pick<Box, 'width' | 'height'>) {
  const lines = words.split(/\r\n?|\n/)
  const longest = Math.max(...lines.map(line => line.length))
  const fitting = Math.min(width / (longest * letterWidth), height / (lines.length * lineHeight))
  return Math.max(1, Math.min(400, Math.floor(fitting * 0.75)))
}
