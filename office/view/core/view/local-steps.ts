import type { RevisionTransform } from '#office/editing/transforms/revision-transform.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { EditorView } from './editor-view.ts'
import { transformsOf } from './view-options.ts'

/**
 * How a view's local state differs from the master state (see `ViewStates`): makes the steps that only this view sees, and
 * keeps the mappings between positions of the two, which are absent while both are one.
 */
export class LocalSteps {
  readonly #view: EditorView
  stateMappingMasterLocal: Mapping | undefined
  stateMappingLocalMaster: Mapping | undefined

  constructor(view: EditorView) {
    this.#view = view
  }

  getStateMapping(localToMaster?: boolean): Mapping | undefined {
    return localToMaster ? this.stateMappingLocalMaster : this.stateMappingMasterLocal
  }

  ensureStateMapping(localToMaster?: boolean): Mapping {
    return this.getStateMapping(localToMaster) ?? Mapping.empty
  }

  /** `forward`: the mapping leads from the master state to the local one, else the other way. */
  setStateMapping(mapping?: Mapping, forward?: boolean): void {
    const inverse = mapping?.invert()
    this.stateMappingMasterLocal = forward ? mapping : inverse
    this.stateMappingLocalMaster = forward ? inverse : mapping
  }

  /** A copy of the state with the steps that only this view sees, when somebody may add any. */
  branchLocalState(
    doc: RootNode,
    commentStore: CommentStore,
    selection?: MultiSelection | null,
  ): RevisionTransform | undefined {
    if (!this.#view.hasEventListener('applyLocalTransform')) return undefined
    const copy = (doc.deepCopy() as RootNode).updateState()
    return this.createLocalTransform(
      copy,
      TrackingCommentStore.from(copy, commentStore),
      selection?.map(copy, Mapping.empty),
    )
  }

  /** Has listeners add the steps that only this view sees. Nobody wrote these, so they are no user's. */
  createLocalTransform(
    doc: RootNode,
    commentStore: CommentStore,
    selection?: MultiSelection | null,
  ): RevisionTransform {
    const transform = transformsOf(this.#view.options).createLocal(doc, commentStore, selection)
    // Comments stay at their content all the same.
    transform.setTracking(true)
    transform.setUserInfo({ id: 0 })
    this.#view.dispatchEvent('applyLocalTransform', transform)
    return transform
  }
}
