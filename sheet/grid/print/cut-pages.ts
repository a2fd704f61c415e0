import type { LineOffsets } from '../view/line-offsets.ts'

/** The lines of each page. Hidden ones are left out; one that is larger than a page has one to itself. */
export function cutPages(
  offsets: LineOffsets,
  first: number,
  last: number,
  /** px */
  pageSize: number,
): number[][] {
  const pages: number[][] = []
  let limit = Number.NEGATIVE_INFINITY
  for (const line of offsets.listVisible(first, last)) {
    if (offsets.at(line + 1)! > limit) {
      pages.push([])
      limit = offsets.at(line)! + pageSize
    }
    pages.at(-1)!.push(line)
  }
  return pages
}
