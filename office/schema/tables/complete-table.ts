import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { TableColumn } from '#office/model/tables/table-node.ts'
import { tableCellState } from '../node-state.ts'
import { defaultColumnWidth } from './columns.ts'
import { distributeColumnWidths, unknownLength } from './distribute-column-widths.ts'
import { fillGrid, type GridCells } from './fill-grid.ts'
import { defaultRowHeight } from './table-row.ts'

/** What a table is made from. */
export interface TableParts {
  readonly content: Fragment
  readonly attrs: AttrValues
}

/**
 * Gives all rows a cell for every column, and every row and column its size. The attributes may have what an element said of
 * the table's size: that is used up here.
 */
export function completeTable(
  schema: Schema,
  given: Fragment,
  { parsed_width, parsed_height, ...attrs }: AttrValues,
  /** px */
  maxWidth = unknownLength,
): TableParts {
  const rows =
    given.childCount > 0 ? given.getContent() : [schema.nodeType('table_row').createFilled()]
  const grid = fillGrid(
    rows.map(row => ({
      cells: row.getContent(),
      isPlaceholder: row.getAttrValue('parsed_empty') === true,
    })),
    gridCellsOf(schema),
  )
  const heights = distributeColumnWidths(
    rows.map(row => row.getAttrValue<number>('height')),
    (parsed_height as number | undefined) ?? unknownLength,
    unknownLength,
    defaultRowHeight,
  )
  const columns = (attrs.colgroup ?? []) as readonly TableColumn[]
  const widths = distributeColumnWidths(
    grid[0]!.map((_, column) => columns[column]?.width),
    (parsed_width as number | undefined) ?? unknownLength,
    maxWidth,
    defaultColumnWidth,
  )
  return {
    content: Fragment.create(
      rows.map((row, i) => row.copy(grid[i], { height: heights[i], parsed_empty: null })),
    ),
    attrs: { ...attrs, colgroup: widths.map(width => ({ width })) },
  }
}

function gridCellsOf(schema: Schema): GridCells<Node> {
  return {
    spansOf: cell => ({
      rowspan: cell.getAttrValue('rowspan')!,
      colspan: cell.getAttrValue('colspan')!,
    }),
    createCovered: ({ type, attrs }) => type.createFilled({ ...attrs, rowspan: 1, colspan: 1 }),
    createEmpty: () => schema.nodeType('table_cell').createFilled(),
  }
}

/** The columns that the row's cells had in their table. A merged cell was as wide as all columns under it. */
export function columnsOfRow(row: Node): TableColumn[] {
  const cells = row.getContent().map(tableCellState)
  return cells.map(({ width = defaultColumnWidth, view_colspan = 1 }, column) => ({
    width: cells
      .slice(column + 1, column + view_colspan)
      .reduce((rest, covered) => rest - (covered.width ?? 0), width),
  }))
}
