import type { LineSpacing } from '../styles/paragraph-properties.ts'

/** px of a line that is `single` px high without any spacing */
export function spacedLine(single: number, line: LineSpacing | undefined): number {
  if (line === undefined) return single
  if (line.rule === 'multiple') return single * line.value
  const height = line.value / 0.75
  return line.rule === 'exact' ? height : Math.max(single, height)
}
