import type { Node } from '#office/model/nodes/node.ts'
import { tableCellState, tableRowState } from '#office/schema/node-state.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { lastSegment } from '#office/view/core/pm-element/segments.ts'
import type { RowRoom } from './fit.ts'
import type { SpaceFiller } from './space-filler.ts'

/** The part of a table that stays above a cut */
interface TableAbove {
  /** what its rows had room for */
  readonly rooms: ReadonlyMap<Element, RowRoom>
  /** px of the border between both parts that count as its own */
  readonly border: number
}

/** Cells from rows above that reach over the cut go on in the first row after it. */
export function continueSpannedCells(
  row: Element,
  { rooms, border }: TableAbove,
  spaceFiller: SpaceFiller,
): void {
  const rowNode = peekRecord(row)!.node!
  const grownRows = new Set<Element>()
  for (const hidden of [...row.children]) {
    const covering = findCellAbove(rowNode, peekRecord(hidden)?.node)
    const cell = covering?.dom && lastSegment(covering.dom)
    const cellRow = cell?.parentElement
    const room = cellRow && rooms.get(cellRow)
    // Without a room, the cell stands in the row that was just cut through, and was cut with it.
    if (!cell || !room || cellRow === row) continue
    const fit = spaceFiller.measure(cell, room.space - border, room.need)
    const { rest } = spaceFiller.cut(cell, fit)
    setupIsolatedTableCell(rest, rowNode)
    hidden.before(rest)
    grownRows.add(cellRow)
  }
  for (const grown of grownRows) new PmElement(grown).updateContentSize()
}

/** The cell began above the row. It goes on in it, over the rows that it still covers. */
function setupIsolatedTableCell(cell: Element, row: Node): void {
  const { row_index = 0, view_rowspan = 1 } = tableCellState(peekRecord(cell)!.node!)
  const end = row_index + view_rowspan
  ;(cell as HTMLTableCellElement).rowSpan = end - (tableRowState(row).row_index ?? 0)
}

/** The cell from a row above that covers the hidden one, if this is the first column that it covers. */
function findCellAbove(row: Node, hidden: Node | undefined): Node | undefined {
  if (!hidden) return undefined
  const { covered_idx: covered, col_index } = tableCellState(hidden)
  const { row_index = 0 } = tableRowState(row)
  if (!covered || covered.col_index !== col_index || covered.row_index >= row_index)
    return undefined
  const table = row.getState<Node>('parent')
  return table?.child(covered.row_index).child(covered.col_index)
}

/**
 * After a cut: what cells over several rows need of these has changed, as far down as they reach. Gives by
 * how much the rows grew.
 */
export function resizeFirstRows(first: Element): number {
  let growth = 0
  for (let row: Element | null = first; row; row = row.nextElementSibling) {
    const element = new PmElement(row)
    const before = element.getHeight()
    const hadSpans = hasSpansBelow(element)
    if (row === first) element.updateContentSize()
    element.updateTableRowSpanInfo()
    growth += element.getHeight() - before
    // The first may be a new segment, which knows nothing of what it passed on before.
    if (row !== first && !hadSpans && !hasSpansBelow(element)) break
  }
  return growth
}

function hasSpansBelow(row: PmElement): boolean {
  return (row.getData('table_row_span_list')?.length ?? 0) > 0
}
