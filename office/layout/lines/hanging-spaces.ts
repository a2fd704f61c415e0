import { findEndingSpaces, isBlankAtEnd, measureFrom } from '#common/text/lines/ending-spaces.ts'
import type { InlineResult } from '#common/text/lines/line-results.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'
import { getInlineResult } from './element-results.ts'

/** The spaces that one text of a line ends with. */
interface HangingSpaces {
  readonly element: Element
  readonly inline: InlineResult
  /** offset in the text */
  readonly from: number
}

/** The spaces at a line's end, from the last text on. */
export function findHangingSpaces(inlines: ParentNode): HangingSpaces[] {
  const found: HangingSpaces[] = []
  for (let element = inlines.lastElementChild; element; element = element.previousElementSibling) {
    const inline = getInlineResult(element)
    if (!inline || inline.item.type === 'break') continue
    if (inline.item.type !== 'text') break
    const from = findEndingSpaces(inline.text)
    if (from === inline.text.length || isBlank(element, inline.text)) break
    found.push({ element, inline, from })
    if (from > 0) break
  }
  return found
}

/** Whether the line ends with a blank to be filled in, which may be longer than its room. */
export function endsWithBlank(inlines: ParentNode): boolean {
  const element = inlines.lastElementChild
  const inline = element && getInlineResult(element)
  return inline?.item.type === 'text' && isBlank(element!, inline.text)
}

function isBlank(element: Element, text: string): boolean {
  return isBlankAtEnd(text, () => element.querySelector('u') !== null)
}

/** px */
export function measureHangingSpaces(spaces: readonly HangingSpaces[]): number {
  let width = 0
  for (const { inline, from } of spaces) width += measureFrom(inline, from, pageMeasures)
  return width
}
