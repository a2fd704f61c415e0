import { heightOf } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import type { PageBuilder } from './page-builder.ts'
import { getPageNote } from './page-notes.ts'
import { emptyBand, type SpaceInfo } from './space-info.ts'

/** Where the next text may go on */
export interface TextEnd {
  readonly page: number
  /** absent where the page is to be filled from its top */
  readonly last?: Element
}

/**
 * The page on which the text before `index` ends, or the one after it where the text may not go on there. The pages up to
 * `lastHandled` stay as they are.
 */
export function findTextEnd(builder: PageBuilder, index: number, lastHandled: number): TextEnd {
  let page = index - 1
  for (; page > lastHandled; page--) {
    const element = builder.getPageDOM(page)!
    if (getPageNote(element, 'page_break') || getPageNote(element, 'ends_as_noted')) break
    // A page without text only has the rest of a footnote: the text may go on further up.
    const last = builder.getContainer(page).lastElementChild
    if (!last) continue
    // Its footnotes and the height of its columns depend on all of its text, so it is filled from its top.
    const isWhole = builder.footnotes.has(page) || getPageNote(element, 'has_columns')
    return isWhole ? { page } : { page, last }
  }
  return { page: page + 1 }
}

/** What is left of a page that has been filled */
interface RestOfPage {
  /** the index of the band in which its text ends */
  readonly band: number
  /** absent where the page has no such band any more */
  readonly space?: SpaceInfo
  /** the last block that stays where it is */
  readonly placed?: Element | undefined
}

/** What the page has left for further text. `last` is its last block. */
export function restBelow(last: Element, page: number, builder: PageBuilder): RestOfPage {
  const contentHeight = getPageNote(builder.getPageDOM(page)!, 'page_content_height') ?? 0
  const blockers = builder.ensurePageBlocker(page)
  const { subpages } = blockers
  const found = subpages.findLastIndex(([top]) => top <= contentHeight)
  const band = Math.max(found, 0)
  const empty = emptyBand(blockers, band)
  if (!empty) return { band }
  const left = subpages[band]![1] - contentHeight
  // Less than 0 where the last block reaches over the page's end: empty lines may do so only while nothing follows.
  if (!nextSegment(last) && left >= 0) {
    const space = { page_empty: false, subpage_empty: false, space: left, padding: 0 }
    return { band, space, placed: last }
  }
  // The last block is placed again, as more or less of it may fit by now.
  const previous = last.previousElementSibling ?? undefined
  const padding = new PmElement(last).getBlockerPadding()
  const isFirst = !previous || padding > 0
  // The padding is less than 0 for a block that begins the page without its space above.
  const lift = Math.max(-padding, 0)
  const space = {
    page_empty: isFirst && empty.page_empty,
    subpage_empty: isFirst,
    space: left + heightOf(last) - lift,
    padding: padding + lift,
  }
  return { band, space, placed: previous }
}
