import type { PageBuilder } from './page-builder.ts'
import { SpaceCursor } from './space-cursor.ts'

/** Between two pauses: some 30 ms on a computer, several times as much on a slow phone. */
const pagesInStep = 100

/**
 * Fills the page and those after it, up to the last one that may have other content than before, and adds them to the
 * handled ones. It pauses where one block goes over many pages.
 */
export function* walkPages(
  builder: PageBuilder,
  start: number,
  handled: number[],
  canPause: () => boolean,
): Generator<void, void> {
  const cursor = new SpaceCursor(builder, start, handled.at(-1) ?? -1)
  let first = start
  let last = start
  let untilPause = pagesInStep
  while (cursor.space_index <= last) {
    const page = cursor.space_index
    if (!cursor.dom && !hasFootnotesFor(builder, page)) {
      // All is placed, so there is nothing on further pages any more.
      last = builder.getPageCount() - 1
      break
    }
    if (builder._handlePage(cursor)) {
      first = Math.min(first, page)
      last = Math.max(last, page + 1, cursor.lastShortened)
    }
    const { isOverflowing } = cursor
    if (isOverflowing && --untilPause <= 0 && canPause()) {
      cursor.setAside()
      for (; first <= page; first++) handled.push(first)
      yield
      untilPause = pagesInStep
    }
    if (isOverflowing || builder.footnotes.rest(page).length > 0) builder.ensurePageDOM(page + 1)
    else last = Math.min(last, builder.getPageCount() - 1)
    // Past all further bands of this page
    cursor.nextSpace(true)
    cursor.ensureValue()
  }
  for (let page = first; page <= last; page++) handled.push(page)
}

/** Whether the page has footnotes, though no text is left for it: those of the last page with text may go on there. */
function hasFootnotesFor(builder: PageBuilder, page: number): boolean {
  const { footnotes } = builder
  const isThere = page < builder.getPageCount()
  return isThere && (footnotes.has(page) || footnotes.rest(page - 1).length > 0)
}
