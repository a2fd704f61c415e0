import type { RootNode } from '#office/model/nodes/root-node.ts'
import { EditorStateBase } from '#office/model/selection/editor-state-base.ts'
import { RENDER_NONE } from '#office/model/state/ranks.ts'
import type { EditorView } from '../view/editor-view.ts'
import { type DirtyNodes, dirtyNode, markNode, markRange } from './dirty-nodes.ts'
import { ViewOperation } from './view-operation.ts'

/**
 * What a view is still to show. Changes are never drawn at once: they join one pending operation, which says what the next
 * flush has to do.
 */
export class PendingChanges {
  readonly #view: EditorView
  operation: ViewOperation | undefined
  dirtyNodes: DirtyNodes = new Map()

  constructor(view: EditorView) {
    this.#view = view
  }

  getOperation(): ViewOperation | undefined {
    return this.operation
  }

  hasOperation(): boolean {
    return this.operation !== undefined
  }

  ensureOperation(): ViewOperation {
    return this.operation ?? this.startOperation()
  }

  startOperation(): ViewOperation {
    // Not made of the view itself: its `multiSelection` throws while nothing is selected.
    const state = new EditorStateBase(
      this.#view.doc,
      this.#view.commentStore,
      this.#view.currentSelection,
    )
    const operation = new ViewOperation(state)
    this.operation = operation
    this.#view.requestFlush()
    return operation
  }

  endOperation(): ViewOperation | undefined {
    const { operation } = this
    this.operation = undefined
    return operation
  }

  /** Whether the page shows the current document, apart from what is marked dirty. */
  isViewSync(): boolean {
    return !this.operation || this.operation.doc === this.#view.doc
  }

  /** Has the range drawn anew although the document didn't change there. */
  markRangeDirty(from: number, to: number): void {
    this.ensureOperation()
    markRange(this.dirtyNodes, this.#view.doc.resolve(from), this.#view.doc.resolve(to))
  }

  markNodeDirty(pos: number): void {
    if (!markNode(this.dirtyNodes, this.#view.doc.resolve(pos))) {
      throw new RangeError('given position is not a node.')
    }
    this.ensureOperation()
  }

  markAllDirty(): void {
    this.ensureOperation()
    this.dirtyNodes.set(this.#view.doc, dirtyNode)
  }

  /** For the drawing that begins: what is marked from now on is for the next one. */
  takeDirtyNodes(): DirtyNodes {
    const dirty = this.dirtyNodes
    this.dirtyNodes = new Map()
    return dirty
  }

  /** Whether anything differs from what was drawn last, which was the document `drawn`. */
  needsDrawing(drawn: RootNode): boolean {
    const { doc } = this.#view
    return doc !== drawn || this.dirtyNodes.size > 0 || doc.getRenderRank() !== RENDER_NONE
  }
}
