import type { CommentStore } from '../comments/comment-store.ts'
import type { Mark } from '../marks/mark.ts'
import { type MarkSet, noMarks, setFrom } from '../marks/mark-set.ts'
import type { RootNode } from '../nodes/root-node.ts'
import type { Schema } from '../schema/schema.ts'
import { emptyObject } from '../values/empty.ts'
import type { MultiSelection } from './multi-selection.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'

export type AnySelection = SingleSelection | MultiSelection

export interface SelectOptions {
  /** selects the nearest place where the given one can't be selected */
  readonly useFallbackSelection?: boolean
  /** keeps the marks that were set for the next input */
  readonly preserveMarks?: boolean
}

/** A document with its comments and what is selected in it: the state of an editor, or of a change. */
export class EditorStateBase {
  schema: Schema
  doc: RootNode
  commentStore: CommentStore
  /** everything that is selected, such as several objects */
  currentSelection: MultiSelection | null = null
  /** the current one of these */
  currentRange: SingleSelection | null = null
  /** set explicitly for the next input */
  #storedMarks: MarkSet | null = null
  /** worked out from the selection */
  #activeMarks: MarkSet | null = null

  constructor(doc: RootNode, commentStore: CommentStore, selection?: AnySelection | null) {
    this.schema = doc.type.schema
    this.doc = doc
    this.commentStore = commentStore
    if (selection) this.select(selection)
  }

  // Other names of `commentStore`.

  get comments(): CommentStore {
    return this.commentStore
  }

  set comments(commentStore: CommentStore) {
    this.commentStore = commentStore
  }

  get comment_store(): CommentStore {
    return this.commentStore
  }

  set comment_store(commentStore: CommentStore) {
    this.commentStore = commentStore
  }

  /** Without a selection the old one stays, although it belongs to the old document. */
  setState(doc: RootNode, commentStore: CommentStore, selection?: AnySelection | null): void {
    this._setState(doc, commentStore, selection, false)
  }

  protected _setState(
    doc: RootNode,
    commentStore: CommentStore,
    selection: AnySelection | null | undefined,
    preserveMarks: boolean,
  ): void {
    this.schema = doc.type.schema
    this.doc = doc
    this.commentStore = commentStore
    this.select(selection, preserveMarks)
  }

  /** The current one of the selections that are held. */
  get selection(): SingleSelection | null {
    return this.currentRange
  }

  get multiSelection(): MultiSelection | null {
    return this.currentSelection
  }

  selectText(anchor?: number | null, head?: number | null, options: SelectOptions = {}): this {
    const kind = SelectionRange.requireSelectionType('text')
    const selection = kind.create(this.doc, anchor, head, !options.useFallbackSelection)
    if (!selection) {
      throw new RangeError(`Setting text selection with invalid anchor ${anchor} and head ${head}.`)
    }
    return this.select(selection, options.preserveMarks)
  }

  selectNode(pos: number, options: SelectOptions = emptyObject): this {
    const kind = SelectionRange.requireSelectionType('node')
    const selection = kind.create(this.doc, pos, null, !options.useFallbackSelection)
    if (!selection) {
      throw new RangeError(`Setting node selection with invalid node position ${pos}.`)
    }
    return this.select(selection, options.preserveMarks)
  }

  select(selection: AnySelection | null | undefined, preserveMarks = false): this {
    if (!selection) return this
    if (selection.doc !== this.doc) {
      console.error('Try to select at a different root node.')
      return this
    }
    const multiSelection = selection.toMultiSelection()
    if (multiSelection) this._select(multiSelection, preserveMarks)
    return this
  }

  /** Every change of the selection comes through here. */
  protected _select(selection: MultiSelection | null, preserveMarks = false): void {
    this.currentSelection = selection
    this.currentRange = selection?.getRange() ?? null
    if (preserveMarks) this.#activeMarks = null
    else this.clearActiveMarks()
  }

  clearSelection(): this {
    this._select(null)
    return this
  }

  getStoredMarks(): MarkSet | null {
    return this.#storedMarks
  }

  setStoredMarks(marks: MarkSet | null): MarkSet | null {
    this.#storedMarks = marks
    return marks
  }

  clearStoredMarks(): void {
    this.setStoredMarks(null)
  }

  /** The marks that text typed now takes on. */
  getActiveMarks(): MarkSet {
    const stored = this.getStoredMarks()
    if (stored) return stored
    this.#activeMarks ??= this.#marksOfSelection()
    return this.#activeMarks
  }

  #marksOfSelection(): MarkSet {
    const { selection } = this
    return selection?.is('Text') ? selection.getMarks() : noMarks
  }

  /** Null stands for no marks at all, not for those of the selection, to which `clearActiveMarks` goes back. */
  setActiveMarks(marks: Mark | MarkSet | null): MarkSet | null {
    return this.setStoredMarks(setFrom(marks))
  }

  clearActiveMarks(): void {
    this.clearStoredMarks()
    this.#activeMarks = null
  }

  addActiveMarks(marks?: Mark | MarkSet | null): MarkSet | null {
    return this.#changeActiveMarks(marks, (mark, set) => mark.addToSet(set))
  }

  removeActiveMarks(marks?: Mark | MarkSet | null): MarkSet | null {
    return this.#changeActiveMarks(marks, (mark, set) => mark.removeFromSet(set))
  }

  #changeActiveMarks(
    marks: Mark | MarkSet | null | undefined,
    change: (mark: Mark, set: MarkSet) => MarkSet,
  ): MarkSet | null {
    const active = this.getActiveMarks()
    const changes = setFrom(marks)
    if (changes.length === 0) return active
    return this.setActiveMarks(changes.reduce((set, mark) => change(mark, set), active))
  }
}
