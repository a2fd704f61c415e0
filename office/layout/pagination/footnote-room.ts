import { peekRecord } from '#office/view/core/pm-element/element-record.ts'

/** px that a footnote takes on the author's page. Here, they all follow the text. */
const footnoteHeight = 26

/** Of a page's height: so much more may stay free for footnotes. */
const mostFootnotes = 1 / 4

/** px that so many footnotes took from a page */
export const footnotesRoom = (count: number, pageHeight: number): number =>
  Math.min(count * footnoteHeight, pageHeight * mostFootnotes)

/** How many the block refers to. */
export const footnotesOf = (block: Element): number =>
  Number(peekRecord(block)?.node?.attrs.footnotes ?? 0)

/** The same for all blocks on the page up to this one. */
export function footnotesUpTo(last: Element | undefined): number {
  let count = 0
  for (let at: Element | null | undefined = last; at; at = at.previousElementSibling) {
    count += footnotesOf(at)
  }
  return count
}
