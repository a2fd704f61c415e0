import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Slice } from '#office/model/nodes/slice.ts'
import { ReplaceError } from '#office/model/positions/doc-engine-error.ts'

export class StepSuccess {
  readonly succ = true
  readonly doc: RootNode
  /** absent: the comments didn't change */
  commentStore?: CommentStore

  constructor(doc: RootNode, commentStore?: CommentStore) {
    this.doc = doc
    if (commentStore) this.commentStore = commentStore
  }

  // Apps know it by all three names.

  get comments(): CommentStore | undefined {
    return this.commentStore
  }

  get comment_store(): CommentStore | undefined {
    return this.commentStore
  }

  set comment_store(commentStore: CommentStore | undefined) {
    this.commentStore = commentStore
  }
}

class StepFailure {
  readonly succ = false
  readonly reason: string

  constructor(reason: string) {
    this.reason = reason
  }

  /** Apps know it by both names. */
  get failed(): string {
    return this.reason
  }
}

/** What came of applying a step: the state after it, or why there is none. */
export type StepResult = StepSuccess | StepFailure

export const StepResult = {
  ok(doc: RootNode, commentStore?: CommentStore): StepSuccess {
    return new StepSuccess(doc, commentStore)
  },

  fail(reason: string): StepFailure {
    return new StepFailure(reason)
  },

  fromReplace(doc: RootNode, from: number, to: number, slice?: Slice): StepResult {
    return StepResult.fromReplaceFunc(() => doc.replace(from, to, slice))
  },

  /** Content that the model refuses makes a failure; any other error is the caller's. */
  fromReplaceFunc(replace: () => RootNode, receiver?: unknown): StepResult {
    try {
      return StepResult.ok(replace.call(receiver))
    } catch (error) {
      if (error instanceof ReplaceError) return StepResult.fail(error.message)
      throw error
    }
  },
} as const
