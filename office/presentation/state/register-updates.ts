import type { Node } from '#office/model/nodes/node.ts'
import type { SelfUpdate, StateMap } from '#office/model/state/state-map.ts'
import type { PresentationState } from './presentation-state.ts'

/**
 * Works out a part of a node's derived state. A number that it gives is the node's new state rank, such as `STATE_REDRAW`.
 */
export type SlideUpdate = (node: Node, state: PresentationState) => unknown

type Phase =
  'UPDATE_START' | 'UPDATE_END' | 'SELF_START' | 'SELF_END' | 'INHERITED_START' | 'INHERITED_END'

/** By phase, then by name. In each phase they run in the order in which they stand here. */
export type SlideUpdates = Readonly<Partial<Record<Phase, Readonly<Record<string, SlideUpdate>>>>>

/** The phases that see a second node, FROM_PARENT and BEFORE_CHILD, are registered with the map itself. */
export function registerUpdates(
  map: StateMap,
  { name }: { readonly name: string },
  updates: SlideUpdates,
): void {
  for (const [phase, functions] of Object.entries(updates)) {
    for (const [updateName, update] of Object.entries(functions)) {
      // The map only promises a `GlobalState`, but the root of a presentation makes a `PresentationState`.
      map.register(map[phase as Phase], name, updateName, null, update as SelfUpdate)
    }
  }
}
