import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { TableColumn } from '#office/model/tables/table-node.ts'
import { defaultColumnWidth } from '#office/schema/tables/columns.ts'

type Side = 'first' | 'last'

/** The levels that are open above a cell's content: the table, the row and the cell */
const levelsAboveContent = 3

/** A fragment that is cut so many levels deep at one of its ends. */
interface CutFragment {
  readonly content: Fragment
  readonly depth: number
}

/**
 * The slice with whole tables only. Rows and cells that were cut out of a table become one of their own, with as many columns.
 * Where a row left cells behind, it gets empty ones.
 */
export function withWholeTables(slice: Slice): Slice {
  const { openLeft, openRight, places } = slice
  if (openLeft + openRight === 0) return slice
  const content = wrapCells(slice)
  const added = content === slice.content ? 0 : 1
  const left = closeTable({ content, depth: openLeft + added }, 'first')
  const right = closeTable({ content: left.content, depth: openRight + added }, 'last')
  if (right.content === slice.content) return slice
  return new Slice(right.content, left.depth, right.depth, null, places)
}

function wrapCells({ content, possibleParent }: Slice): Fragment {
  const first = content.firstChild
  if (!first?.is('TableRow') && !first?.is('TableCell')) return content
  if (possibleParent?.is('Table')) return Fragment.from(possibleParent.copy(content))
  const { schema } = first
  const rows = first.is('TableRow') ? content : schema.nodeType('table_row').create(null, content)
  const colgroup = Array.from({ length: widthOf(Fragment.from(rows).content) }, () => ({
    width: defaultColumnWidth,
  }))
  return Fragment.from(schema.nodeType('table').create({ colgroup }, rows))
}

/** Completes the outermost table that is cut at this end: the fragment is then cut only above it. */
function closeTable(cut: CutFragment, side: Side): CutFragment {
  const { content, depth } = cut
  const index = side === 'first' ? 0 : content.childCount - 1
  const node = content.maybeChild(index)
  if (depth === 0 || !node) return cut
  if (node.is('Table')) {
    const isCut = (node.maybeChild(side === 'first' ? 0 : node.childCount - 1)?.childCount ?? 0) > 0
    const whole = isCut ? [completeRow(node, depth, side)] : withoutEmptyRows(node)
    return { content: content.splice(index, 1, whole), depth: 0 }
  }
  const inner = closeTable({ content: node.content, depth: depth - 1 }, side)
  if (inner.content === node.content) return cut
  return {
    content: content.replaceChild(index, node.copy(inner.content)),
    depth: inner.depth + 1,
  }
}

/** The table is cut `depth` levels deep. */
function completeRow(table: Node, depth: number, side: Side): Node {
  const index = side === 'first' ? 0 : table.childCount - 1
  const row = table.child(index)
  const columns = (table.attrs.colgroup ?? []) as readonly TableColumn[]
  const missing = Math.max(columns.length, widthOf(table.getContent())) - row.childCount
  const type = table.schema.nodeType('table_cell')
  const cutCell = side === 'first' ? row.firstChild! : row.lastChild!
  const cells = row.getContent().map(cell => {
    if (cell !== cutCell) return cell
    // A table in it may be cut as well.
    const inner = { content: cell.content, depth: Math.max(depth - levelsAboveContent, 0) }
    const { content } = closeTable(inner, side)
    return type.createFilled(cell.attrs, content)
  })
  const added = Array.from({ length: missing }, () => type.createFilled())
  const complete = side === 'first' ? [...added, ...cells] : [...cells, ...added]
  return table.copy(table.content.replaceChild(index, row.copy(complete)))
}

/** Nothing where no row is left. */
function withoutEmptyRows(table: Node): readonly Node[] {
  const rows = table.getContent().filter(row => row.childCount > 0)
  return rows.length > 0 ? [table.copy(rows)] : []
}

function widthOf(rows: readonly Node[]): number {
  return rows.reduce((width, row) => Math.max(width, row.childCount), 0)
}
