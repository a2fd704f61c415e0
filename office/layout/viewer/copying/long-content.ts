import type { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'

/** Drawing more takes longer than browsers let a page copy after a key: the clipboard then gets the text alone. */
const mostDrawnNodes = 30_000

/** A chart's cells and settings are only written out: so many of them take as long as drawing one node. */
const valuesPerNode = 10
/** Beside its values, a chart takes as long as so many nodes. */
const nodesOfChart = 400

export function isLong(parts: readonly Fragment[]): boolean {
  let count = 0
  const isBeyond = (node: Node) => {
    count += 1
    if (node.is('Chart')) count += nodesOfChart + countValues(node.attrs) / valuesPerNode
    return count > mostDrawnNodes || undefined
  }
  return parts.some(part => part.descendants(isBeyond) === true)
}

function countValues(value: unknown): number {
  if (typeof value !== 'object' || value === null) return 1
  return Object.values(value).reduce<number>((count, part) => count + countValues(part), 1)
}
