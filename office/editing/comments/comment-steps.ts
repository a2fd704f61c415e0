import { randomId } from '#common/random-id.ts'
import { type BaseComment, commentStatus } from '#office/model/comments/base-comment.ts'
import {
  type Comment,
  type CommentJson,
  type CommentReply,
  type ReplyTarget,
  suggestionType,
} from '#office/model/comments/comment.ts'
import type { CommentStore, CommentTarget } from '#office/model/comments/comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { Step, StepJson } from '../steps/step.ts'
import { CommentOperatorStep } from './comment-operator-step.ts'

/** What the operations of a comment store are given; `operationProperties` says what each of them takes. */
export type CommentOperation = Partial<
  Omit<CommentJson, 'replies'> & CommentTarget & ReplyTarget & { readonly restored: boolean }
>

type OperationKeys = readonly (keyof CommentOperation)[]

/** The operations of a comment store by which steps change it. */
type OperationName =
  | 'createComment'
  | 'removeComment'
  | 'reply'
  | 'removeReply'
  | 'resolve'
  | 'reopen'
  | 'editCommentText'
  | 'editReplyText'

/**
 * One operation of the comment store with what it is given. What the store's rules forbid is thrown, not
 * a failure of the step.
 */
export abstract class CommentOperationStep extends CommentOperatorStep {
  static operationName: OperationName
  /** The keys that the operation's record has, in their order. */
  static operationProperties: OperationKeys = []

  readonly operation: CommentOperation

  constructor(operator: number, operation: CommentOperation) {
    super(operator)
    this.operation = operation
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    return Reflect.construct(this, [json.operator, json.operation])
  }

  /** The operation must have all keys. Those without a value are then left out of the step. */
  static override create(operator: number, operation: CommentOperation): Step {
    const missing = this.operationProperties.filter(key => !(key in operation))
    if (missing.length > 0) {
      throw new Error(`Operation ${JSON.stringify(operation)} misses keys ${missing.join(',')}`)
    }
    const kept = this.operationProperties
      .map(key => [key, operation[key]] as const)
      .filter(([, value]) => value != null)
    return Reflect.construct(this, [operator, Object.fromEntries(kept)])
  }

  protected override doApply(_doc: RootNode, commentStore: CommentStore): CommentStore {
    const { operationName } = this.constructor as typeof CommentOperationStep
    return Reflect.apply(commentStore[operationName], commentStore, [this.operator, this.operation])
  }

  override map(): Step {
    return this
  }
}

function findComment(store: CommentStore, { target }: CommentOperation): Comment | undefined {
  return target === undefined ? undefined : store.getCommentById(target)
}

function findReply(store: CommentStore, operation: CommentOperation): CommentReply | undefined {
  const { replyIndex } = operation
  return replyIndex === undefined ? undefined : findComment(store, operation)?.replies[replyIndex]
}

const replyProperties: OperationKeys = ['target', 'id', 'author', 'authorName']
const timeProperties: OperationKeys = ['timestamp', 'lastModified']

function createReplyRecord(operator: number, { target, authorName }: CommentOperation) {
  const now = Date.now()
  return {
    target,
    id: `${randomId()}-${now}`,
    author: operator,
    authorName: authorName || undefined,
    timestamp: now,
    lastModified: now,
  }
}

export class CreateCommentStep extends CommentOperationStep {
  static override operationName: OperationName = 'createComment'
  static override operationProperties: OperationKeys = [
    'id',
    'author',
    'authorName',
    'type',
    'status',
    'text',
    ...timeProperties,
  ]

  static override create(operator: number, given: CommentOperation): Step {
    const now = Date.now()
    return super.create(operator, {
      id: given.id ?? randomId(),
      author: operator,
      authorName: given.authorName || undefined,
      type: given.type,
      text: given.text,
      status: given.status ?? commentStatus.open,
      timestamp: given.timestamp ?? now,
      lastModified: now,
    })
  }

  /**
   * Undoing leaves a new discussion where it is, since others may have answered. It only removes suggestions, and comments
   * that undoing a removal had brought back (`restored`).
   */
  protected override doInvert(): Step | null {
    const { id, type, restored } = this.operation
    const canGo = type === suggestionType || restored
    return canGo ? RemoveCommentStep.create(this.operator, { target: id }) : null
  }
}

export class RemoveCommentStep extends CommentOperationStep {
  static override operationName: OperationName = 'removeComment'
  static override operationProperties: OperationKeys = ['target']

