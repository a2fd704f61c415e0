import type { Span } from '../../range/span.ts'
import type { LineInfo } from '../bridge/line-queries.ts'

/** All lines around the index that are at least as deep */
export function findGroup(lines: readonly LineInfo[], index: number, level: number): Span {
  const isInside = (at: number) => levelAt(lines, at) >= level
  let [from, to] = [index, index]
  while (from > 0 && isInside(from - 1)) from -= 1
  while (to < lines.length - 1 && isInside(to + 1)) to += 1
  return { from, to }
}

/** How many groups the line is in */
export const levelAt = (lines: readonly LineInfo[], index: number) =>
  lines[index]?.outlineLevel ?? 0

export const beginsGroup = (lines: readonly LineInfo[], index: number) =>
  levelAt(lines, index) > levelAt(lines, index - 1)
