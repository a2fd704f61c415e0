/*
 * Turns each wish to change a comment into a step that carries the id of the current user, and
 * gives it to `step`, which applies it at once and throws when it fails. The user is held in
 * `userInfo`, so it has to be set before the first change, or steps are made under id 0. Methods
 * that name an existing comment look it up before they build a step. Each successful step puts its
 * result's store in `commentStore`, where the next lookup reads.
 */
import type { CommentJson } from '#office/model/comments/comment.ts'
import {
  CreateCommentStep,
  CreateReplyStep,
  EditCommentTextStep,
  EditReplyTextStep,
  RemoveCommentStep,
  RemoveReplyStep,
  ReopenCommentStep,
  ResolveCommentStep,
} from '../comments/comment-steps.ts'
import type { StepOptions } from './step-options.ts'
import { Transform } from './transform.ts'

export interface UserInfo {
  readonly id: number
  readonly name?: string
}

/** A comment to be made; whose it is and when it was made follows from the making. */
export type NewComment = Partial<CommentJson>

/**
 * A transform of a user, who comments. What the store's rules forbid is thrown as they word it, and so is a comment that isn't
 * there: `getCommentById(id, true)` sees to that.
 */
export class CommentTransform extends Transform {
  userInfo: UserInfo = { id: 0 }

  getUserId(): number {
    return this.userInfo.id
  }

  getUserName(): string | undefined {
    return this.userInfo.name
  }

  getUserInfo(): UserInfo {
    return this.userInfo
  }

  setUserInfo(info: UserInfo): void {
    this.userInfo = info
  }

  /**
   * A name that comes with the comment wins over the user's own, but the id is the current user's
   * in either case.
   */
  createComment(comment: NewComment, options?: StepOptions): this {
    const record = { ...comment, authorName: comment.authorName ?? this.getUserName() }
    return this.step(CreateCommentStep.create(this.getUserId(), record), options)
  }

  removeComment(id: string, options?: StepOptions): this {
    this.commentStore.getCommentById(id, true)
    return this.step(RemoveCommentStep.create(this.getUserId(), { target: id }), options)
  }

  clearComments(options?: StepOptions): this {
    // The ids are asked for once, before the first removal. Each removal is a step of its own.
    for (const id of this.commentStore.getAllCommentIds()) this.removeComment(id, options)
    return this
  }

  setCommentResolved(id: string, resolved: boolean, options?: StepOptions): this {
    const comment = this.commentStore.getCommentById(id, true)
    // A comment that is already in the wanted state gets no step: resolving twice adds one step,
    // not two. An unknown id has thrown by then.
    if (resolved ? comment.isResolved : comment.isOpened) return this
    const Step = resolved ? ResolveCommentStep : ReopenCommentStep
    const operation = { target: id, authorName: this.getUserName() }
    return this.step(Step.create(this.getUserId(), operation), options)
  }

  resolveComment(id: string, options?: StepOptions): this {
    return this.setCommentResolved(id, true, options)
  }

  reopenComment(id: string, options?: StepOptions): this {
    return this.setCommentResolved(id, false, options)
  }

  createReply(id: string, text: string, options?: StepOptions): this {
    this.commentStore.getCommentById(id, true)
    const operation = { target: id, authorName: this.getUserName(), text }
    return this.step(CreateReplyStep.create(this.getUserId(), operation), options)
  }

  removeReply(id: string, replyIndex: number, options?: StepOptions): this {
    this.commentStore.getCommentById(id, true)
    // Just the comment is looked up here. `replyIndex` goes into the step unchecked, and `step`
    // throws if that fails.
    const operation = { target: id, replyIndex }
    return this.step(RemoveReplyStep.create(this.getUserId(), operation), options)
  }

  editCommentText(id: string, text: string, options?: StepOptions): this {
    this.commentStore.getCommentById(id, true)
    const operation = { target: id, text }
    return this.step(EditCommentTextStep.create(this.getUserId(), operation), options)
  }

  editReplyText(id: string, replyIndex: number, text: string, options?: StepOptions): this {
    this.commentStore.getCommentById(id, true)
    const operation = { target: id, replyIndex, text }
    return this.step(EditReplyTextStep.create(this.getUserId(), operation), options)
  }
}
