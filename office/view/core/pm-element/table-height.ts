import { findChildContainer, firstPmChild, nextPmSibling } from './children.ts'
import { setContentHeight } from './content-height.ts'
import { type ElementRecord, ensureRecord, heightOf, peekRecord } from './element-record.ts'
import { isFirstSegment } from './segments.ts'

declare module './element-data.ts' {
  interface ElementData {
    /** px that the row needs for its cells of a single row */
    table_row_height: number
    /** px that the document gives it at least */
    table_row_min_height: number
    /** what its merged cells need, which begin in the row and reach further down; undefined without any */
    table_row_spans: readonly RowSpan[] | undefined
    /** what merged cells that begin in this row, or in one above, still need of the rows below */
    table_row_span_list: readonly RowSpan[]
    /** px that the copy of a table's heading takes above its rows on a further page */
    table_heading_height: number
  }
}

/**
 * What a merged cell needs: `height` px in `span` rows together. `table_row_spans` counts them from the row itself,
 * `table_row_span_list` from the next one.
 */
interface RowSpan {
  readonly span: number
  readonly height: number
}

/** Makes a row as high as its cells of a single row need, and notes what merged ones need for `updateTableHeight`. */
export function updateRowHeight(row: Element): void {
  const { node } = ensureRecord(row)
  // Where a page has cut the row, its first part alone has the height that the document gives the row at least.
  const given = isFirstSegment(row) ? node?.getAttrValue<number>('height') : 0
  const minimum = Number(given) || 0
  let height = minimum
  /** px of the tallest cell over so many rows */
  const tallest = new Map<number, number>()
  const container = findChildContainer(row)
  for (let cell = container && firstPmChild(container); cell; cell = nextPmSibling(cell)) {
    const cellNode = peekRecord(cell)?.node
    // Cells that a merged one covers are in the page, but hidden.
    if (!cellNode?.is('TableCell') || cellNode.getState('display') === false) continue
    const span = rowSpanOf(cell)
    if (span > 1) tallest.set(span, Math.max(tallest.get(span) ?? 0, heightOf(cell)))
    else height = Math.max(height, heightOf(cell))
  }
  const spans = Array.from(tallest, ([span, height]) => ({ span, height }))
  const data = dataOf(row)
  data.table_row_spans = spans.length > 0 ? spans.sort((a, b) => a.span - b.span) : undefined
  data.table_row_height = height
  data.table_row_min_height = minimum
  setContentHeight(row, height)
}

/** The rows that a cell reaches over. */
export function rowSpanOf(cell: Element): number {
  return cell.tagName === 'TD' ? (cell as HTMLTableCellElement).rowSpan : 1
}

/**
 * The heights of the rows and of the table. Where the rows of a merged cell are too low for it, the last of them grows by
 * what is missing, or the table's last row if the table ends before.
 */
export function updateTableHeight(table: Element): void {
  const container = findChildContainer(table)
  let total = 0
  if (container) {
    let carried: readonly RowSpan[] = []
    let lastRow: Element | undefined
    for (const row of container.children) {
      if (!peekRecord(row)?.node?.is('TableRow')) continue
      carried = carrySpans(row, carried)
      lastRow = row
    }
    if (lastRow && carried.length > 0) {
      const missing = Math.max(...carried.map(({ height }) => height))
      setContentHeight(lastRow, (peekRecord(lastRow)?.contentHeight ?? 0) + missing)
    }
    for (const child of container.children) total += heightOf(child)
  }
  setContentHeight(table, total)
}

/**
 * Gives a row its final height: `carried` is what merged cells from above still need from this row on. Gives what they, and
 * those that begin here, need from the next row on.
 */
export function carrySpans(row: Element, carried: readonly RowSpan[]): readonly RowSpan[] {
  const data = dataOf(row)
  let height = data.table_row_height ?? 0
  for (const { span, height: needed } of carried) if (span === 1) height = Math.max(height, needed)
  setContentHeight(row, height)

  const own = data.table_row_spans ?? []
  const below = [...own, ...carried.filter(({ span }) => span > 1)]
    .filter(({ height: needed }) => needed > height)
    .sort((a, b) => a.span - b.span)
    .map(({ span, height: needed }) => ({ span: span - 1, height: needed - height }))
  data.table_row_span_list = below
  return below
}

/** What `carrySpans` gave for the row, to go on from there. */
export function spansBefore(row: Element): readonly RowSpan[] {
  const spans = peekRecord(row)?.data?.table_row_span_list
  if (!spans) throw new Error('There is no span list in previous table row.')
  return spans
}

function dataOf(element: Element): NonNullable<ElementRecord['data']> {
  const record = ensureRecord(element)
  record.data ??= {}
  return record.data
}
