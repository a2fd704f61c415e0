/*
 * Turns a range of page indexes into a range of document positions. It goes down from the first
 * and the last page with content to their outermost lines, asks `dompos` for the positions there
 * and moves both inwards to text.
 */
import { SelectionRange } from '#office/model/selection/selection-range.ts'
import { isLineElement } from '#office/view/core/pm-element/element-kinds.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { PageRange } from '#office/view/plugins/page-range.ts'

/** From the first to the last place for text on the pages; nothing where they are empty. */
export function findTextOnPages(view: EditorView, { startIndex, endIndex }: PageRange) {
  const paginator = view.getPlugin('paginator')
  const dompos = view.getPlugin('dompos')
  if (!paginator || !dompos) return undefined
  const pages: Element[] = []
  // `endIndex` is included. Pages without an element or without content are passed over, so the
  // ends come from the nearest pages that have some.
  for (let index = startIndex; index <= endIndex; index++) {
    const page = paginator.getPageDOM(index)
    if (page && new PmElement(page).firstChild()) pages.push(page)
  }
  const [first] = pages
  const last = pages.at(-1)
  if (!first || !last) return undefined
  const start = findOutermost(first, 'firstChild')
  const end = findOutermost(last, 'lastChild')
  const from = dompos.posBeforeFromDOM(start)
  // The position before the last element plus its size is the one behind it.
  const to = dompos.posBeforeFromDOM(end) + new PmElement(end).getSize()
  return {
    from: SelectionRange.findNear(view.doc.resolve(from), 1, { text_only: true }).from,
    to: SelectionRange.findNear(view.doc.resolve(to), -1, { text_only: true }).to,
  }
}

/** A line, or a block that has none. */
function findOutermost(page: Element, side: 'firstChild' | 'lastChild'): Element {
  let at = page
  while (!isLineElement(at)) {
    const next = new PmElement(at)[side]()
    if (!next) return at
    at = next
  }
  return at
}
