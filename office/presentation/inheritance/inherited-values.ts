import { isEqual } from 'es-toolkit'
import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { STATE_NONE, STATE_REDRAW, STATE_UPDATE } from '#office/model/state/ranks.ts'
import { emptyObject } from '#office/model/values/empty.ts'

// A node's state has what it inherits under `inherited_KEY`, and under KEY the value in effect: its own attribute, or
// what it inherits. Both are compared by identity. So an equal value has to stay the same record, or every heir in the
// presentation is worked out again.
//
// `PresentationState` calls the heirs of a node "inherit", and what the node inherits from "inherited".

/** What a node inherits: the values in effect on the other node, or its own type's defaults when there is none. */
export function inheritedSource(node: Node, inherited: Node | undefined): AttrValues {
  return inherited ? (inherited.state ?? emptyObject) : node.type.getDefaultAttrValues()
}

/** Stores what the node inherits. If that is new, `inherit` tells its merges so until `clearInheritFlag` runs. */
export function inheritValues(node: Node, source: AttrValues, keys: readonly string[]): number {
  // `getState` gives undefined for null, too.
  if (keys.every(key => node.getState(`inherited_${key}`) === (source[key] ?? undefined))) {
    return STATE_NONE
  }
  for (const key of keys) node.setState(`inherited_${key}`, source[key])
  node.setState('inherit', true)
  return STATE_UPDATE
}

/** Its own value has changed, or it has none and what it inherits has. */
function hasNewValue(node: Node, key: string): boolean {
  const value = own(node.attrs, key)
  const before = own(node.getState<AttrValues>('cached_attrs', emptyObject), key)
  return value !== before || (value === undefined && node.getState('inherit') === true)
}

/** For attributes that are inherited whole. */
export function mergeValue(node: Node, key: string): number {
  if (!hasNewValue(node, key)) return STATE_NONE
  const before = node.getState(key)
  const value = own(node.attrs, key) ?? node.getState(`inherited_${key}`)
  // With any change of its attributes a node gets new records of all of them, most of which say the same.
  if (isEqual(before, value)) return STATE_NONE
  node.setState(key, value)
  return STATE_REDRAW
}
