import { Fragment } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import type { RootNode } from '../nodes/root-node.ts'
import type { KindName } from '../schema/kinds.ts'
import { emptyArray } from '../values/empty.ts'
import { DeferredStates } from './deferred-states.ts'
import { duplicateInPlace } from './duplicate-in-place.ts'
import type { GlobalState } from './global-state.ts'
import { adoptChildren, nextRaised } from './raised-children.ts'
import {
  RENDER_NONE,
  RENDER_PASSING,
  RENDER_REDRAW,
  STATE_FIND,
  STATE_NONE,
  STATE_PASSING,
  STATE_REDRAW,
  STATE_SCAN,
  STATE_UPDATE,
} from './ranks.ts'
import type { MapItem, PairUpdate, SelfUpdate, StateMap, UpdatePhase } from './state-map.ts'
import {
  markIndexArr,
  markInheritNodePath,
  markInheritNodesPath,
  markResolvedPos,
  maybeInherited,
  shouldInherited,
} from './update-marks.ts'

export interface UpdateOptions {
  /** visits only what the ranks mark */
  readonly partialUpdate?: boolean
  /** updates every node */
  readonly force?: boolean
  /**
   * Kinds of long nodes, the outermost first: their children wait until somebody asks for them by
   * `ensureState`.
   */
  readonly defer?: readonly KindName[]
}

/** The settings of a walk. `run` turns the first two off for some subtrees, and restores them after each. */
interface WalkState {
  partialUpdate: boolean
  /** looks for the heirs of updated nodes, wherever they are; a walk through all nodes comes to them anyway */
  findInherit: boolean
  readonly trimNode: boolean
  /** the kinds of nodes whose children wait, and what they wait in */
  readonly deferredKinds: readonly KindName[]
  readonly deferred: DeferredStates
}

/**
 * One walk over a tree that works out the derived state of its nodes. Their state ranks say where there
 * is work; all end at `STATE_NONE`, with render ranks that say what has to be drawn again.
 */
export class StateUpdater {
  static readonly STATE_NONE = STATE_NONE
  static readonly STATE_PASSING = STATE_PASSING
  static readonly STATE_SCAN = STATE_SCAN
  static readonly STATE_UPDATE = STATE_UPDATE
  static readonly STATE_REDRAW = STATE_REDRAW
  static readonly STATE_FIND = STATE_FIND
  static readonly RENDER_NONE = RENDER_NONE
  static readonly RENDER_PASSING = RENDER_PASSING
  static readonly RENDER_REDRAW = RENDER_REDRAW

  static readonly shouldInherited = shouldInherited
  static readonly markInheritNodePath = markInheritNodePath
  static readonly markInheritNodesPath = markInheritNodesPath
  static readonly maybeInherited = maybeInherited
  static readonly markResolvedPos = markResolvedPos
  static readonly markIndexArr = markIndexArr

  readonly global_state: GlobalState
  readonly state_map: StateMap

  constructor(globalState: GlobalState, stateMap: StateMap) {
    this.global_state = globalState
    this.state_map = stateMap
  }

  static update<R extends RootNode>(root: R, options?: UpdateOptions): R {
    const updated = StateUpdater.#start(root, false, options)
    if (updated !== root) throw new Error('Node is changed after state updating.')
    return root
  }

  static updateAndTrim<R extends RootNode>(root: R, options?: UpdateOptions): R {
    return StateUpdater.#start(root, true, options)
  }

