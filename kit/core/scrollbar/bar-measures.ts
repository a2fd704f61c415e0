export type Axis = 'x' | 'y'

/** One axis of a scrolling element, in px. */
export interface AxisMeasures {
  readonly view: number
  readonly content: number
  /** how far the view is from the content's top or left */
  readonly scroll: number
  /** the length of the rail that the bar runs in */
  readonly rail: number
}

export interface BarMeasures {
  /** There is more content than the view shows; otherwise there is no bar. */
  readonly overflows: boolean
  readonly atBegin: boolean
  readonly atEnd: boolean
  /** px, of the bar */
  readonly length: number
  /** px from the beginning of the rail to the bar */
  readonly offset: number
}

export function measureBar(
  { view, content, scroll, rail }: AxisMeasures,
  minLength: number,
): BarMeasures {
  const hidden = content - view
  // Negative while a finger pulls the content beyond its beginning.
  const atBegin = scroll <= 0
  if (hidden <= 0) return { overflows: false, atBegin, atEnd: true, length: 0, offset: 0 }
  const length = Math.max((rail * view) / content, minLength)
  return {
    overflows: true,
    atBegin,
    // Scroll positions are fractions of pixels on some screens, sizes are not.
    atEnd: scroll >= hidden - 1,
    length,
    // The shortest bar may be longer than a short rail.
    offset: (Math.max(rail - length, 0) * scroll) / hidden,
  }
}

/** How far the content goes while the bar moves by a pixel; nowhere if the bar fills its rail. */
export function scrollPerPixel({ view, content, rail }: AxisMeasures, barLength: number): number {
  return rail > barLength ? (content - view) / (rail - barLength) : 0
}
