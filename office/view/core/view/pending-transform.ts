import type { EditorTransform } from '#office/editing/transforms/editor-transform.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection } from '#office/model/selection/editor-state-base.ts'
import { noop } from '#office/model/values/functions.ts'
import type { EditorView } from './editor-view.ts'
import { transformsOf } from './view-options.ts'

export interface ApplyOptions {
  /** false: nobody may refuse the transform */
  readonly filter?: boolean
  readonly scrollIntoView?: boolean
  /** where to scroll; to the selection when absent */
  readonly scrollPos?: number | true
  readonly focus?: boolean
  /** brings the steps onto the shared state; gives the mapping from the local state to it */
  readonly masterTransformAdapter?: (
    master: EditorTransform,
    transform: EditorTransform,
  ) => Mapping | undefined
  /** What else editors pass reaches the listeners of "beforeTransform" and "transform". */
  readonly [key: string]: unknown
}

interface MasterTransform {
  readonly masterTransform: EditorTransform
  readonly stateMapping: Mapping | undefined
}

interface EnsureTransformOptions {
  readonly selection?: AnySelection
  /** leaves out tracking, revising and the marks set for the next input */
  readonly simple?: boolean
}

/** Changes a view. A transform collects steps until it is applied; a view has one at a time. */
export class PendingTransform {
  readonly #view: EditorView
  transform: EditorTransform | undefined

  constructor(view: EditorView) {
    this.#view = view
  }

  ensureTransform({ selection, simple }: EnsureTransformOptions = {}): EditorTransform {
    this.#view.assertIdle()
    if (this.transform?.isRefused) this.dropTransform()
    this.transform ??= this.createEditorTransform(
      this.#view.doc,
      this.#view.commentStore,
      this.#view.currentSelection,
    )
    const { transform } = this
    if (selection) transform.select(selection)
    if (simple) return transform
    const revision = this.#view.getPlugin('revision')
    transform.setTracking(true)
    transform.setRevising(revision?.isRevising())
    transform.setStoredMarks(this.#view.getStoredMarks())
    return transform
  }

  createEditorTransform(
    doc: RootNode,
    commentStore: CommentStore,
    selection?: AnySelection | null,
  ): EditorTransform {
    this.#view.assertIdle()
    return transformsOf(this.#view.options).create(this.#view, doc, commentStore, selection)
  }

  getPendingTransform(): EditorTransform | undefined {
    return this.transform
  }

  setPendingTransform(transform: EditorTransform): void {
    this.transform = transform
  }

  /** Only forgets the transform. `dropTransform` also takes back what it did. */
  clearPendingTransform(): void {
    this.transform = undefined
  }

  apply(transform: EditorTransform, options: ApplyOptions = {}): EditorTransform {
    this.#view.assertIdle()
    try {
      if (this.applyTransform(transform, options)) this.clearPendingTransform()
      else this.dropTransform()
    } catch (error) {
      this.dropTransform(true)
      throw error
    }
    return transform
  }

  /**
   * Pending steps have changed the derived state of nodes that their document shares with the view's. Restores the
   * state for the view's document, until the returned function is called.
   */
  hideSteps(): () => void {
    const { transform } = this
    if (!transform?.length) return noop
    transform.restoreBaseState()
    return () => transform.doc.updateState({ force: true })
  }

  /**
   * Takes back what the transform's steps did to the derived state of nodes that both documents share. After a failure
   * nobody knows how far they came: with `force` all of the state is worked out anew.
   */
  dropTransform(force = false): void {
    this.#view.assertIdle()
    if (!force) this.transform?.restoreBaseState()
    this.clearPendingTransform()
    for (const root of new Set([this.#view.masterDoc, this.#view.doc])) {
      if (force) root.updateState({ force })
      else root.maybeUpdateState({ partialUpdate: true })
    }
  }

  /** False when somebody refuses the transform. */
  applyTransform(transform: EditorTransform, options: ApplyOptions = {}): boolean {
    if (transform !== this.transform) {
      throw new Error('Given transformation does not match pending transformation.')
    }
    if (transform.baseDoc !== this.#view.doc) {
      throw new Error(
        'The base document in given transformation does not match the document in the editor.',
      )
    }
    const isChanged =
      transform.length > 0 ||
      transform.multiSelection !== this.#view.currentSelection ||
      transform.getStoredMarks() !== this.#view.getStoredMarks()
    if (isChanged) {
      const isRefused =
        options.filter !== false && this.#view.dispatchEvent('filterTransform', transform)
      if (isRefused) return false
      this.#carryOut(transform, options)
    }
    this.#view.ensureFlush()
    if (options.scrollIntoView) this.#view.scrollIntoView(options.scrollPos)
    if (options.focus) this.#view.focus()
    return true
  }

  #carryOut(transform: EditorTransform, options: ApplyOptions): void {
    this.#view.dispatchEvent('beforeTransform', transform, options)
    const { masterTransform, stateMapping } = this.convertMasterTransform(transform, options)
    const marks = transform.getStoredMarks()
    const local = this.#view.updateState({
      masterDoc: masterTransform.doc,
      masterCommentStore: masterTransform.commentStore,
      masterMapping: masterTransform.toMapping(),
      doc: transform.doc,
      commentStore: transform.commentStore,
      mapping: transform.toMapping(),
      selection: transform.multiSelection,
      stateMapping,
    })
    if (marks) this.#view.setActiveMarks(marks)
    this.#view.dispatchEvent('transform', transform, masterTransform, options)
    if (local) this.#view.dispatchEvent('localTransform', local)
  }

  /** The transform's steps on the master state, and the mapping from the new local state to it. */
  convertMasterTransform(
    transform: EditorTransform,
    { masterTransformAdapter: adapt }: ApplyOptions = {},
  ): MasterTransform {
    if (this.#view.hasConsistentState())
      return { masterTransform: transform, stateMapping: undefined }
    const toMaster = this.#view.ensureStateMapping(true)
    const master = this.createEditorTransform(this.#view.masterDoc, this.#view.masterCommentStore)
    if (!adapt) {
      const { steps, posMaps, customMaps } = transform
      const stateMapping = master.cherryPick(steps, posMaps, customMaps, toMaster)
      return { masterTransform: master, stateMapping }
    }
    // Back to the local state before the change, from there to the master state before it, and on to the one after it
    const stateMapping =
      adapt(master, transform) ?? Mapping.from(transform.toMapping().invert(), toMaster, master)
    return { masterTransform: master, stateMapping }
  }
}
