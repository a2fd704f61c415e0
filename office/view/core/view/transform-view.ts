/*
 * Turns edits into new view state. Steps gather in a single pending transform, which `apply` hands
 * to `applyTransform`; that checks it, lets listeners refuse it, has the state updated and then
 * asks for a flush. Where the shared and the local state differ, the steps are first carried over
 * to the shared document, so that both are updated together. Success merely forgets the pending
 * transform, while refusal or an error also repairs the derived node state.
 */
import type { EditorTransform } from '#office/editing/transforms/editor-transform.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection } from '#office/model/selection/editor-state-base.ts'
import { StateView } from './state-view.ts'
import type { RedrawnNodes } from './view-events.ts'
import type { UserInfo } from './view-options.ts'

export interface ApplyOptions {
  /** false: nobody may refuse the transform */
  readonly filter?: boolean
  /**
   * `scrollPos` has an effect only when this is set.
   */
  readonly scrollIntoView?: boolean
  /** where to scroll; to the selection when absent */
  readonly scrollPos?: number | true
  readonly focus?: boolean
  /** brings the steps onto the shared state; gives the mapping from the local state to it */
  readonly masterTransformAdapter?: (
    master: EditorTransform,
    transform: EditorTransform,
  ) => Mapping | undefined
  /**
   * Extra keys reach the listeners of `beforeTransform` and `transform`, which get the same
   * options object.
   */
  readonly [key: string]: unknown
}

interface MasterTransform {
  readonly masterTransform: EditorTransform
  /**
   * Undefined when both states are the same and one transform serves for both.
   */
  readonly stateMapping: Mapping | undefined
}

interface EnsureTransformOptions {
  readonly selection?: AnySelection
  /** leaves out tracking, revising and the marks set for the next input */
  readonly simple?: boolean
}

/** Changes the state. A transform collects steps until it is applied; the view has one at a time. */
export abstract class TransformView extends StateView {
  transform: EditorTransform | undefined

  abstract getUserInfo(): UserInfo
  abstract scrollIntoView(target?: number | true, options?: object): void
  abstract focus(immediate?: boolean): void

  /**
   * Each read goes through `ensureTransform` without `simple`, so it sets tracking, revising and
   * stored marks again on a transform that is already pending.
   */
  get tr(): EditorTransform {
    return this.ensureTransform()
  }

  ensureTransform({ selection, simple }: EnsureTransformOptions = {}): EditorTransform {
    this.assertIdle()
    this.transform ??= this.createEditorTransform(
      this.doc,
      this.commentStore,
      this.currentSelection,
    )
    const { transform } = this
    if (selection) transform.select(selection)
    // A reused transform keeps the tracking and marks that an earlier call gave it.
    if (simple) return transform
    const revision = this.getPlugin('revision')
    transform.setTracking(true)
    transform.setRevising(revision?.isRevising())
    transform.setStoredMarks(this.getStoredMarks())
    return transform
  }

  /**
   * The result does not become the pending transform, so `convertMasterTransform` can build a
   * second one while the first still waits.
   */
  createEditorTransform(
    doc: RootNode,
    commentStore: CommentStore,
    selection?: AnySelection | null,
  ): EditorTransform {
    this.assertIdle()
    return this.transforms.create(this, doc, commentStore, selection)
  }

  getPendingTransform(): EditorTransform | undefined {
    return this.transform
  }

  /**
   * Replaces a waiting transform without taking back its effect on derived state; `dropTransform`
   * does that.
   */
  setPendingTransform(transform: EditorTransform): void {
    this.transform = transform
  }

  clearPendingTransform(): void {
    this.transform = undefined
  }

  apply(transform: EditorTransform, options: ApplyOptions = {}): EditorTransform {
    this.assertIdle()
    try {
      if (this.applyTransform(transform, options)) this.clearPendingTransform()
      else this.dropTransform()
    } catch (error) {
      // After an error the derived state may be half updated, so it is computed anew by force
      // instead of being restored.
      this.dropTransform(true)
      throw error
    }
    return transform
  }