  static #start<R extends RootNode>(
    root: R,
    trimNode: boolean,
    { partialUpdate = false, force = false, defer = emptyArray }: UpdateOptions = {},
  ): R {
    if (!root.is('RootType')) throw new Error('Only root node can update state.')
    if (!root.type.enableLocalAttrs) return root
    if (force) root.setMinStateRank(STATE_UPDATE)
    const state = root.getGlobalState()
    // A partial walk builds on the one before; a full one does its work again.
    if (partialUpdate) state.deferred?.finish()
    const deferred = new DeferredStates()
    state.deferred = defer.length > 0 ? deferred : undefined
    const findInherit = partialUpdate
    const walk = { partialUpdate, findInherit, trimNode, deferredKinds: defer, deferred }
    return new StateUpdater(state, root.schema.state_map).run(root, null, walk)
  }

  /** The highest rank that the functions give, or that of the node, or of the other one in phases that see one. */
  runMap(phase: UpdatePhase, node: Node, other?: Node): number {
    const subject = other ?? node
    let rank = subject.state_rank
    for (const item of this.state_map.getMap(phase, node.type.name)) {
      if (item.type !== null && !subject.is(item.type)) continue
      const result = this.#call(item, node, other)
      if (typeof result === 'number' && result > rank) rank = result
    }
    return rank
  }

  /** The phase decides which kind of function an item holds, see `register`. */
  #call({ func }: MapItem, node: Node, other: Node | undefined): unknown {
    return other
      ? (func as PairUpdate)(node, other, this.global_state)
      : (func as SelfUpdate)(node, this.global_state)
  }

  runFromParent(node: Node, parent: Node): void {
    if (node.state_rank < STATE_UPDATE && parent.state_rank < STATE_UPDATE) return
    node.setMinStateRank(this.runMap(this.state_map.FROM_PARENT, node, parent))
  }

  runUpdateStart(node: Node): void {
    node.setMinStateRank(this.runMap(this.state_map.UPDATE_START, node))
  }

  runSelfStart(node: Node): void {
    if (node.state_rank < STATE_UPDATE) return
    node.setMinStateRank(this.runMap(this.state_map.SELF_START, node))
  }

  /** Whether the heirs of the node were found and marked. The nodes inside it needn't look for theirs then. */
  runInheritedStart(node: Node): boolean {
    return this.runMap(this.state_map.INHERITED_START, node) === STATE_FIND
  }

  runBeforeChild(node: Node, child: Node): void {
    this.runMap(this.state_map.BEFORE_CHILD, node, child)
  }

  runAfterChild(node: Node, child: Node): void {
    this.runMap(this.state_map.AFTER_CHILD, node, child)
  }

  runInheritedEnd(node: Node): void {
    this.runMap(this.state_map.INHERITED_END, node)
  }

  runSelfEnd(node: Node): void {
    if (node.state_rank >= STATE_UPDATE) this.runMap(this.state_map.SELF_END, node)
  }

  runUpdateEnd(node: Node): void {
    this.runMap(this.state_map.UPDATE_END, node)
  }

  trimNode<N extends Node>(node: N, options: object): N {
    if (node.state_rank < STATE_UPDATE) return node
    const trimmed = node.type.trimNode(node, options) as N | null | undefined
    if (!trimmed || trimmed === node) return node
    // The update functions have run for the node whose place it takes.
    trimmed.setState('cached_attrs', trimmed.attrs)
    adoptChildren(trimmed)
    return trimmed
  }

  /** Gives the node back, or a copy if it or something in it was trimmed. */
  run<N extends Node>(node: N, parent: Node | null, walk: WalkState): N {
    if (!node.type.enableLocalAttrs) return node
    const { findInherit, partialUpdate } = walk

    if (parent) this.runFromParent(node, parent)
    this.runUpdateStart(node)
    this.runSelfStart(node)
    if (findInherit && this.runInheritedStart(node)) walk.findInherit = false
    if (node.state_rank >= STATE_SCAN) walk.partialUpdate = false

    let updated = this.#putOff(node, walk) ? node : this.#runChildren(node, walk)

    if (findInherit) this.runInheritedEnd(updated)
    this.runSelfEnd(updated)
    this.runUpdateEnd(updated)
    if (walk.trimNode) updated = this.trimNode(updated, walk)
    if (updated.state_rank >= STATE_REDRAW) updated.setMinRenderRank(RENDER_REDRAW)
    updated.state_rank = STATE_NONE

    walk.findInherit = findInherit
    walk.partialUpdate = partialUpdate
    return updated
  }

  /**
   * Has the children of a long node wait for their state, if the options say so. A copy of the global state keeps what
   * they need of it.
   */
  #putOff(node: Node, { deferredKinds, deferred }: WalkState): boolean {
    const [kind, ...innerKinds] = deferredKinds
    if (kind === undefined || !node.is(kind)) return false
    const later = new StateUpdater(this.global_state.fork(), this.state_map)
    const rank = node.state_rank
    const walk = {
      partialUpdate: false,
      findInherit: false,
      // A trimmed child is a copy, for which a finished tree has no place.
      trimNode: false,
      deferredKinds: innerKinds,
      deferred,
    }
    // Children taken over from another tree are marked as up to date, but only are so there.
    for (const child of node.getContent()) child.setMinStateRank(STATE_PASSING)
    deferred.add(node, child => {
      node.state_rank = rank
      later.runBeforeChild(node, child)
      later.run(child, node, walk)
      if (child.render_rank !== RENDER_NONE) node.setMinRenderRank(RENDER_PASSING)
      later.runAfterChild(node, child)
      node.state_rank = STATE_NONE
    })
    return true
  }

  #runChildren<N extends Node>(node: N, walk: WalkState): N {
    const { childCount } = node
    const maps = this.state_map.getSchemaMaps(node.type.name)
    const hasBefore = maps[this.state_map.BEFORE_CHILD]!.length > 0
    const hasAfter = maps[this.state_map.AFTER_CHILD]!.length > 0
    const skips = walk.partialUpdate && !hasBefore && !hasAfter
    const next = (from: number) => (skips ? nextRaised(node, from) : from)
    let updated = node
    let children = node.getContent()
    // The list inside the fragment of `updated`, once that is a copy. Nobody else has it yet, so it may still change.
    let ownChildren: Node[] | undefined

    for (let i = next(0); i < childCount; i = next(i + 1)) {
      const child = children[i]!
      if (hasBefore) this.runBeforeChild(updated, child)
      const isVisited = !walk.partialUpdate || child.state_rank >= STATE_PASSING
      const walked = isVisited ? this.run(child, updated, walk) : child
      if (walked !== child && ownChildren && walked.nodeSize === child.nodeSize) {
        ownChildren[i] = walked
      } else if (walked !== child) {
        ownChildren = children.toSpliced(i, 1, walked)
        updated = duplicateInPlace(updated, Fragment.create(ownChildren))
        children = ownChildren
      }
      if (isVisited && walked.render_rank !== RENDER_NONE) updated.setMinRenderRank(RENDER_PASSING)
      if (hasAfter) this.runAfterChild(updated, walked)
    }
    return updated
  }
}
