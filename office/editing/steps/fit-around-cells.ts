import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { replaceResolved } from '#office/model/positions/replace-resolved.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { fitSlice } from './fit-slice.ts'
import { partsAroundCells } from './parts-around-cells.ts'
import { withWholeTables } from './whole-tables.ts'

/** Like `fitSlice`, but where the range reaches over cells of a table, these stay, and only lose their content. */
export function fitAroundCells(doc: Node, from: number, to: number, given?: Slice): Slice | null {
  const slice = given && allowedBlocks(doc.resolve(from), withWholeTables(given))
  const parts = partsAroundCells(doc, from, to)
  const [first] = parts
  const isPlain = first ? first.from === from && first.to === to : from === to
  if (isPlain) return fitSlice(doc, from, to, slice)

  // From the end on, so that the positions of the changes before it stay true.
  const changes = parts.map(part => ({ ...part, slice: Slice.empty }))
  if (slice) changes.unshift({ from, to: from, slice })
  let changed = doc
  for (const change of changes.reverse()) {
    const fitted = fitSlice(changed, change.from, change.to, change.slice)
    if (!fitted) return null
    const $from = changed.resolve(change.from)
    changed = replaceResolved($from, changed.resolve(change.to), fitted)
  }
  return changed.slice(from, changed.getContentSize() - (doc.getContentSize() - to))
}

/**
 * The slice without blocks that can't stand where the position is, such as page breaks in a cell: `fitSlice` would put them
 * further out, and cut the table in two.
 */
function allowedBlocks($from: ResolvedPos, slice: Slice): Slice {
  const { content, openLeft, openRight, places } = slice
  let { depth } = $from
  while (depth > 0 && !$from.node(depth).type.unbreakable) depth--
  const container = $from.node(depth)
  const end = container.contentMatchAt(container.childCount)
  if (!end) return slice
  const last = content.childCount - (openRight > 0 ? 1 : 0)
  const allowed = content.content.filter((node, index) => {
    const isOpen = index >= last || (index === 0 && openLeft > 0)
    return isOpen || !node.isBlock || end.matchNode(node)
  })
  if (allowed.length === content.childCount) return slice
  return new Slice(allowed, openLeft, openRight, null, places)
}
