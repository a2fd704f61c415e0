import type { PageBudget } from '#common/painting/page-budget.ts'
import type { ShapeFigure } from './figure.ts'

/** What the area follows from */
export type Boxed = Pick<ShapeFigure, 'box' | 'line'>

/** px². Groups can turn sizes negative. */
export function paintedArea({ box, line }: Boxed, { size }: PageBudget, reach = 0): number {
  const more = reach + (line?.width ?? 0)
  const seen = (side: 'width' | 'height') => Math.min(Math.abs(box[side]) + more, size[side])
  return seen('width') * seen('height')
}