  /** The comment comes back as its author's, with all answers. */
  protected override doInvert(_doc: RootNode, commentStore: CommentStore): Step | null {
    const comment = findComment(commentStore, this.operation)
    if (!comment) return null
    return new CreateCommentStep(comment.author, { ...comment.toJSON(), restored: true })
  }
}

export class CreateReplyStep extends CommentOperationStep {
  static override operationName: OperationName = 'reply'
  static override operationProperties: OperationKeys = [
    ...replyProperties,
    'status',
    'text',
    ...timeProperties,
  ]

  static override create(operator: number, given: CommentOperation): Step {
    return super.create(operator, {
      ...createReplyRecord(operator, given),
      status: commentStatus.open,
      text: given.text,
    })
  }

  /** A new answer stays, since others may have read it. One that undoing a removal brought back has an index, and goes. */
  protected override doInvert(): Step | null {
    const { target, replyIndex } = this.operation
    if (replyIndex === undefined) return null
    return RemoveReplyStep.create(this.operator, { target, replyIndex })
  }
}

export class RemoveReplyStep extends CommentOperationStep {
  static override operationName: OperationName = 'removeReply'
  static override operationProperties: OperationKeys = ['target', 'replyIndex']

  protected override doInvert(_doc: RootNode, commentStore: CommentStore): Step | null {
    const reply = findReply(commentStore, this.operation)
    return reply
      ? new CreateReplyStep(reply.author, { ...this.operation, ...reply.toJSON() })
      : null
  }
}

/** Resolves or reopens a comment, and leaves a reply that says so. */
export abstract class CommentStatusStep extends CommentOperationStep {
  static override operationProperties: OperationKeys = [...replyProperties, ...timeProperties]

  static override create(operator: number, given: CommentOperation): Step {
    return super.create(operator, createReplyRecord(operator, given))
  }

  protected abstract createInverse(): Step

  /** As with new discussions and answers, others may have read that a discussion was resolved or reopened: that stays. */
  protected override doInvert(_doc: RootNode, commentStore: CommentStore): Step | null {
    const comment = findComment(commentStore, this.operation)
    return comment && !comment.isDiscussion ? this.createInverse() : null
  }
}

export class ResolveCommentStep extends CommentStatusStep {
  static override operationName: OperationName = 'resolve'

  protected override createInverse(): Step {
    return ReopenCommentStep.create(this.operator, this.operation)
  }
}

export class ReopenCommentStep extends CommentStatusStep {
  static override operationName: OperationName = 'reopen'

  protected override createInverse(): Step {
    return ResolveCommentStep.create(this.operator, this.operation)
  }
}

abstract class EditTextStep extends CommentOperationStep {
  /** The step that brings the old text back; null where there was none, as no edit can make a text empty. */
  protected withTextOf(edited: BaseComment | undefined): Step | null {
    if (!edited?.text) return null
    const { text, lastModified } = edited
    return this.with({ operation: { ...this.operation, text, lastModified } })
  }
}

export class EditCommentTextStep extends EditTextStep {
  static override operationName: OperationName = 'editCommentText'
  static override operationProperties: OperationKeys = ['target', 'text', 'lastModified']

  static override create(operator: number, { target, text }: CommentOperation): Step {
    return super.create(operator, { target, text, lastModified: Date.now() })
  }

  protected override doInvert(_doc: RootNode, commentStore: CommentStore): Step | null {
    return this.withTextOf(findComment(commentStore, this.operation))
  }
}

export class EditReplyTextStep extends EditTextStep {
  static override operationName: OperationName = 'editReplyText'
  static override operationProperties: OperationKeys = [
    'target',
    'replyIndex',
    'text',
    'lastModified',
  ]

  static override create(operator: number, { target, replyIndex, text }: CommentOperation): Step {
    return super.create(operator, { target, replyIndex, text, lastModified: Date.now() })
  }

  protected override doInvert(_doc: RootNode, commentStore: CommentStore): Step | null {
    return this.withTextOf(findReply(commentStore, this.operation))
  }
}

CreateCommentStep.register('createCommentV2')
RemoveCommentStep.register('removeCommentV2')
CreateReplyStep.register('createReplyV2')
RemoveReplyStep.register('removeReplyV2')
ResolveCommentStep.register('resolveCommentV2')
ReopenCommentStep.register('reopenCommentV2')
EditCommentTextStep.register('editCommentV2')
EditReplyTextStep.register('editReplyV2')
