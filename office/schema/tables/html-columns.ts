/*
 * Reads column widths from a table's markup, from its `colgroup` if that has children, or else
 * from the cells of the first body row. Spans are unfolded, so the result has one entry per
 * column.
 */
import { matchesChild } from '#office/model/dom/tree.ts'
import type { TableColumn } from '#office/model/tables/table-node.ts'
import { maxSpannedColumns } from './fill-grid.ts'
import { htmlLength, htmlSpan } from './html-lengths.ts'

/** The columns that a table's markup describes. `width` is absent where the markup doesn't say it. */
export function parseHtmlColumns(table: Element): TableColumn[] {
  const colgroup = matchesChild(table, 'colgroup')
  if (colgroup?.firstElementChild) {
    return [...colgroup.children].flatMap(column =>
      repeat(htmlLength(column, 'width'), htmlSpan(column, 'span')),
    )
  }
  const firstRow = matchesChild(table, 'tbody')?.firstElementChild
  return [...(firstRow?.children ?? [])].flatMap(cell => {
    const span = htmlSpan(cell, 'colspan')
    const width = htmlLength(cell, 'width')
    // A width of 100 over 3 columns gives 33 each; the remaining pixel is dropped.
    return repeat(width === undefined ? undefined : Math.floor(width / span), span)
  })
}

/**
 * A known width is at least 1, even if the division gave 0. All entries of a span are the same
 * object, so changing one would change the others.
 */
function repeat(width: number | undefined, span: number): TableColumn[] {
  const column = width === undefined ? {} : { width: Math.max(width, 1) }
  return Array<TableColumn>(Math.min(span, maxSpannedColumns)).fill(column)
}
