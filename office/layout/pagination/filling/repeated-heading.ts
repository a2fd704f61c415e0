import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { ensureRecord, heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { paddingHeightOf } from '#office/view/core/pm-element/element-sizes.ts'
import { nextSegment } from '#office/view/core/pm-element/segments.ts'
import type { SpaceFiller } from './space-filler.ts'
import type { Split } from './split-element.ts'

/** px; a higher one would leave the rows too little room */
const mostHeight = 300

/**
 * Has the part of a table that goes on on another page begin with the heading again. What stands there is a picture
 * of it: it belongs to the room above the rows, and to no node.
 */
export function repeatHeading(table: Element, { front, rest }: Split, fillers: SpaceFiller): void {
  const known = peekRecord(table)?.data?.table_heading_height as number | undefined
  if (known !== undefined) {
    // The new part is a copy of the element, with its heading.
    fillers.cleanCopy(tableElement(front).tHead!)
    setHeight(front, known)
  }
  if (front !== table) return

  const rows = findHeading(table)
  const height = rows.reduce((sum, row) => sum + heightOf(row), paddingHeightOf(table)![0])
  if (rows.length === 0 || height > mostHeight) return
  const heading = table.ownerDocument.createElement('thead')
  heading.className = 'orli-o-doc-pm-repeated-heading'
  heading.ariaHidden = 'true'
  for (const row of rows) {
    fillers.provideContent(row)
    heading.append(row.cloneNode(true))
  }
  fillers.cleanCopy(heading)
  // Browsers show it above the rows wherever it stands.
  tableElement(rest).append(heading)
  setHeight(rest, height)
}

/** None if the table was cut within it, or right below. */
function findHeading(table: Element): Element[] {
  const rows: Element[] = []
  for (let row = findChildContainer(table)?.firstElementChild; row; row = row.nextElementSibling) {
    if (peekRecord(row)?.node?.attrs.is_heading !== true) return rows
    if (nextSegment(row)) return []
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
