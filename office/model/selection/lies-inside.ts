import type { KindName } from '../schema/kinds.ts'
import type { SingleSelection } from './single-selection.ts'

/** Whether all selections lie in the innermost node of the kind around the first one. */
export function liesInside(name: KindName, selections: readonly SingleSelection[]): boolean {
  const around = selections[0]?.$from.findData(name, { excludeSelf: true })
  if (!around) return false
  const end = around.pos + around.node.nodeSize
  return selections.every(({ from, to }) => around.pos < from && to < end)
}
