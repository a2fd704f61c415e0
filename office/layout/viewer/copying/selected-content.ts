import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { SelectedRange } from './selected-range.ts'

/**
 * The selected part of the document: text alone from within a paragraph, otherwise whole blocks around what
 * is selected of them.
 */
export function selectedContent(doc: Node, { from, to }: SelectedRange): Fragment {
  const end = endOfSelection(doc, to)
  if (end <= from) return Fragment.empty
  const $from = doc.resolve(from)
  let depth = $from.depth
  while (depth > 0 && ($from.end(depth) < end || isPartOfTable($from.node(depth)))) depth--
  const start = $from.start(depth)
  return cutContent($from.node(depth).content, from - start, end - start)
}

/** A selection of whole paragraphs ends at the start of the next one, of which nothing is selected. */
function endOfSelection(doc: Node, to: number): number {
  let $to = doc.resolve(to)
  if (!$to.parent.isTextblock) return to
  // At a start, `lift` goes out of the block; anywhere else it gives the very position back.
  for (let $outside = $to.lift(-1); $outside !== $to; $outside = $to.lift(-1)) $to = $outside
  return $to.pos
}

function isPartOfTable(node: Node): boolean {
  return node.is('BasicTableType') || node.is('TableRowType')
}

/** Cells beside the selected ones are kept without their text, so that these stay in their columns. */
function cutContent(content: Fragment, from: number, to: number): Fragment {
  const nodes: Node[] = []
  for (const { node, offset } of content) {
    const size = node.nodeSize
    const start = from - offset
    const end = to - offset
    if (start <= 0 && end >= size) nodes.push(node)
    else if ((start < size && end > 0) || node.is('TableCellType')) {
      nodes.push(cutNode(node, start, end))
    }
  }
  return Fragment.create(nodes)
}

function cutNode(node: Node, from: number, to: number): Node {
  if (node.isText) return node.cut(Math.max(0, from), Math.min(node.nodeSize, to))
  return node.duplicateWithContent(cutContent(node.content, from - 1, to - 1))
}
