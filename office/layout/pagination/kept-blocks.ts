import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { firstKeptWithNext } from './filling/kept-with-next.ts'
import { beganNoPage } from './noted-ends/noted-page-starts.ts'
import { lastSeen } from './unseen-lines.ts'

export interface KeptBlocks {
  readonly first: Element | undefined
  /** Without them, there is still something to be seen on the page. */
  readonly hasTextAbove: boolean
}

/** Between two blocks of a page or column */
export interface PlaceOnPage {
  readonly last: Element | undefined
  readonly next: Element | undefined
  /** the last block above the column, if there is one: nothing is kept from there on up */
  readonly above: Element | undefined
  /** The column begins below other text, so the next page has more room. */
  readonly isLow: boolean
}

/** What stands on the page because the next block, which has no room there, was to follow. */
export function findKeptBlocks(place: PlaceOnPage): KeptBlocks {
  const { last, above, isLow } = place
  const first = firstKeptWithNext(last, above) ?? findHeadingAboveEmptyLines(place)
  let at: Element | null | undefined = first ? first.previousElementSibling : last
  while (at && at !== above && peekRecord(at)?.node?.content.size === 0)
    at = at.previousElementSibling
  return { first, hasTextAbove: isLow || (Boolean(at) && at !== above) }
}

/**
 * Headings are often followed by an empty line, which isn't kept with the text below. The heading would stand alone at the
 * page's end, unless its author saw the page end there, too.
 */
function findHeadingAboveEmptyLines({ last, next, above }: PlaceOnPage): Element | undefined {
  if (!last || !next || !beganNoPage(next)) return undefined
  return firstKeptWithNext(lastSeen(last), above)
}
