import { EditorStateBase } from '#office/model/selection/editor-state-base.ts'

/** What a view is to do at its next flush, and the state that it shows until then. */
export class ViewOperation extends EditorStateBase {
  /** draws in slices */
  progressiveFlush = false
  /** a position, or true for the selection */
  scrollIntoView: number | boolean = false
  scrollOptions: object | undefined
  focus = false
  selectionChanged = false
  /** for apps: updates the view's status component, such as a toolbar, as a new selection does by itself */
  updateStatus = false

  constructor(state: EditorStateBase) {
    super(state.doc, state.commentStore, state.multiSelection)
  }
}
