import type { RevisionTransform } from '#office/editing/transforms/revision-transform.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection } from '#office/model/selection/editor-state-base.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { assert } from '#office/model/values/functions.ts'
import { MarkedRangeStore } from '../marked-ranges/marked-range-store.ts'
import type { EditorView } from './editor-view.ts'

/** A new state of the view, and how positions get there from the old one. */
export interface StateUpdate {
  readonly masterDoc: RootNode
  readonly masterCommentStore: CommentStore
  readonly masterMapping: Mapping
  readonly doc: RootNode
  readonly commentStore: CommentStore
  readonly mapping: Mapping
  /** the old one is moved along when absent */
  readonly selection?: MultiSelection | null
  /** between master and local state; absent while they are one */
  readonly stateMapping?: Mapping
  /** whether `stateMapping` leads from the master state to the local one, or else back */
  readonly forward?: boolean
}

/** Replaces what the view itself holds. */
type SetLocalState = (
  doc: RootNode,
  commentStore: CommentStore,
  selection: MultiSelection | null,
  preserveMarks: boolean,
) => void

/**
 * The master state is the one that is shared with others. The local one is what the view shows: the same
 * objects, unless somebody adds steps that only this view sees (`LocalSteps`). Neither changes during a flush.
 */
export class ViewStates {
  readonly #view: EditorView
  readonly #setLocal: SetLocalState
  masterDoc: RootNode
  masterCommentStore: CommentStore
  /** Their positions are those of the local state. */
  ranges: MarkedRangeStore

  /** At first both states are that of the view. */
  constructor(view: EditorView, setLocal: SetLocalState) {
    this.#view = view
    this.#setLocal = setLocal
    this.masterDoc = view.doc
    this.masterCommentStore = view.commentStore
    this.ranges = new MarkedRangeStore(view)
  }

  setState(
    doc: RootNode,
    comments?: readonly CommentJson[] | CommentStore | null,
    selection?: AnySelection | null,
  ): void {
    this.#view.assertIdle()
    doc.maybeUpdateState()
    const commentStore = TrackingCommentStore.from(doc, comments)
    const given = selection?.toMultiSelection()
    const local = this.#view.branchLocalState(doc, commentStore, given)
    const localDoc = local?.doc ?? doc
    const localStore = local?.commentStore ?? commentStore
    const localSelection =
      local?.multiSelection ??
      given?.ensureSelection() ??
      (this.#view.options.transforms ? localDoc.schema.getInitialSelection(localDoc) : null)

    this.#view.dispatchEvent('beforeSetState', localDoc, localStore, localSelection)
    this.masterDoc = doc
    this.masterCommentStore = commentStore
    this.ranges.removeAll()
    this.ranges = new MarkedRangeStore(this.#view)
    // First: the operation that it begins keeps the state that the page still shows.
    this.#view.ensureFlush()
    this.#setLocal(localDoc, localStore, localSelection, false)
    // Drawing may have been paused for the old state.
    this.#view.resumeFlush()
    this.#view.setStateMapping(local?.toMapping(), true)

    this.#view.dispatchEvent(
      'masterStateChange',
      undefined,
      doc,
      commentStore,
      undefined,
      undefined,
    )
    this.#view.dispatchEvent('stateChange', undefined, localDoc, localStore, undefined, undefined)
    this.#view.dispatchEvent('setState', localDoc, localStore, localSelection)
    if (local) this.#view.dispatchEvent('localTransform', local)
  }

  /**
   * Gives the transform with the steps that only this view sees, if there are any. Unlike the other methods, leaves the
   * event "localTransform" to the caller.
   */
  updateState(update: StateUpdate): RevisionTransform | undefined {
    this.#view.assertIdle()
    assert(
      this.hasConsistentState() === (update.masterDoc === update.doc),
      'One should preserve state consistency when updating state.',
    )
    if (this.hasConsistentState()) {
      this.#takeOver(update)
      return undefined
    }
    const { stateMapping, forward } = update
    const local = this.#view.createLocalTransform(update.doc, update.commentStore, update.selection)
    // The steps that only this view sees come on top of the local state: forward they are the mapping's last part, and on
    // the way back they are undone first.
    const extended = forward
      ? stateMapping && Mapping.from(stateMapping, local)
      : stateMapping && Mapping.from(local.toMapping().invert(), stateMapping)
    this.#takeOver({
      ...update,
      doc: local.doc,
      commentStore: local.commentStore,
      selection: local.multiSelection,
      mapping: Mapping.from(update.mapping, local),
      stateMapping: extended,
    })
    return local
  }

  /** Derives the local state anew from the master state. */
  resetState(): void {
    this.#view.assertIdle()
    const { masterDoc, masterCommentStore } = this
    const local = this.#view.branchLocalState(masterDoc, masterCommentStore)
    const doc = local?.doc ?? masterDoc
    const commentStore = local?.commentStore ?? masterCommentStore
    const toMaster = this.#view.ensureStateMapping(true)
    this.#view.dispatchEvent('beforeResetState', doc, commentStore)
    this.#takeOver({
      masterDoc,
      masterCommentStore,
      masterMapping: Mapping.empty,
      doc,
      commentStore,
      mapping: local ? Mapping.from(toMaster, local) : toMaster,
      stateMapping: local?.toMapping(),
      forward: true,
    })
    this.#view.dispatchEvent('resetState', doc, commentStore)
    if (local) this.#view.dispatchEvent('localTransform', local)
  }

  #takeOver(update: StateUpdate): void {
    const { masterDoc, masterCommentStore, doc, commentStore, mapping, stateMapping } = update
    assertMapped(update)
    const selection = (
      update.selection ??
      this.#view.currentSelection?.map(doc, mapping) ??
      doc.schema.getInitialSelection(doc)
    ).ensureSelection()

    this.#view.dispatchEvent('beforeUpdateState', doc, commentStore, selection)
    const old = {
      doc: this.#view.doc,
      commentStore: this.#view.commentStore,
      masterDoc: this.masterDoc,
      masterCommentStore: this.masterCommentStore,
    }
    this.masterDoc = masterDoc
    this.masterCommentStore = masterCommentStore
    this.ranges.transform(mapping)
    // First: the operation that it begins keeps the state that the page still shows.
    this.#view.ensureFlush()
    this.#setLocal(doc, commentStore, selection, !update.selection)
    this.#view.setStateMapping(masterDoc === doc ? undefined : stateMapping, update.forward)

    this.#view.dispatchEvent(
      'masterStateChange',
      update.masterMapping,
      masterDoc,
      masterCommentStore,
      old.masterDoc,
      old.masterCommentStore,
    )
    this.#view.dispatchEvent('stateChange', mapping, doc, commentStore, old.doc, old.commentStore)
    this.#view.dispatchEvent('updateState', doc, commentStore, selection)
  }

  hasConsistentState(): boolean {
    return this.masterDoc === this.#view.doc
  }
}

/** Master and local state are one, or there is a mapping between them. */
function assertMapped(update: StateUpdate): void {
  const { masterDoc, masterCommentStore, doc, commentStore, stateMapping } = update
  const isOne = masterDoc === doc
  assert(
    isOne === (masterCommentStore === commentStore),
    '`doc` and `commentStore` must be both consistent or inconsistent between master and local state.',
  )
  if (isOne) {
    assert(!stateMapping?.length, 'There must not be state mapping if state is consistent..')
  } else {
    assert(stateMapping, 'There must be state mapping if state is inconsistent.')
  }
}
