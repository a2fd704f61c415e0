import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { InlineResult } from '../../text/lines/line-results.ts'
import { measureFrom } from './cut-inline.ts'

/** The spaces that one text of a line ends with. */
interface HangingSpaces {
  readonly element: Element
  readonly inline: InlineResult
  /** offset in the text */
  readonly from: number
}

/**
 * The spaces at a line's end, from the last text on: they hang over the end, and no alignment counts them.
 * Several underlined ones are a blank to be filled in, which is seen and so has its place in the line.
 */
export function findHangingSpaces(inlines: ParentNode): HangingSpaces[] {
  const found: HangingSpaces[] = []
  for (let element = inlines.lastElementChild; element; element = element.previousElementSibling) {
    const inline = PmElement.fly(element)?.getData<InlineResult>('line_breaker:inline_result')
    if (!inline || inline.item.type === 'break') continue
    if (inline.item.type !== 'text') break
    const { text } = inline
    const from = findEndingSpaces(text)
    const isBlank = text.length - from > 1 && element.querySelector('u') !== null
    if (from === text.length || isBlank) break
    found.push({ element, inline, from })
    if (from > 0) break
  }
  return found
}

/** px */
export function measureHangingSpaces(spaces: readonly HangingSpaces[]): number {
  let width = 0
  for (const { inline, from } of spaces) width += measureFrom(inline, from)
  return width
}

function findEndingSpaces(text: string): number {
  let from = text.length
  while (from > 0 && isSpace(text.charCodeAt(from - 1))) from--
  return from
}

function isSpace(unit: number): boolean {
  return unit === 0x20 || unit === 0x3000
}
