import { LINE_DASH, type LineDash } from '../config/vocabulary.ts'

type LibraryDash = 'solid' | 'dashed' | 'dotted' | number[]

/** strokes and gaps, in widths of the line */
const dashDot = [4, 2, 1, 2]

/** In the chart library's words. `width` is that of the line, in px. */
export function getDash(dash: unknown, width: number): LibraryDash {
  if (dash === LINE_DASH.DASH_DOT) return dashDot.map(length => length * width)
  if (dash === LINE_DASH.DOT) return 'dotted'
  return dash === LINE_DASH.DASH ? 'dashed' : 'solid'
}

/** Of a dot only its round ends are to be seen. */
const nearlyNothing = 0.01

/** Round ends make each stroke longer by the line's width: dots, which are as long as that, would touch. */
export function getRoundDash(dash: LineDash | null, width: number): LibraryDash {
  if (dash === LINE_DASH.DOT) return [nearlyNothing, 2 * width]
  if (dash === LINE_DASH.DASH_DOT) return [3, 3, nearlyNothing, 3].map(length => length * width)
  return dash === LINE_DASH.DASH ? [3 * width, 3 * width] : 'solid'
}
