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
  readonly #pm: EditorView
  transform: EditorTransform | undefined

  constructor(pm: EditorView) {
    this.#pm = pm
  }

  ensureTransform({ selection, simple }: EnsureTransformOptions = {}): EditorTransform {
    this.#pm.assertIdle()
    this.transform ??= this.createEditorTransform(
      this.#pm.doc,
      this.#pm.commentStore,
      this.#pm.currentSelection,
    )
    const { transform } = this
    if (selection) transform.select(selection)
    if (simple) return transform
    const revision = this.#pm.getPlugin('revision')
    transform.setTracking(true)
    transform.setRevising(revision?.isRevising())
    transform.setStoredMarks(this.#pm.getStoredMarks())
    return transform
  }

  createEditorTransform(
    doc: RootNode,
    commentStore: CommentStore,
    selection?: AnySelection | null,
  ): EditorTransform {
    this.#pm.assertIdle()
    return transformsOf(this.#pm.options).create(this.#pm, doc, commentStore, selection)
  }

  getPendingTransform(): EditorTransform | undefined {
    return this.transform
  }

  setPendingTransform(transform: EditorTransform): void {
    this.transform = transform
  }

  clearPendingTransform(): void {
    this.transform = undefined
  }

  apply(transform: EditorTransform, options: ApplyOptions = {}): EditorTransform {
    this.#pm.assertIdle()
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
   * Steps that wait have changed the derived state of nodes that the document shares with theirs. Gives the
   * document its own back until the function is called.
   */
  hideSteps(): () => void {
    const { transform } = this
    if (!transform?.length) return noop
    transform.restoreBaseState()
    return () => transform.doc.updateState({ force: true })
  }

  /** Takes back what the transform's steps did to the derived state of nodes that both documents share. */
  dropTransform(force = false): void {
    this.#pm.assertIdle()
    if (!force) this.transform?.restoreBaseState()
    this.clearPendingTransform()
    for (const root of new Set([this.#pm.masterDoc, this.#pm.doc])) {
      if (force) root.updateState({ force })
      else root.maybeUpdateState({ partialUpdate: true })
    }
  }

  /** False when somebody refuses the transform. */
  applyTransform(transform: EditorTransform, options: ApplyOptions = {}): boolean {
    if (transform !== this.transform) {
      throw new Error('Given transformation does not match pending transformation.')
    }
    if (transform.baseDoc !== this.#pm.doc) {
      throw new Error(
        'The base document in given transformation does not match the document in the editor.',
      )
    }
    const isChanged =
      transform.length > 0 ||
      transform.multiSelection !== this.#pm.currentSelection ||
      transform.getStoredMarks() !== this.#pm.getStoredMarks()
    if (isChanged) {
      const isRefused =
        options.filter !== false && this.#pm.dispatchEvent('filterTransform', transform)
      if (isRefused) return false
      this.#carryOut(transform, options)
    }
    this.#pm.ensureFlush()
    if (options.scrollIntoView) this.#pm.scrollIntoView(options.scrollPos)
    if (options.focus) this.#pm.focus()
    return true
  }

  #carryOut(transform: EditorTransform, options: ApplyOptions): void {
    this.#pm.dispatchEvent('beforeTransform', transform, options)
    const { masterTransform, stateMapping } = this.convertMasterTransform(transform, options)
    const marks = transform.getStoredMarks()
    const local = this.#pm.updateState({
      masterDoc: masterTransform.doc,
      masterCommentStore: masterTransform.commentStore,
      masterMapping: masterTransform.toMapping(),
      doc: transform.doc,
      commentStore: transform.commentStore,
      mapping: transform.toMapping(),
      selection: transform.multiSelection,
      stateMapping,
    })
    if (marks) this.#pm.setActiveMarks(marks)
    this.#pm.dispatchEvent('transform', transform, masterTransform, options)
    if (local) this.#pm.dispatchEvent('localTransform', local)
  }

  /** The transform's steps on the master state, and the mapping from the new local state to it. */
  convertMasterTransform(
    transform: EditorTransform,
    { masterTransformAdapter: adapt }: ApplyOptions = {},
  ): MasterTransform {
    if (this.#pm.hasConsistentState())
      return { masterTransform: transform, stateMapping: undefined }
    const toMaster = this.#pm.ensureStateMapping(true)
    const master = this.createEditorTransform(this.#pm.masterDoc, this.#pm.masterCommentStore)
    if (!adapt) {
      const { steps, posMaps, customMaps } = transform
      const stateMapping = master.cherryPick(steps, posMaps, customMaps, toMaster)
      return { masterTransform: master, stateMapping }
    }
    const stateMapping =
      adapt(master, transform) ?? Mapping.from(transform.toMapping().invert(), toMaster, master)
    return { masterTransform: master, stateMapping }
  }
}
