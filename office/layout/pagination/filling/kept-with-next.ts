import type { Node } from '#office/model/nodes/node.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'

/**
 * Goes up from `last` as long as each block, or each row of a table, is to stand on the page of the next one, and gives the
 * first of these. Undefined if `last` itself may be parted from what follows. `end` and what is above it don't count.
 */
export function firstKeptWithNext(
  last: Element | null | undefined,
  end?: Element,
): Element | undefined {
  let first: Element | undefined
  for (let at = last; at && at !== end; at = at.previousElementSibling) {
    if (!isKeptWithNext(peekRecord(at)?.node)) break
    first = at
  }
  return first
}

/** No page is to end within the row: it says so, or is a heading, or all of its text is to stand with the next row. */
export function staysWhole(row: Element): boolean {
  const node = peekRecord(row)?.node
  if (!node) return false
  return node.attrs.keep_together === true || isHeading(node) || isKeptThroughout(node)
}

/** A row is kept with the next if it is a heading or its first text is to be kept, and a table if all of its rows are. */
export function isKeptWithNext(node: Node | null | undefined): boolean {
  if (!node) return false
  if (node.is('Table')) return node.getContent().every(isKeptWithNext)
  if (node.is('TableRow')) return isHeading(node) || isKeptWithNext(firstTextOf(node))
  return node.attrs.keepWithNext === true
}

/** Of the first cell that isn't empty: a heading may stand in the second one, beside a cell that is only coloured. */
function firstTextOf(row: Node): Node | null | undefined {
  const texts = row.getContent().map(cell => cell.firstChild)
  return texts.find(text => text && text.content.size > 0) ?? texts[0]
}

function isKeptThroughout(row: Node): boolean {
  const blocks = row.getContent().flatMap(cell => cell.getContent())
  const texts = blocks.filter(block => block.content.size > 0)
  return texts.length > 0 && texts.every(isKeptWithNext)
}

/** Some authors call all rows headings. */
export function isHeading(row: Node): boolean {
  const last = row.getState<Node>('parent')?.lastChild
  return row.attrs.is_heading === true && last?.attrs.is_heading !== true
}
