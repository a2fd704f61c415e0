import type { Node } from '#office/model/nodes/node.ts'
import type { TableNode } from '#office/model/tables/table-node.ts'
import type { Transform } from '../transforms/transform.ts'
import { TransformError } from '../transforms/transform-error.ts'
import type { CellEntry } from './cell-action-step.ts'
import type { CellReplacement } from './replace-cells-step.ts'

/** The cell at the place, if there is one: it may also be the end of a row. */
export function checkCell(
  { doc }: Transform,
  tablePos: number,
  table: TableNode,
  { pos, node }: CellEntry & { readonly node?: Node },
): Node | null {
  const end = tablePos + table.nodeSize
  if (!(pos > tablePos && pos < end)) {
    throw new TransformError(`Given cell pos ${pos} is out of range (${tablePos}, ${end}).`)
  }
  const { parent, self } = doc.resolve(pos)
  if (!parent.is('TableRow')) {
    throw new TransformError(`Given cell pos ${pos} is not at table cell boundary.`)
  }
  if (node && !node.is('TableCell')) {
    throw new TransformError(`Given node ${node.name} is not table cell.`)
  }
  return self
}

export function requireCell(cell: Node | null, pos: number): Node {
  if (cell) return cell
  throw new TransformError(`No node at given cell pos ${pos}.`)
}

export function checkRange({ pos, range }: CellReplacement, cell: Node): void {
  if (!range) return
  const start = pos + 1
  const end = start + cell.getContentSize()
  const isInside = range.length === 2 && range.every(edge => edge >= start && edge <= end)
  if (isInside) return
  throw new TransformError(
    `Given cell replace range ${JSON.stringify(range)} out of range [${start}, ${end}].`,
  )
}
