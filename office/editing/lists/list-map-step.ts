import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { STATE_SCAN } from '#office/model/state/ranks.ts'
import { isListContainerType, storedListMap } from '#office/schema/lists/list-container.ts'
import type { ListMap } from '#office/schema/lists/list-map.ts'
import { PositionStep, rootOf } from '../steps/position-step.ts'

export const noLists: ListMap = Object.freeze(Object.create(null))

/** Also has the container number its items anew. */
export function replaceListMap(
  root: RootNode,
  pos: number,
  container: Node,
  listMap: ListMap,
): RootNode {
  const changed = container.duplicateWithAttrs({ listMap })
  return root.replace(pos, pos + container.nodeSize, Slice.from(changed), STATE_SCAN)
}

/** Changes the lists that a container holds. Its content stays, so no position moves. */
export abstract class ListMapStep extends PositionStep {
  static override checkNode(node: Node): boolean {
    return isListContainerType(node.type)
  }

  /** Gives the map itself when there is nothing to change. */
  protected abstract applyListMap(listMap: ListMap): ListMap

  protected override applyAtPos($pos: ResolvedPos): RootNode {
    const container = $pos.self!
    const before = storedListMap(container) ?? noLists
    const after = this.applyListMap(before)
    return after === before
      ? rootOf($pos)
      : replaceListMap(rootOf($pos), $pos.pos, container, after)
  }
}
