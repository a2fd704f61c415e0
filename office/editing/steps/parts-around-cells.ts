import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { tableCellState } from '#office/schema/node-state.ts'

/** Positions of the document, `from` before `to` */
interface Part {
  readonly from: number
  readonly to: number
}

/**
 * What to delete of a range so that tables keep their shape: each row keeps all of its cells, or goes as a whole, and a
 * table that lies in the range goes with all that is in it.
 */
export function partsAroundCells(doc: Node, from: number, to: number): readonly Part[] {
  const $from = doc.resolve(from)
  const $to = doc.resolve(to)
  const depth = $from.sameDepth($to)
  const node = $from.node(depth)
  if (node.is('TableRow')) return partsOfRow(doc, $from, from, to, depth)
  if (node.is('Table')) return partsOfTable(doc, $from, $to, depth)

  const first = findTable($from, depth)
  const last = findTable($to, depth)
  const start = first === undefined ? from : $from.after(first)
  const end = last === undefined ? to : $to.before(last)
  const parts: Part[] = []
  if (first !== undefined) parts.push(...partsAroundCells(doc, from, $from.end(first)))
  if (start < end) parts.push({ from: start, to: end })
  if (last !== undefined) parts.push(...partsAroundCells(doc, $to.start(last), to))
  return parts
}

/** The depth of the outermost table around the position that is deeper than the given one. */
function findTable($pos: ResolvedPos, above: number): number | undefined {
  for (let depth = above + 1; depth <= $pos.depth; depth++) {
    if ($pos.node(depth).is('Table')) return depth
  }
  return undefined
}

function partsOfTable(
  doc: Node,
  $from: ResolvedPos,
  $to: ResolvedPos,
  depth: number,
): readonly Part[] {
  const table = $from.node(depth)
  const start = $from.start(depth)
  // Rows that lie in the range as a whole: from `wholeStart` to before `wholeEnd`.
  const wholeStart = $from.index(depth) + ($from.depth > depth ? 1 : 0)
  const wholeEnd = $to.index(depth)
  const canRowsGo =
    wholeStart < wholeEnd &&
    wholeEnd - wholeStart < table.childCount &&
    !isMergedAcross(table, wholeStart) &&
    !isMergedAcross(table, wholeEnd)
  if (canRowsGo) {
    const from = start + table.offsetAt(wholeStart)
    const to = start + table.offsetAt(wholeEnd)
    const before = $from.pos < from ? partsAroundCells(doc, $from.pos, from) : []
    const after = to < $to.pos ? partsAroundCells(doc, to, $to.pos) : []
    return [...before, { from, to }, ...after]
  }
  return Array.from(
    table.iterateChildren($from.index(depth), $to.index(depth) + 1),
    ({ offset }) => {
      const $row = doc.resolve(start + offset + 1)
      return partsOfRow(doc, $row, $from.pos, $to.pos, depth + 1)
    },
  ).flat()
}

/** What lies in the range of the contents of the row's cells. Each keeps a paragraph, with the look of its first one. */
function partsOfRow(
  doc: Node,
  $row: ResolvedPos,
  from: number,
  to: number,
  depth: number,
): readonly Part[] {
  const start = $row.start(depth)
  return Array.from($row.node(depth).iterateChildren(), ({ node, offset }) => {
    // The positions between a cell's edge and its text: the cell's own and, where it has one there, the paragraph's.
    const border = (block: Node | null) => (block?.isTextblock ? 2 : 1)
    const first = Math.max(from, start + offset + border(node.firstChild))
    const last = Math.min(to, start + offset + node.nodeSize - border(node.lastChild))
    return first < last ? partsAroundCells(doc, first, last) : []
  }).flat()
}

/** Whether a merged cell reaches into the row from above. */
function isMergedAcross(table: Node, row: number): boolean {
  const cells = table.maybeChild(row)?.getContent() ?? []
  return cells.some(cell => {
    const covering = tableCellState(cell).covered_idx
    return covering != null && covering.row_index < row
  })
}
