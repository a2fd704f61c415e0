import type { LineResult } from '#common/text/lines/line-results.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { getLineResult } from '../lines/element-results.ts'
import { getLineBox } from '../lines/paragraph-line-height.ts'

declare module '#office/view/core/pm-element/element-data.ts' {
  interface ElementData {
    /** px that are free below the letters of a paragraph's last line (`spaceOf`), for when it is at rest and has no lines */
    space_in_line: number
  }
}

/*
 * Where a page ends by itself, word processors drop the space between the paragraphs above and below. All
 * lengths are px.
 */

/** What a block has above its first letters on a page that it begins. */
export function spaceAbove(block: Element): number {
  return isParagraph(block) ? PmElement.fly(block)!.getTopPaddingHeight() : 0
}

/** What a block has below its last letters, whose lines may be spaced. */
export function spaceBelow(block: Element): number {
  if (!isParagraph(block)) return 0
  return PmElement.fly(block)!.getBottomPaddingHeight() + spaceInLine(block)
}

/** px that the space below a row's letters may reach over the page's end. The table's frame goes as far: not into the footer. */
export const mostBelowRows = 20

/**
 * What a row of a table that ends on the page has below its last letters: no more than may reach over the page's end. The row
 * has to have its text (`provideContent`).
 */
export function spaceBelowRow(row: Element): number {
  const data = peekRecord(row)?.data
  if (!data) return 0
  const height = PmElement.fly(row)!.getContentHeight()
  const ownHeight = data.table_row_height ?? 0
  // The text of cells over several rows isn't looked at, so where one ends here or goes on below, nothing counts as free.
  if (data.table_row_spans !== undefined || height > ownHeight) return 0
  let needed = data.table_row_min_height ?? 0
  for (const cell of row.children) {
    const last = findChildContainer(cell)?.lastElementChild
    if (last) needed = Math.max(needed, heightOf(cell) - spaceBelow(last))
  }
  return Math.min(Math.max(height - needed, 0), mostBelowRows)
}

/** What a cell keeps free above or below its text; 0 for all that is no cell. */
export function cellMarginOf(node: Node | undefined, side: 'marginTop' | 'marginBottom'): number {
  return node?.is('TableCell') ? (node.getAttrValue<number>(side) ?? 0) : 0
}

function isParagraph(block: Element): boolean {
  return peekRecord(block)?.node?.is('Paragraph') === true
}

/** A paragraph at rest has no lines: for it counts what was noted here while it had them. */
function spaceInLine(paragraph: Element): number {
  const handle = new PmElement(paragraph)
  const line = findChildContainer(paragraph)?.lastElementChild
  const result = line && getLineResult(line)
  if (!result) return handle.getData('space_in_line') ?? 0
  const space = spaceOf(result, handle.getNode())
  handle.setData('space_in_line', space)
  return space
}

/**
 * px that count as free below a line's letters: the spacing that the paragraph's line box has below them, or without a line box
 * all that the line is higher than its letters.
 */
export function spaceOf({ inlines, metrics }: LineResult, paragraph: Node | undefined): number {
  const box = paragraph && getLineBox(paragraph)
  if (box) {
    // Larger letters have more of it, as they have more below them.
    const share = metrics.lineBoxDescent / (box.height - box.baseline)
    return Number.isFinite(share) ? Math.max(0, share * (box.spacing ?? 0)) : 0
  }
  const letters = inlines.reduce(
    (highest, { metrics }) => Math.max(highest, metrics.textBoxAscent + metrics.textBoxDescent),
    0,
  )
  return letters > 0 ? Math.max(0, metrics.height - letters) : 0
}
