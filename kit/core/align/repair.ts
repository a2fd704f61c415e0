/*
 * Brings one axis of a floating element back into view. An axis runs from left to right or from top
 * to bottom; all lengths are pixels, positions count from the container's content.
 */

export type RepairStrategy = 'shift' | 'constrain-size' | 'swap'
type Side = 'begin' | 'end'

/** What the container shows of the axis. */
export interface AxisView {
  /** where the visible part begins; the scroll offset, unless something around cuts more off */
  readonly scrollBeginPoint: number
  /** where the visible part ends */
  readonly size: number
  /** the same place as `scrollBeginPoint`, in the viewport */
  readonly beginPoint: number
}

export interface AxisState {
  readonly pos: number
  readonly size: number
  /** added to where the anchors lead; turned round on the target's other side */
  readonly offset: number
  /** kept free at the container's edge by an element that had reached beyond it; others may be nearer */
  readonly pushOffset: number
  /** the element is never shrunk below this */
  readonly minSize: number
}

/** The target's edges in the viewport. */
export interface TargetEdges {
  readonly begin: number
  readonly end: number
}

export type ConstrainWay =
  | { readonly strategy: 'shift' | 'swap'; readonly side: Side }
  | { readonly strategy: 'constrain-size'; readonly side: Side; readonly size: number }
  | { readonly strategy: 'none' }

export interface RepairedAxis {
  readonly pos: number
  /** set when the element has to shrink */
  readonly constrainedSize?: number
  readonly swapped: boolean
}

const noWay: ConstrainWay = { strategy: 'none' }
const priority: readonly RepairStrategy[] = ['shift', 'constrain-size', 'swap']

/** Each allowed strategy gets one try, on what the one before it has left. */
export function repairAxis(
  allowed: readonly RepairStrategy[],
  view: AxisView,
  initial: AxisState,
  target: TargetEdges,
): RepairedAxis {
  let state = initial
  let constrainedSize: number | undefined
  let swapped = false
  for (const strategy of priority) {
    if (!allowed.includes(strategy)) continue
    const way = getConstrainWay(strategy, view, state)
    state = constrain(way, view, state, target)
    if (way.strategy === 'constrain-size') constrainedSize = way.size
    if (way.strategy === 'swap') swapped = true
  }
  return { pos: state.pos, constrainedSize, swapped }
}

/** Whether the strategy has something to do, and at which side. The begin is seen to first. */
export function getConstrainWay(
  strategy: RepairStrategy,
  view: AxisView,
  { pos, size, pushOffset, minSize }: AxisState,
): ConstrainWay {
  const overBegin = pos < view.scrollBeginPoint
  const overEnd = pos + size > view.size
  if (!overBegin && !overEnd) return noWay

  const side: Side = overBegin ? 'begin' : 'end'
  if (strategy !== 'constrain-size') return { strategy, side }

  const room = overBegin ? size - (view.scrollBeginPoint - pos) : view.size - pos
  const shrunk = room - pushOffset
  return shrunk >= minSize ? { strategy, side, size: shrunk } : noWay
}

export function constrain(
  way: ConstrainWay,
  view: AxisView,
  state: AxisState,
  target: TargetEdges,
): AxisState {
  const { size, pushOffset } = state
  const firstVisible = view.scrollBeginPoint + pushOffset
  switch (way.strategy) {
    case 'none':
      return state
    case 'shift':
      if (way.side === 'begin') return { ...state, pos: firstVisible }
      return { ...state, pos: view.size - Math.ceil(size) - pushOffset }
    case 'constrain-size':
      return { ...state, size: way.size, pos: way.side === 'begin' ? firstVisible : state.pos }
    case 'swap': {
      const offset = -state.offset
      // From the viewport, in which the target's edges are, to the container's content
      const toContent = view.scrollBeginPoint - view.beginPoint
      const edge = way.side === 'begin' ? target.end : target.begin - size
      return { ...state, offset, pos: edge + toContent + offset }
    }
  }
}

/** Fits a length into the range from 0 to `limit`. For apps: what is placed here goes by `repairAxis`. */
export function constrainSize(
  limit: number,
  size: number,
  pos: number,
  push: number,
): { size: number; pos: number } {
  const fitted = pos + size > limit ? limit - pos - push : size
  return pos < 0 ? { size: fitted + pos - push, pos: push } : { size: fitted, pos }
}
