import { PmElement } from './pm-element.ts'
import { rowSpanOf } from './table-height.ts'

/** px of all rows that the cell reaches over, the first of which is `row` */
export function spannedHeight(cell: Element, row: Element): number {
  const count = rowSpanOf(cell)
  let height = 0
  let next: Element | undefined = row
  for (let index = 0; next && index < count; index++) {
    const pmRow = new PmElement(next)
    height += pmRow.getContentHeight()
    next = pmRow.nextSibling()
  }
  return height
}