  /** Steps that wait in a transform have changed the derived state of nodes that both documents share. */
  override *draw(oldDoc: RootNode, redrawn: RedrawnNodes): Generator<void, void> {
    // Held in a local so that the `finally` block, which also runs if the generator is closed
    // early, treats the same transform that was restored here.
    const pending = this.transform?.length ? this.transform : undefined
    pending?.restoreBaseState()
    try {
      yield* super.draw(oldDoc, redrawn)
    } finally {
      pending?.doc.updateState({ force: true })
    }
  }

  /** Takes back what the transform's steps did to the derived state of nodes that both documents share. */
  dropTransform(force = false): void {
    this.assertIdle()
    if (!force) this.transform?.restoreBaseState()
    this.clearPendingTransform()
    // The set keeps the update from running twice when both documents are the same root.
    for (const root of new Set([this.masterDoc, this.doc])) {
      if (force) root.updateState({ force })
      else root.maybeUpdateState({ partialUpdate: true })
    }
  }

  /** False when somebody refuses the transform. */
  applyTransform(transform: EditorTransform, options: ApplyOptions = {}): boolean {
    if (transform !== this.transform) {
      throw new Error('Given transformation does not match pending transformation.')
    }
    // Compared by identity: a transform begun before the document was replaced cannot be applied.
    if (transform.baseDoc !== this.doc) {
      throw new Error(
        'The base document in given transformation does not match the document in the editor.',
      )
    }
    // Without a change no events are raised, yet flush, scroll and focus still follow and the
    // result is true.
    const isChanged =
      transform.length > 0 ||
      transform.multiSelection !== this.currentSelection ||
      transform.getStoredMarks() !== this.getStoredMarks()
    if (isChanged) {
      const isRefused = options.filter !== false && this.dispatchEvent('filterTransform', transform)
      if (isRefused) return false
      this.#carryOut(transform, options)
    }
    this.ensureFlush()
    if (options.scrollIntoView) this.scrollIntoView(options.scrollPos)
    if (options.focus) this.focus()
    return true
  }

  #carryOut(transform: EditorTransform, options: ApplyOptions): void {
    // Comes before the conversion, so steps that a listener adds to the transform are carried to
    // the shared state too.
    this.dispatchEvent('beforeTransform', transform, options)
    const { masterTransform, stateMapping } = this.convertMasterTransform(transform, options)
    const marks = transform.getStoredMarks()
    const local = this.updateState({
      masterDoc: masterTransform.doc,
      masterCommentStore: masterTransform.commentStore,
      masterMapping: masterTransform.toMapping(),
      doc: transform.doc,
      commentStore: transform.commentStore,
      mapping: transform.toMapping(),
      selection: transform.multiSelection,
      stateMapping,
    })
    if (marks) this.setActiveMarks(marks)
    this.dispatchEvent('transform', transform, masterTransform, options)
    if (local) this.dispatchEvent('localTransform', local)
  }

  /** The transform's steps on the master state, and the mapping from the new local state to it. */
  convertMasterTransform(
    transform: EditorTransform,
    { masterTransformAdapter: adapt }: ApplyOptions = {},
  ): MasterTransform {
    if (this.hasConsistentState()) return { masterTransform: transform, stateMapping: undefined }
    const toMaster = this.ensureStateMapping(true)
    const master = this.createEditorTransform(this.masterDoc, this.masterCommentStore)
    if (!adapt) {
      const { steps, posMaps, customMaps } = transform
      const stateMapping = master.cherryPick(steps, posMaps, customMaps, toMaster)
      return { masterTransform: master, stateMapping }
    }
    // Without a mapping from the adapter, one is chained: new local to old local, to old shared,
    // to new shared. If the view alone sees 4 extra positions earlier on and the transform inserts
    // 3 before the place, 20 becomes 17, then 13, then 16.
    const stateMapping =
      adapt(master, transform) ?? Mapping.from(transform.toMapping().invert(), toMaster, master)
    return { masterTransform: master, stateMapping }
  }
}
