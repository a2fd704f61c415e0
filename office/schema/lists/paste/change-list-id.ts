/*
 * Renames lists in a whole node tree, both in the paragraphs that refer to them and in the maps
 * that describe them, so that the two still match.
 */
import type { Node } from '#office/model/nodes/node.ts'
import { listIdOf } from '#office/model/schema/list-block-type.ts'
import { storedListMap } from '../list-container.ts'
import type { ListMap } from '../list-map.ts'

/** From ids of lists to those that take their place. */
export type NewListIds = ReadonlyMap<string, string>

export function changeListId(node: Node, ids: NewListIds): Node {
  return node.mapDescendants(child => {
    const listId = ids.get(listIdOf(child) ?? '')
    if (listId) return child.duplicateWithAttrs({ listId })
    const listMap = storedListMap(child)
    if (!listMap || !Object.keys(listMap).some(id => ids.has(id))) return child
    return child.duplicateWithAttrs({ listMap: changeIdsOfMap(listMap, ids) })
  })
}

export function changeIdsOfMap(listMap: ListMap, ids: NewListIds): ListMap {
  // With a→b, `{a: x, c: y}` becomes `{b: x, c: y}`. If two ids end up the same, the later entry
  // wins.
  return Object.fromEntries(Object.entries(listMap).map(([id, info]) => [ids.get(id) ?? id, info]))
}
