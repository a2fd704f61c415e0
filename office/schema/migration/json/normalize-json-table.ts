import { isRecord } from '#office/model/values/records.ts'
import { borderAttrNames } from '../../tables/cell-borders.ts'
import { defaultColumnWidth } from '../../tables/columns.ts'
import { distributeColumnWidths, unknownLength } from '../../tables/distribute-column-widths.ts'
import { fillGrid, type GridCells } from '../../tables/fill-grid.ts'
import { defaultRowHeight } from '../../tables/table-row.ts'
import { parseJsonLength } from './json-length.ts'
import { childrenOf, type JsonNode, withAttrs, withContent } from './walk-json-tree.ts'

const emptyCell = { type: 'table_cell', content: [{ type: 'paragraph' }] }

const gridCells: GridCells<JsonNode> = {
  spansOf: ({ attrs }) => ({ rowspan: spanOf(attrs?.rowspan), colspan: spanOf(attrs?.colspan) }),
  createCovered: () => ({ ...emptyCell, attrs: { colspan: 1, rowspan: 1 } }),
  createEmpty: () => emptyCell,
}

/**
 * Old tables list only the cells that one sees, and their sizes are texts. Now each row has a cell for every
 * column, and the table knows the widths, which together are at most `contentWidth`, if that is known.
 */
export function normalizeJsonTable(table: JsonNode, contentWidth: number): JsonNode {
  const rows = childrenOf(table)
  const grid = fillGrid(
    rows.map(row => ({ cells: childrenOf(row) })),
    gridCells,
  )
  const { width, grid: _dropped, colgroup, ...attrs } = table.attrs ?? {}
  const heights = distributeColumnWidths(
    rows.map(row => heightOf(row)),
    parseJsonLength(attrs.height),
    unknownLength,
    defaultRowHeight,
  )
  const columns: readonly unknown[] = Array.isArray(colgroup) ? colgroup : []
  const widths = distributeColumnWidths(
    (grid[0] ?? []).map((_cell, i) => widthOf(columns[i])),
    parseJsonLength(width),
    contentWidth,
    defaultColumnWidth,
  )
  const content = rows.map((row, i) =>
    withAttrs(withContent(row, grid[i]!.map(normalizeBorders)), { height: heights[i] }),
  )
  return {
    ...withContent(table, content),
    attrs: { ...attrs, colgroup: widths.map(columnWidth => ({ width: columnWidth })) },
  }
}

/** Unlike columns without a width, rows without a height don't share the room that is left. */
function heightOf({ attrs }: JsonNode): number {
  const height = parseJsonLength(attrs?.height)
  return Number.isNaN(height) ? defaultRowHeight : height
}

function spanOf(value: unknown): number {
  return Number.isInteger(value) ? Math.max(Number(value), 1) : 1
}

function widthOf(column: unknown): number {
  return isRecord(column) ? parseJsonLength(column.width) : Number.NaN
}

function normalizeBorders(cell: JsonNode): JsonNode {
  const widths = borderAttrNames.flatMap(({ width }) => {
    const value = cell.attrs?.[width]
    return value == null ? [] : [[width, parseJsonLength(value)]]
  })
  return widths.length > 0 ? withAttrs(cell, Object.fromEntries(widths)) : cell
}
