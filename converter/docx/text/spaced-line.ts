import { pxFromPt } from '#common/css-units.ts'
import type { LineSpacing } from '../styles/paragraph-properties.ts'

/** px of a line that is `single` px high without any spacing */
export function spacedLine(single: number, line: LineSpacing | undefined): number {
  if (line === undefined) return single
  if (line.rule === 'multiple') return single * line.value
  const height = pxFromPt(line.value)
  return line.rule === 'exact' ? height : Math.max(single, height)
}
