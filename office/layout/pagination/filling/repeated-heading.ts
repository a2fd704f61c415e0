import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { ensureRecord, heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { paddingHeightOf } from '#office/view/core/pm-element/element-sizes.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import { spansBefore } from '#office/view/core/pm-element/table-height.ts'
import type { SpaceFiller } from './space-filler.ts'
import type { Split } from './split-element.ts'

/** px; a higher one would leave the rows too little room */
const mostHeight = 300

/**
 * Has the part of a table that goes on on another page begin with the heading again. What stands there is a picture
 * of it: it belongs to the room above the rows, and to no node.
 */
export function repeatHeading(
  table: Element,
  { front, rest }: Split,
  spaceFiller: SpaceFiller,
): void {
  const known = repeatedHeightOf(table)
  if (known > 0) {
    // The new part is a copy of the element, with its heading.
    spaceFiller.cleanCopy(tableElement(front).tHead!)
    setHeight(front, known)
  }
  // Else the rest is the element itself, and keeps the heading that it has.
  if (front !== table) return

  const rows = findHeading(table)
  const height = heightOfHeading(table, rows)
  if (height === 0) return
  const heading = table.ownerDocument.createElement('thead')
  // Neither searched, selected nor read out a second time.
  heading.inert = true
  for (const row of rows) {
    spaceFiller.provideContent(row)
    heading.append(row.cloneNode(true))
  }
  spaceFiller.cleanCopy(heading)
  findChildContainer(rest)!.before(heading)
  setHeight(rest, height)
}

/** px that a heading from the pages before takes up above the element's rows */
export function repeatedHeightOf(table: Element): number {
  return peekRecord(table)?.data?.table_heading_height ?? 0
}

/** px that the heading takes wherever the table goes on */
export const heightToRepeat = (table: Element): number =>
  repeatedHeightOf(table) || heightOfHeading(table, findHeading(table))

/** px; 0 for one that isn't repeated */
function heightOfHeading(table: Element, rows: readonly Element[]): number {
  const lastRow = rows.at(-1)
  if (!lastRow) return 0
  // Cells that go on below the heading have all of their text in it here.
  const below = Math.max(0, ...spansBefore(lastRow).map(span => span.height))
  const height = rows.reduce((sum, row) => sum + heightOf(row), paddingHeightOf(table)![0]) + below
  return height > mostHeight ? 0 : height
}

/** None if the table was cut within it, or right below. */
function findHeading(table: Element): Element[] {
  const rows: Element[] = []
  for (let row = findChildContainer(table)?.firstElementChild; row; row = row.nextElementSibling) {
    if (peekRecord(row)?.node?.attrs.is_heading !== true) return rows
    if ([row, ...row.children].some(nextSegment)) return []
    rows.push(row)
  }
  return []
}

const tableElement = (table: Element) =>
  findChildContainer(table)!.parentElement as HTMLTableElement

function setHeight(table: Element, height: number): void {
  const record = ensureRecord(table)
  record.data = { ...record.data, table_heading_height: height }
}
