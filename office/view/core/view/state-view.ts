/*
 * Holds the master and the local state of a view and replaces both together. `setState` starts
 * afresh and discards the marked ranges; `updateState` and `resetState` both end in `#takeOver`,
 * which carries ranges and selection along by a mapping. Where listeners add local steps, the two
 * roots are different objects, and a pair of inverse mappings links their positions. Each
 * replacement announces itself first, then sets the fields, then reports the master state, the
 * local state and the whole. Watchers hang on these events, and marking waits while the view
 * draws.
 */
import type { RevisionTransform } from '#office/editing/transforms/revision-transform.ts'
import type { ViewTransforms } from '#office/editing/transforms/view-transforms.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection } from '#office/model/selection/editor-state-base.ts'
import { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { SingleSelection } from '#office/model/selection/single-selection.ts'
import { assert } from '#office/model/values/functions.ts'
import { FlushingView, FlushPhase } from '../flush/flushing-view.ts'
import type { WatcherOptions } from '../flush/watcher.ts'
import { MarkedNode } from '../marked-ranges/marked-node.ts'
import type { MarkedObject } from '../marked-ranges/marked-object.ts'
import { MarkedRange, type MarkedRangeOptions } from '../marked-ranges/marked-range.ts'
import { MarkedRangeStore } from '../marked-ranges/marked-range-store.ts'

/** A new state of the view, and how positions get there from the old one. */
export interface StateUpdate {
  readonly masterDoc: RootNode
  readonly masterCommentStore: CommentStore
  /**
   * Leads from the old master root to the new one; it is only passed on to the listeners of
   * `masterStateChange`.
   */
  readonly masterMapping: Mapping
  /**
   * The same object as `masterDoc` while the states are one. Identity is compared, so an equal
   * copy counts as a separate state.
   */
  readonly doc: RootNode
  readonly commentStore: CommentStore
  /**
   * Leads from the old local root to the new one. Marked ranges, and the selection when none is
   * given, are moved by it.
   */
  readonly mapping: Mapping
  /** the old one is moved along when absent */
  readonly selection?: MultiSelection | null
  /** between master and local state; absent while they are one */
  readonly stateMapping?: Mapping
  /** that mapping leads from master to local */
  readonly forward?: boolean
}

/**
 * The master state is the one that is shared with others. The local one is what the view shows: the same
 * objects, unless somebody adds steps that only this view sees. Neither changes during a flush.
 */
export abstract class StateView extends FlushingView {
  masterDoc: RootNode
  masterCommentStore: CommentStore
  /**
   * This mapping and the next are inverses of each other and are set together by
   * `setStateMapping`.
   */
  stateMappingMasterLocal: Mapping | undefined
  stateMappingLocalMaster: Mapping | undefined
  /**
   * `setState` puts a new store here, so read the field each time instead of keeping the store.
   */
  ranges = new MarkedRangeStore(this)

  protected abstract readonly transforms: ViewTransforms

  constructor(doc: RootNode, commentStore: CommentStore) {
    super(doc, commentStore)
    // The view begins with one state for both, so no mapping is needed yet.
    this.masterDoc = doc
    this.masterCommentStore = commentStore
  }

  get master_doc(): RootNode {
    return this.masterDoc
  }

  get master_comment_store(): CommentStore {
    return this.masterCommentStore
  }

  // Selection

  override get selection(): SingleSelection {
    // Throws while there is no selection. Code that has to cope with that reads `currentRange` or
    // `currentSelection`, which may be null.
    assertSelectionSet(this.currentRange)
    return this.currentRange
  }

  override get multiSelection(): MultiSelection {
    assertSelectionSet(this.currentSelection)
    return this.currentSelection
  }

  get masterMultiSelection(): MultiSelection | undefined {
    // Without a mapping the states are one, and the local selection serves as it is.
    const mapping = this.stateMappingLocalMaster
    return mapping ? this.multiSelection.map(this.masterDoc, mapping) : this.multiSelection
  }

  /** The root that the page shows, which a pending operation still holds. */
  get showDoc(): RootNode {
    return this.operation?.doc ?? this.doc
  }

  /** Not a change: nobody is told of it. */
  protected selectInitially(): void {
    // Calls the base method directly, which passes by the `_select` below with its operation and
    // its `selectionChange` event.
    super._select(this.schema.getInitialSelection(this.doc))
  }

  protected override _select(selection: MultiSelection | null, preserveMarks?: boolean): void {
    this.ensureOperation().selectionChanged = true
    // Comes before the event, so that listeners already find the new selection in the view.
    super._select(selection, preserveMarks)
    this.dispatchEvent('selectionChange', selection)
  }

  override setStoredMarks(marks: MarkSet | null): MarkSet | null {
    // Has to be read before the marks are replaced. The comparison is by identity, so an equal set
    // that is another object still raises the event.
    const isChanged = marks !== this.getStoredMarks()
    super.setStoredMarks(marks)
    if (isChanged) this.dispatchEvent('activeMarkChange')
    return marks
  }

  // Setting, updating and resetting the state

  override setState(
    doc: RootNode,
    comments?: readonly CommentJson[] | CommentStore | null,
    selection?: AnySelection | null,
  ): void {
    this.assertIdle()
    doc.maybeUpdateState()
    const commentStore = TrackingCommentStore.from(doc, comments)
    const given = selection?.toMultiSelection()
    // Listeners of `applyLocalTransform` run here, while the view still has its old state; they
    // have to work on the transform they are given.
    const local = this.branchLocalState(doc, commentStore, given)
    const localDoc = local?.doc ?? doc
    const localStore = local?.commentStore ?? commentStore
    // The selection left by the local steps comes first, then the given one, then the initial one
    // of the schema.
    const localSelection =
      local?.multiSelection ??
      given?.ensureSelection() ??
      localDoc.schema.getInitialSelection(localDoc)

    this.dispatchEvent('beforeSetState', localDoc, localStore, localSelection)
    this.masterDoc = doc
    this.masterCommentStore = commentStore
    // Nothing maps old positions to a new document, so the ranges are dropped here, whereas
    // `#takeOver` moves them.
    this.ranges.removeAll()
    this.ranges = new MarkedRangeStore(this)
    this.ensureFlush()
    super._setState(localDoc, localStore, localSelection, false)
    this.resumeFlush()
    // The transform starts at the master state, so its mapping leads forward, from master to
    // local.
    this.setStateMapping(local?.toMapping(), true)

    // Mapping and old state are undefined in this event and the next, which tells listeners that
    // positions cannot be carried over.
    this.dispatchEvent('masterStateChange', undefined, doc, commentStore, undefined, undefined)
    this.dispatchEvent('stateChange', undefined, localDoc, localStore, undefined, undefined)
    this.dispatchEvent('setState', localDoc, localStore, localSelection)
    if (local) this.dispatchEvent('localTransform', local)
  }

  /** Gives the transform with the steps that only this view sees, if there are any. */
  updateState(update: StateUpdate): RevisionTransform | undefined {
    this.assertIdle()
    // An update can neither split one state in two nor join two. `setState` and `resetState` do
    // not pass through this check and may do so.
    assert(
      this.hasConsistentState() === (update.masterDoc === update.doc),
      'One should preserve state consistency when updating state.',
    )
    if (this.hasConsistentState()) {
      this.#takeOver(update)
      return undefined
    }
    const { stateMapping, forward } = update
    // The local steps go on top of `update.doc` itself, with no copy, because that root is already
    // separate from the master's.
    const local = this.createLocalTransform(update.doc, update.commentStore, update.selection)
    // The new local steps lengthen the mapping at its local end. If master 5 was local 7 and the
    // steps move 7 to 8, forward gives 5 to 7 to 8; the other way undoes the steps first, 8 to 7
    // to 5.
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
    this.assertIdle()
    const { masterDoc, masterCommentStore } = this
    // Undefined when nobody listens for `applyLocalTransform`; local and master state then become
    // one again.
    const local = this.branchLocalState(masterDoc, masterCommentStore)
    const doc = local?.doc ?? masterDoc
    const commentStore = local?.commentStore ?? masterCommentStore
    // Old local positions go back to the master state and from there through the new local steps:
    // local 7 may become master 5 and then local 6.
    const toMaster = this.ensureStateMapping(true)
    this.dispatchEvent('beforeResetState', doc, commentStore)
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
    this.dispatchEvent('resetState', doc, commentStore)
    if (local) this.dispatchEvent('localTransform', local)
  }

  #takeOver(update: StateUpdate): void {
    const { masterDoc, masterCommentStore, doc, commentStore, mapping, stateMapping } = update
    // Comes before any event or assignment, so an update that does not fit leaves the view as it
    // was.
    assertMapped(update)
    // A selection of null is treated like an absent one: the current selection is mapped, and
    // without a current one the schema's initial selection is taken.
    const selection = (
      update.selection ??
      this.currentSelection?.map(doc, mapping) ??
      doc.schema.getInitialSelection(doc)
    ).ensureSelection()

    this.dispatchEvent('beforeUpdateState', doc, commentStore, selection)
    // Kept for the events at the end, since the fields are overwritten before those are raised.
    const old = {
      doc: this.doc,
      commentStore: this.commentStore,
      masterDoc: this.masterDoc,
      masterCommentStore: this.masterCommentStore,
    }
    this.masterDoc = masterDoc
    this.masterCommentStore = masterCommentStore
    this.ranges.transform(mapping)
    this.ensureFlush()
    // The last argument is true only when the update brought no selection of its own.
    super._setState(doc, commentStore, selection, !update.selection)
    this.setStateMapping(masterDoc === doc ? undefined : stateMapping, update.forward)

    this.dispatchEvent(
      'masterStateChange',
      update.masterMapping,
      masterDoc,
      masterCommentStore,
      old.masterDoc,
      old.masterCommentStore,
    )
    // `watchState` reports from here. By now roots, ranges, selection and mappings all belong to
    // the new state.
    this.dispatchEvent('stateChange', mapping, doc, commentStore, old.doc, old.commentStore)
    this.dispatchEvent('updateState', doc, commentStore, selection)
  }

  // Master and local state

  hasConsistentState(): boolean {
    return this.masterDoc === this.doc
  }

  getStateMapping(localToMaster?: boolean): Mapping | undefined {
    return localToMaster ? this.stateMappingLocalMaster : this.stateMappingMasterLocal
  }

  ensureStateMapping(localToMaster?: boolean): Mapping {
    // The empty mapping leaves positions as they are, which is right while the states are one.
    return this.getStateMapping(localToMaster) ?? Mapping.empty
  }

  setStateMapping(mapping?: Mapping, forward?: boolean): void {
    // `forward` says which way the given mapping leads; when it is absent, that is from local to
    // master. Without a mapping both fields are cleared.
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
    if (!this.hasEventListener('applyLocalTransform')) return undefined
    // The steps must not touch nodes of the master document, so they get a deep copy. The local
    // root is therefore a separate object even when listeners add no step, and the view then
    // counts as having two states.
    const copy = (doc.deepCopy() as RootNode).updateState()
    return this.createLocalTransform(
      copy,
      TrackingCommentStore.from(copy, commentStore),
      selection && MultiSelection.fromJSON(copy, selection.toJSON()),
    )
  }

  createLocalTransform(
    doc: RootNode,
    commentStore: CommentStore,
    selection?: MultiSelection | null,
  ): RevisionTransform {
    const transform = this.transforms.createLocal(doc, commentStore, selection)
    transform.setTracking(true)
    transform.setUserInfo({ id: 0 })
    // Listeners add their steps to the transform during this call; callers read its document,
    // store, selection and mapping right afterwards.
    this.dispatchEvent('applyLocalTransform', transform)
    return transform
  }

  // Watching

  /** Reports changes of what the function makes of the state. Gives a function that ends it. */
  watchState<Value>(
    select: (this: this, doc: RootNode, commentStore: CommentStore) => Value,
    callback: (this: this, value: Value, old: Value) => void,
    options?: WatcherOptions,
  ): () => void {
    const watcher = this.createWatcher(
      select.call(this, this.doc, this.commentStore),
      callback.bind(this),
      options,
    )
    const update = (_mapping: unknown, doc: RootNode, commentStore: CommentStore) =>
      watcher.update(select.call(this, doc, commentStore))
    // Both `setState` and `#takeOver` raise this event, so replaced and updated states are
    // followed alike.
    this.addEventListener('stateChange', update)
    return () => {
      // Needs the same function object that was added, which is why `update` is kept in a
      // constant.
      this.removeEventListener('stateChange', update)
      watcher.destroy()
    }
  }

  watchSelection<Value>(
    select: (this: this, selection: MultiSelection | null) => Value,
    callback: (this: this, value: Value, old: Value) => void,
    options?: WatcherOptions,
  ): () => void {
    const value = select.call(this, this.currentSelection)
    const watcher = this.createWatcher(value, callback.bind(this), options)
    // The event may bring null, so `select` has to cope with a missing selection.
    const update = (selection: MultiSelection | null) =>
      watcher.update(select.call(this, selection))
    this.addEventListener('selectionChange', update)
    return () => {
      this.removeEventListener('selectionChange', update)
      watcher.destroy()
    }
  }

  // Marked ranges

  markRange(from: number, to: number, options?: MarkedRangeOptions): MarkedRange {
    const range = new MarkedRange(from, to, options)
    // During drawing the range is returned before it is in the store; it gets there with the
    // `draw` event.
    this.markObject(range)
    return range
  }

  markNode(pos: number, options?: MarkedRangeOptions): MarkedNode {
    const node = new MarkedNode(pos, options)
    this.markObject(node)
    return node
  }

  markObject(object: MarkedObject): void {
    this.#afterDrawing(() => this.ranges.addRange(object))
  }

  removeRange(object: MarkedObject): void {
    this.#afterDrawing(() => this.ranges.removeRange(object))
  }

  /** The drawing walks the marked ranges, which must stay as they are meanwhile. */
  #afterDrawing(change: () => void): void {
    // `once` takes the listener away after its run, so the change is not repeated at the next
    // drawing.
    if (this.isFlushing(FlushPhase.drawing)) this.addEventListener('draw', change, { once: true })
    else change()
  }
}

/** Master and local state are one, or there is a mapping between them. */
function assertMapped(update: StateUpdate): void {
  const { masterDoc, masterCommentStore, doc, commentStore, stateMapping } = update
  const isOne = masterDoc === doc
  // Root and comment store go together: sharing one between master and local state but not the
  // other throws.
  assert(
    isOne === (masterCommentStore === commentStore),
    '`doc` and `commentStore` must be both consistent or inconsistent between master and local state.',
  )
  if (isOne) {
    // An empty mapping is let through, as it moves nothing.
    assert(!stateMapping?.length, 'There must not be state mapping if state is consistent..')
  } else {
    // Here an empty mapping is enough, as for a local copy without steps; only a missing one
    // throws.
    assert(stateMapping, 'There must be state mapping if state is inconsistent.')
  }
}

/** Whoever reads the selection of a view may count on it. */
export function assertSelectionSet<Value>(
  value: Value | null | undefined,
): asserts value is Value & {} {
  // Catches undefined as well as null; other falsy values pass.
  if (value == null) throw new Error('Selection is not set.')
}
