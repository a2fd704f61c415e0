import { descendant, type XmlElement } from '../../xml/xml-element.ts'
import { childValue, readNumber } from './child-values.ts'

/** Where people moved a part of a chart, and how large they made it, in shares of the chart. */
export interface ManualPlace {
  readonly left: number
  readonly top: number
  readonly width: number | undefined
  readonly height: number | undefined
  /**
   * `left` and `top` count from the edge of the chart, and otherwise from where the part would stand by itself. Files don't
   * always say so of plot areas, whose places count from the edge all the same.
   */
  readonly isFromEdge: boolean
  /** The place is that of the axes alone, without their labels and titles. */
  readonly isInner: boolean
}

/** Reads `c:manualLayout`; undefined for a part that nobody moved. */
export function readManualPlace(part: XmlElement): ManualPlace | undefined {
  const layout = descendant(part, 'c:layout', 'c:manualLayout')
  const [left, top, width, height] = ['c:x', 'c:y', 'c:w', 'c:h'].map(name =>
    readNumber(childValue(layout, name)),
  )
  if (left === undefined || top === undefined) return undefined
  const isFromEdge = ['c:xMode', 'c:yMode'].every(name => childValue(layout, name) === 'edge')
  const isInner = childValue(layout, 'c:layoutTarget') === 'inner'
  return { left, top, width, height, isFromEdge, isInner }
}
