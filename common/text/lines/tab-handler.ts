import { positiveModulo } from '#common/positive-modulo.ts'
import { tolerance } from './line-box-metrics.ts'

export interface TabStop {
  /** px from the line box's start, before the line's start margin */
  readonly pos: number
  /** "left", "right" or "center"; at any other the tab has no width */
  readonly type?: string
  /** what fills the tab, for the code that draws it */
  readonly leader?: string
  /** The text after a right or center tab stands at it also beyond the line's room. */
  readonly reachesOut?: boolean
}

/** Finds how wide the tabs of a paragraph are. All positions in px, as the stops have them. */
export class TabHandler {
  readonly #tabStops: readonly TabStop[]
  readonly #defaultTabStopStep: number
  /** where the last search ended: the next one mostly goes on from there */
  #tabStopIndexCache = 0

  /** The stops have to be in ascending order. */
  constructor(tabStops: readonly TabStop[] = [], defaultTabStopStep = 0) {
    this.#tabStops = tabStops
    this.#defaultTabStopStep = Math.max(defaultTabStopStep, 0)
  }

  /** The first stop after x. One that x just about reaches is behind it. */
  findNextTabStop(x: number): TabStop | undefined {
    const stops = this.#tabStops
    let index = this.#tabStopIndexCache
    if (index > 0 && x < stops[index - 1]!.pos) index = 0
    while (index < stops.length && stops[index]!.pos <= x + tolerance) index++
    this.#tabStopIndexCache = index
    return stops[index]
  }

  computeNextDefaultTabStopDiff(x: number): number {
    const step = this.#defaultTabStopStep
    if (!(step > 0)) return 0
    const distance = step - positiveModulo(x, step)
    return distance > tolerance ? distance : distance + step
  }

  /** A right or center tab starts without width: it gets its own once the text after it is known. */
  computeTabInitialWidth(x: number, stop = this.findNextTabStop(x)): number {
    if (!stop) return this.computeNextDefaultTabStopDiff(x)
    return stop.type === 'left' ? stop.pos - x : 0
  }

  /** What a right or center tab gets, with a text of this width after it. */
  computeTabExtraWidth(x: number, textWidth: number, stop = this.findNextTabStop(x)): number {
    if (stop?.type === 'right') return Math.max(stop.pos - x - textWidth, 0)
    if (stop?.type === 'center') return Math.max(stop.pos - x - textWidth / 2, 0)
    return 0
  }

  computeTabWidth(x: number, textWidth: number, stop = this.findNextTabStop(x)): number {
    return this.computeTabInitialWidth(x, stop) + this.computeTabExtraWidth(x, textWidth, stop)
  }
}
