import type { LineSpacing, ParagraphProperties } from '../styles/paragraph-properties.ts'

/** How much room a paragraph's text needs, roughly. Lengths are px. */
export interface TextExtent {
  /** all of it in one line */
  readonly length: number
  readonly lineHeight: number
}

/** px that the paragraph is high where lines are `width` px wide */
export function paragraphHeight(
  { length, lineHeight }: TextExtent,
  { start = 0, end = 0, before = 0, after = 0 }: ParagraphProperties,
  width: number,
): number {
  const lines = Math.max(1, Math.ceil(length / Math.max(width - start - end, 10)))
  return lines * lineHeight + before + after
}

/** px of a line that is `single` px high without any spacing */
export function spacedLine(single: number, line: LineSpacing | undefined): number {
  if (line === undefined) return single
  if (line.rule === 'multiple') return single * line.value
  const height = line.value / 0.75
  return line.rule === 'exact' ? height : Math.max(single, height)
}
