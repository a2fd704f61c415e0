import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { replaceResolved } from '#office/model/positions/replace-resolved.ts'
import { fitSlice } from './fit-slice.ts'
import { partsAroundCells } from './parts-around-cells.ts'

/** Like `fitSlice`, for a range that may reach over the cells of tables: these come again, without what was in them. */
export function fitAroundCells(doc: Node, from: number, to: number, slice?: Slice): Slice | null {
  const parts = partsAroundCells(doc, from, to)
  const [first] = parts
  const isPlain = first ? first.from === from && first.to === to : from === to
  if (isPlain) return fitSlice(doc, from, to, slice)

  // From the end, so that all places before it stay.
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
