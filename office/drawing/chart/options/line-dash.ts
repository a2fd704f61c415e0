import { LINE_DASH, type LineDash } from '../config/vocabulary.ts'

/** In the chart library's words. */
export function getDash(dash: LineDash | null): 'solid' | 'dashed' | 'dotted' {
  return dash === LINE_DASH.DOT ? 'dotted' : dash === LINE_DASH.DASH ? 'dashed' : 'solid'
}
