import { own } from '#common/own.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { listIdOf } from '#office/model/schema/list-block-type.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { nextRaised } from '#office/model/state/raised-children.ts'
import { STATE_NONE, STATE_PASSING, STATE_SCAN } from '#office/model/state/ranks.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { mapValues } from '#office/model/values/records.ts'
import { type ListConfigs, listContainerState, paragraphState } from '../node-state.ts'
import { computeListLevels, restartListLevels } from './computed-levels.ts'
import type { ListLevel } from './level-attrs.ts'
import type { ListMap } from './list-map.ts'

// While the derived state is worked out, a container hands its lists to the paragraphs inside, and each item takes the next
// number of its level. `startListContainer` and `endListContainer` frame that.

type ComputedListMap = Readonly<Record<string, ListConfigs>>

/** What the counting asks of a container's type. */
interface CountingType extends NodeType {
  getInheritedOrderedListConfigs(node: Node): readonly ListLevel[]
  getInheritedBulletListConfigs(node: Node): readonly ListLevel[]
  getInheritedListConfigs(node: Node, type: string | undefined): readonly ListLevel[]
}

/** Numbers start anew, and every list paragraph of the container is visited, unless only texts changed. */
export function startListContainer(node: Node, state: GlobalState): number {
  const keepsCount = updateChildCount(node)
  // Inside a container that counts its items all paragraphs are visited, those of this one too.
  if (!state.getListMap() && !needsCounting(node, keepsCount)) return STATE_NONE
  const { list_map: previous, inherited_levels: used } = listContainerState(node)
  const type = node.type as CountingType
  const inherited = {
    ol: type.getInheritedOrderedListConfigs(node),
    ul: type.getInheritedBulletListConfigs(node),
  }
  const isUnchanged =
    previous !== undefined &&
    node.state_rank < STATE_SCAN &&
    used?.ol === inherited.ol &&
    used.ul === inherited.ul
  const listMap = isUnchanged ? previous : computeLists(node, previous)
  if (isUnchanged) for (const levels of Object.values(listMap)) restartListLevels(levels)
  node.setState('list_map', listMap)
  node.setState('inherited_levels', inherited)
  state.pushListMap(listMap)
  return STATE_SCAN
}

/** Takes back what `startListContainer` has pushed, which is nothing where no list needs counting. */
export function endListContainer(node: Node, state: GlobalState): void {
  if (state.getListMap() === listContainerState(node).list_map) state.popListMap()
}

function computeLists(node: Node, previous: ComputedListMap | undefined): ComputedListMap {
  const type = node.type as CountingType
  return mapValues(node.getAttrValue<ListMap>('listMap')!, (info, id) =>
    computeListLevels(
      id,
      info,
      type.getInheritedListConfigs(node, info?.type),
      previous && own(previous, id),
      node.schema,
    ),
  )
}

/**
 * False when all that changed is inside textblocks, or the look of paragraphs that are in no list. Where the container has
 * got or lost children, any changed paragraph may stand for one that was in a list.
 */
function needsCounting(container: Node, keepsCount: boolean): boolean {
  if (container.state_rank >= STATE_SCAN) return true
  const isOutsideLists = (child: Node, parent: Node) =>
    keepsCount && parent === container && isKnownOutsideLists(child)
  let hasChangedText = false
  const open: Node[] = [container]
  for (let node = open.pop(); node; node = open.pop()) {
    const { childCount } = node
    for (let i = nextRaised(node, 0); i < childCount; i = nextRaised(node, i + 1)) {
      const child = node.child(i)
      if (child.state_rank >= STATE_SCAN && !isOutsideLists(child, node)) return true
      if (child.state_rank < STATE_PASSING || child.isInline) continue
      if (child.isTextblock) hasChangedText = true
      else open.push(child)
    }
  }
  // Without a changed text, a list paragraph may have been taken out, which leaves no changed node behind.
  return !hasChangedText
}

/** Notes how many children the container has. Says whether it is as many as at the last update, in whatever version. */
function updateChildCount(container: Node): boolean {
  const { childCount } = container
  const known = listContainerState(container).last_extent
  const isSame = known?.childCount === childCount
  if (known) known.childCount = childCount
  else container.setState('last_extent', { childCount })
  return isSame
}

/** Whether the paragraph is in no list, and wasn't in one at its last update. */
function isKnownOutsideLists(node: Node): boolean {
  // Every update notes the attributes that it has seen. Before the first one, this very record stands there.
  const isNew = node.getState('cached_attrs') === emptyObject
  return node.isTextblock && !isNew && listIdOf(node) === null && !paragraphState(node).list_configs
}
