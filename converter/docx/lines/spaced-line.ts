import { pxFromPt } from '#common/css-units.ts'
import { pxFromTwips, twipsFromPx } from '../../drawing/units.ts'
import type { LineSpacing } from '../styles/paragraph-spacing.ts'

/**
 * px that a line is high whose font needs `own` px. On a page with a grid, whose lines are `grid` px apart, "1.5 lines" are
 * 1.5 lines of the grid, also for larger letters. Lines whose height the file says in points don't keep to the grid.
 */
export function spacedLine(own: number, line: LineSpacing | undefined, grid?: number): number {
  if (line === undefined || line.rule === 'multiple') {
    const spacing = line?.value ?? 1
    return grid ? Math.max(onGrid(own, grid), grid * spacing) : wholeTwips(own * spacing)
  }
  const height = pxFromPt(line.value)
  return line.rule === 'exact' ? height : Math.max(own, height)
}

/** Office programs round the height of a line to twentieths of a point, which adds up over a page. */
export const wholeTwips = (px: number): number => pxFromTwips(Math.round(twipsFromPx(px)))

/**
 * A line takes up as many of the grid's lines as it reaches into. Office programs compare whole twentieths of a point,
 * so that letters made for the grid stay on one line of it.
 */
export function onGrid(height: number, grid: number): number {
  return Math.ceil(Math.round(twipsFromPx(height)) / Math.round(twipsFromPx(grid))) * grid
}
