import type { AttrValues } from '../attrs/attr-values.ts'
import type { MarkSet } from '../marks/mark-set.ts'
import type { MixinBase } from '../mixins/mixin-base.ts'
import type { NodeType } from '../schema/node-type.ts'
import type { RootType } from '../schema/root-type.ts'
import { GlobalState } from '../state/global-state.ts'
import { STATE_NONE } from '../state/ranks.ts'
import { StateUpdater, type UpdateOptions } from '../state/state-updater.ts'
import type { RootReplaceMembers } from './installed-members.ts'
import { Node } from './node.ts'
import type { NodeContent, NodeOptions } from './node-base.ts'

/** The top of a document tree. All of its copies share one global state. */
export class RootNode extends (Node as typeof Node & MixinBase<RootReplaceMembers>) {
  declare readonly type: RootType
  readonly global_state: GlobalState

  constructor(
    type: NodeType,
    attrs: AttrValues,
    content?: NodeContent | null,
    marks?: MarkSet | null,
    options?: NodeOptions,
  ) {
    super(type, attrs, content, marks, options)
    this.global_state = options?.global_state ?? this.createGlobalState()
  }

  createGlobalState(): GlobalState {
    return new GlobalState()
  }

  getGlobalState(): GlobalState {
    return this.global_state
  }

  override defaultOptions(options?: NodeOptions): NodeOptions {
    return { global_state: this.global_state, ...super.defaultOptions(options) }
  }

  /** Works out what the nodes mean where they stand. Nothing may use a tree before this has run. */
  updateState(options?: UpdateOptions): this {
    return StateUpdater.update(this, options)
  }

  /** Also drops what nodes only repeat of what they inherit, so it may give another root. */
  updateStateAndTrim(options?: UpdateOptions): this {
    return StateUpdater.updateAndTrim(this, options)
  }

  /**
   * Works out the state of a node that an update has put off (`UpdateOptions.defer`). The nodes around it must have
   * theirs, as they do when a tree is read from its start.
   */
  ensureState(node: Node): void {
    if (node.state_rank !== STATE_NONE) for (const _ of this.approachState(node));
  }

  /** Like `ensureState`, in steps, for a node that many others may come before. */
  *approachState(node: Node): Generator<void, void> {
    yield* this.global_state.deferred?.approach(node) ?? []
  }

  maybeUpdateState(options?: UpdateOptions): this {
    return this.state_rank === STATE_NONE ? this : this.updateState(options)
  }
}
