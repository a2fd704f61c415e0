import type { Node } from '../nodes/node.ts'
import type { KindName } from '../schema/kinds.ts'
import type { GlobalState } from './global-state.ts'

/** Works out a part of a node's derived state. A number is the rank that the node is raised to. */
export type SelfUpdate = (node: Node, state: GlobalState) => unknown

/** Like `SelfUpdate`, seeing the parent, or one of the children. */
export type PairUpdate = (node: Node, other: Node, state: GlobalState) => unknown

type PairPhase = StateMap['FROM_PARENT' | 'BEFORE_CHILD' | 'AFTER_CHILD']
type SelfPhase = StateMap[`${'UPDATE' | 'SELF' | 'INHERITED'}_${'START' | 'END'}`]
export type UpdatePhase = PairPhase | SelfPhase

export interface MapItem {
  readonly name: string
  /** the item runs only where the node is of this kind; in phases that see another node, where that one is */
  readonly type: KindName | null
  readonly func: SelfUpdate | PairUpdate
}

const phaseCount = 9

/** The update functions of a schema's node types, by type and phase, in the order in which they run. */
export class StateMap {
  // The phases of a node's update, whose order is that of `StateUpdater.run`. UPDATE phases run for every node that a
  // walk comes to, SELF phases only for those that are due. INHERITED phases run when only a part of the tree is
  // walked: they find the nodes elsewhere that inherit from this one.
  readonly FROM_PARENT = 0
  readonly UPDATE_START = 1
  readonly UPDATE_END = 2
  readonly SELF_START = 3
  readonly SELF_END = 4
  readonly INHERITED_START = 5
  readonly INHERITED_END = 6
  readonly BEFORE_CHILD = 7
  readonly AFTER_CHILD = 8
  /** how many phases there are */
  readonly phase_index = phaseCount

  readonly update_maps = new Map<string, MapItem[][]>()
  readonly #registrations = new Map<string, () => void>()

  /** Has the type's functions registered when they are first asked for: a document uses few of the types. */
  registerOnDemand(typeName: string, register: () => void): void {
    this.#registrations.set(typeName, register)
  }

  getSchemaMaps(typeName: string): MapItem[][] {
    let maps = this.update_maps.get(typeName)
    if (!maps) {
      maps = Array.from({ length: phaseCount }, () => [])
      this.update_maps.set(typeName, maps)
      this.#registrations.get(typeName)?.()
    }
    return maps
  }

  getMap(phase: number, typeName: string): MapItem[] {
    const map = this.getSchemaMaps(typeName)[phase]
    if (!map) throw new RangeError('Given phase is invalid.')
    return map
  }

  /** Also checks the arguments, for callers that no compiler has checked. */
  createMapItem(name: string, type: KindName | null, func: SelfUpdate | PairUpdate): MapItem {
    const isItem =
      typeof name === 'string' &&
      (type === null || typeof type === 'string') &&
      typeof func === 'function'
    if (!isItem) throw new Error('Type of map item is error.')
    return { name, type, func }
  }

  register(
    phase: PairPhase,
    typeName: string,
    name: string,
    type: KindName | null,
    func: PairUpdate,
  ): void
  register(
    phase: SelfPhase,
    typeName: string,
    name: string,
    type: KindName | null,
    func: SelfUpdate,
  ): void
  register(
    phase: UpdatePhase,
    typeName: string,
    name: string,
    type: KindName | null,
    func: SelfUpdate | PairUpdate,
  ): void {
    const item = this.createMapItem(name, type, func)
    const map = this.getMap(phase, typeName)
    const isKnown = map.some(
      other => other.name === name && other.type === type && other.func === func,
    )
    if (!isKnown) map.push(item)
  }

  unregister(phase: UpdatePhase, typeName: string, name: string): void {
    const map = this.getMap(phase, typeName)
    map.splice(0, map.length, ...map.filter(item => item.name !== name))
  }

  /** Moves the items of that name to the end. */
  reorder(phase: UpdatePhase, typeName: string, name: string): void {
    const map = this.getMap(phase, typeName)
    const moved = map.filter(item => item.name === name)
    const others = map.filter(item => item.name !== name)
    map.splice(0, map.length, ...others, ...moved)
  }
}
