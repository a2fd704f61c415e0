import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'

/** Something to mark and to scroll to. What else it holds depends on the build. */
export interface HighlightTarget {
  /** the target shows this file, such as a picture */
  readonly fileId?: string
  readonly [key: string]: unknown
}

export interface HighlightOptions {
  readonly skipMarker?: boolean
  readonly skipScroll?: boolean
}

export interface HighlightResult {
  readonly removeMarker?: () => void
  readonly scrollPromise?: Promise<unknown>
}

/** The result for a list of targets, of which the first one is scrolled to. */
export interface HighlightListResult extends Required<HighlightResult> {
  readonly isFirstFound: boolean
}

export interface HighlightContext {
  readonly root: Node
  readonly commentStore: CommentStore
}

/** Finds targets in a document, marks them and scrolls to them. */
export interface Highlighter {
  /** Nothing for a target that the document doesn't have. */
  highlight(
    context: HighlightContext,
    target: HighlightTarget,
    options: HighlightOptions,
  ): HighlightResult | undefined
}
