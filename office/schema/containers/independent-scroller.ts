import type { TypeClass } from '../type-class.ts'

/** What a container tells of the element that it scrolls by itself. */
export interface ScrollerInfo {
  readonly dom: Element
  /** px: what is closer to an edge than this is scrolled into view */
  readonly threshold?: number
  /** px from the edge to where it is then */
  readonly margin?: number
}

/** A container that may scroll by itself, so that the page needn't move to show what is in it. */
export function IndependentScroller<B extends TypeClass>(Base: B) {
  return class IndependentScrollerType extends Base {
    static getSelfPropertyName(): string {
      return 'IndependentScroller'
    }

    getScrollerInfo(_dom: Element): ScrollerInfo | undefined {
      return undefined
    }
  }
}
