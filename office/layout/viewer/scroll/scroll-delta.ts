import type { Point } from '#common/point.ts'
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { SelectionSide } from '#office/model/selection/text-selection.ts'

export interface ScrollOptions {
  /** above 0 only sideways, below 0 only up and down */
  readonly side?: number
  /** edges to align to, such as "top" or "left-top" */
  readonly edge?: string
  /** aligns what is in sight already, too */
  readonly force?: boolean | 'horizontal' | 'vertical'
  /** the end of selected text to show; the head when absent */
  readonly textRangeSide?: SelectionSide
  /** shows the whole line that a caret is in */
  readonly fix_line_height?: boolean
}

interface Axis {
  readonly name: 'horizontal' | 'vertical'
  readonly start: 'left' | 'top'
  readonly end: 'right' | 'bottom'
}

type AxisEdge = Axis['start' | 'end']

const horizontal: Axis = { name: 'horizontal', start: 'left', end: 'right' }
const vertical: Axis = { name: 'vertical', start: 'top', end: 'bottom' }

/** What a scroller shows, on the screen. All in px. */
export interface ScrollFrame {
  readonly rect: BoundingBox
  /** inside the edge: what comes nearer to it counts as out of sight */
  readonly threshold: number
  /** from the edge: where something scrolled to comes to rest */
  readonly margin: number
}

/** How far to scroll for the target to show. */
export function computeScrollDelta(
  target: BoundingBox,
  frame: ScrollFrame,
  options: ScrollOptions = {},
): Point {
  const { side = 0 } = options
  return {
    x: side >= 0 ? deltaAlong(horizontal, target, frame, options) : 0,
    y: side <= 0 ? deltaAlong(vertical, target, frame, options) : 0,
  }
}

function deltaAlong(
  axis: Axis,
  target: BoundingBox,
  { rect, threshold, margin }: ScrollFrame,
  { edge = '', force = false }: ScrollOptions,
): number {
  const { name, start, end } = axis
  const isOfAxis = (word: string): word is AxisEdge => word === start || word === end
  const named = edge.split('-').find(isOfAxis)
  let aligned: AxisEdge | undefined
  if (named && (force === true || force === name)) aligned = named
  else if (target[start] < rect[start] + threshold) aligned = named ?? start
  else if (target[end] > rect[end] - threshold) aligned = named ?? end
  if (!aligned) return 0
  return target[aligned] - rect[aligned] + (aligned === start ? -margin : margin)
}
