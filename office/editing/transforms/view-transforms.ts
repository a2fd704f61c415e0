import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { AnySelection } from '#office/model/selection/editor-state-base.ts'
import { EditorTransform, type TransformView } from './editor-transform.ts'
import { RevisionTransform } from './revision-transform.ts'

type State = [doc: RootNode, commentStore: CommentStore, selection?: AnySelection | null]

/** Makes the transforms by which a view changes its document. */
export interface ViewTransforms {
  create(view: TransformView, ...state: State): EditorTransform
  /** for steps that only the view sees */
  createLocal(...state: State): RevisionTransform
}

export const viewTransforms: ViewTransforms = {
  create: (view, ...state) => new EditorTransform(view, ...state),
  createLocal: (...state) => new RevisionTransform(...state),
}
