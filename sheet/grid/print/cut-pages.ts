import type { Span } from '../../range/span.ts'
import type { LineOffsets } from '../view/line-offsets.ts'

/** The lines of each page. Hidden ones are left out; one that is larger than a page has one to itself. */
export function cutPages(
  offsets: LineOffsets,
  { from, to }: Span,
  /** px of the sheet */
  pageSize: number,
): number[][] {
  const pages: number[][] = []
  let limit = Number.NEGATIVE_INFINITY
  for (const line of offsets.listVisible(from, to)) {
    if (offsets.at(line + 1)! > limit) {
      pages.push([])
      limit = offsets.at(line)! + pageSize
    }
    pages.at(-1)!.push(line)
  }
  return pages
}
