import { LINE_DASH, type LineDash } from '../config/vocabulary.ts'

/** In the chart library's words. */
export function getDash(dash: LineDash | null): 'solid' | 'dashed' | 'dotted' {
  return dash === LINE_DASH.DOT ? 'dotted' : dash === LINE_DASH.DASH ? 'dashed' : 'solid'
}

/** Round ends make each stroke longer by the line's width: dots, which are as long as that, would touch. */
export function getRoundDash(dash: LineDash | null, width: number): 'solid' | number[] {
  if (dash === LINE_DASH.DOT) return [0.01, 2 * width]
  return dash === LINE_DASH.DASH ? [3 * width, 3 * width] : 'solid'
}
