import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { isAttrSet, mergeAttrs } from '#office/model/attrs/merge-attrs.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { STATE_NONE, STATE_REDRAW } from '#office/model/state/ranks.ts'

// The attributes of a paragraph form groups, such as its indents. The values in effect are the paragraph's own, and for the
// others those of its style.

/** Runs the merge of a group where its result may have changed. */
export function mergeWhenStale(merge: (node: Node) => number): (node: Node) => number {
  return node =>
    node.getState('inherit') || node.getState('cached_attrs') !== node.attrs
      ? merge(node)
      : STATE_NONE
}

/**
 * Stores the group's values in effect in the node's state, under the key. Layout compares these records by identity: a
 * paragraph without values of its own has the inherited one, and equal values leave the old one in place.
 */
export function mergeGroup(
  node: Node,
  key: string,
  names: readonly string[],
  inherited: object,
  ownValues = node.attrs,
): number {
  const hasOwnValue = names.some(name => isAttrSet(ownValues, name))
  if (!hasOwnValue) {
    node.setState(key, inherited)
    return STATE_REDRAW
  }
  const merged = mergeAttrs(names, ownValues, inherited as AttrValues)
  const before = node.getState<AttrValues>(key)
  if (!before || names.some(name => before[name] !== merged[name])) node.setState(key, merged)
  return STATE_REDRAW
}

/** The paragraph without the values that it inherits anyway. */
export function trimGroup(node: Node, names: readonly string[], inherited: object): Node {
  const repeated = Object.entries(inherited)
    .filter(
      ([name, value]) => value != null && names.includes(name) && own(node.attrs, name) === value,
    )
    .map(([name]) => name)
  return repeated.length > 0 ? withoutAttrs(node, repeated) : node
}

export function withoutAttrs(node: Node, names: readonly string[]): Node {
  return node.duplicateWithAttrs(Object.fromEntries(names.map(name => [name, null])))
}

/** The attributes with each of the values that is there. */
export function overrideAttrs(
  attrs: AttrValues,
  names: readonly string[],
  values: object,
): AttrValues {
  const present = Object.entries(values).filter(
    ([name, value]) => names.includes(name) && value != null,
  )
  return { ...attrs, ...Object.fromEntries(present) }
}
