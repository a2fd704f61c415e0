import { pxFromPt } from '#common/css-units.ts'
import { twipsFromPx } from '../../drawing/units.ts'
import type { LineSpacing } from '../styles/paragraph-properties.ts'

/** px of a line whose font is `own` px high, where the page's lines are `grid` px apart if it has such for all text */
export function spacedLine(own: number, line: LineSpacing | undefined, grid?: number): number {
  const single = grid ? onGrid(own, grid) : own
  if (line === undefined) return single
  if (line.rule === 'multiple') return single * line.value
  const height = pxFromPt(line.value)
  return line.rule === 'exact' ? height : Math.max(single, height)
}

/**
 * A line takes up as many of the grid's lines as it reaches into. Office programs compare whole twentieths of a point,
 * so that letters made for the grid stay on one line of it.
 */
export function onGrid(height: number, grid: number): number {
  return Math.ceil(Math.round(twipsFromPx(height)) / Math.round(twipsFromPx(grid))) * grid
}
