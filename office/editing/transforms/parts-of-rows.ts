import type { Node } from '#office/model/nodes/node.ts'

/** Positions of the document, `from` before `to` */
interface Part {
  readonly from: number
  readonly to: number
}

/**
 * What to delete of a range so that each row of a table keeps all of its cells, or goes as a whole: the range may end within
 * a cell, where text has come that is to stay.
 */
export function partsOfRows(doc: Node, from: number, to: number): readonly Part[] {
  const $from = doc.resolve(from)
  const $to = doc.resolve(to)
  const depth = $from.sameDepth($to)
  const node = $from.node(depth)
  const isRow = node.is('TableRow')
  const isWhole = $from.depth === depth && $to.depth === depth
  if (isWhole || !(isRow || node.is('Table'))) return [{ from, to }]
  const start = $from.start(depth)
  return Array.from(node.iterateChildren(), ({ node: child, offset }) => {
    const [before, after] = [start + offset, start + offset + child.nodeSize]
    if (before >= to || after <= from) return []
    const isInside = before >= from && after <= to
    if (isInside && !isRow) return [{ from: before, to: after }]
    const [first, last] = [Math.max(from, before + 1), Math.min(to, after - 1)]
    return first < last ? partsOfRows(doc, first, last) : []
  }).flat()
}
