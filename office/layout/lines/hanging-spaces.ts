import { findLineEnd, measureFrom } from '#common/text/lines/ending-spaces.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'
import { getInlineResult } from './element-results.ts'

type LineEnd = ReturnType<typeof findLineEnd<Element>>

/** The spaces at the end of a line that holds these elements. */
export function findEndOf(inlines: ParentNode): LineEnd {
  return findLineEnd([...inlines.children].reverse(), getInlineResult, isUnderlined)
}

const isUnderlined = (element: Element): boolean => element.querySelector('u') !== null

/** px */
export function measureHangingSpaces({ hanging }: LineEnd): number {
  let width = 0
  for (const { inline, from } of hanging) width += measureFrom(inline, from, pageMeasures)
  return width
}
