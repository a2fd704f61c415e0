import type { ResolvedPos } from '../positions/resolved-pos.ts'

/** The positions before the cells of the table or row that starts there, or before the cell around the position. */
export function findCellsAt($pos: ResolvedPos): ResolvedPos[] | null {
  const $table = enterTableBox($pos)
  if ($table.self?.is('Table')) return cellsOfTable($table)
  if ($table.self?.is('TableRow')) return cellsOfRow($table)
  const depth = $table.findDepth('TableCell', { stopAt: 'ContentEditable' })
  return Number.isNaN(depth) ? null : [$table.shrink(depth - 1)]
}

/** On a slide a table stands in a block inside a box. */
function enterTableBox($pos: ResolvedPos): ResolvedPos {
  if ($pos.self?.is('TableBox')) return $pos.extendIndex([0, 0])
  return $pos.self?.is('TableBlock') ? $pos.extendIndex(0) : $pos
}

function cellsOfTable($table: ResolvedPos): ResolvedPos[] {
  const rows = $table.self?.getContent() ?? []
  return rows.flatMap((_row, i) => cellsOfRow($table.extendIndex(i)))
}

function cellsOfRow($row: ResolvedPos): ResolvedPos[] {
  const cells = $row.self?.getContent() ?? []
  return cells.map((_cell, i) => $row.extendIndex(i))
}
