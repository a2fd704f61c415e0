import {
  BaseComment,
  type BaseCommentJson,
  type CommentFields,
  commentStatus,
  type TextEdit,
} from './base-comment.ts'

export class CommentReply extends BaseComment {
  static override fromJSON(json: CommentFields): CommentReply {
    return new this(json)
  }

  /** The reply marks that the comment was reopened, or did so by answering it. */
  get isReopened(): boolean {
    return this.status === commentStatus.reopened
  }
}

export interface CommentRecord extends CommentFields {
  readonly type?: number
  readonly replies?: readonly CommentReply[]
}

/** A comment as documents store it. */
export interface CommentJson extends CommentFields {
  readonly type?: number
  readonly replies?: readonly CommentFields[] | null
}

/** A reply that resolves or reopens a comment, from which its status follows. */
export type ReplyFields = Omit<CommentFields, 'status'>

export interface ReplyTarget {
  readonly replyIndex: number
}

const discussionType = 0
export const suggestionType = 1

/** A remark with the answers to it, or a change that someone suggests. */
export class Comment extends BaseComment {
  readonly type: number
  /** in the order in which they were given */
  readonly replies: readonly CommentReply[]

  constructor(record: CommentRecord) {
    super(record)
    this.type = record.type ?? discussionType
    this.replies = record.replies ?? []
  }

  static override fromJSON(json: CommentJson): Comment {
    const replies = (json.replies ?? []).map(reply => this.createReply(reply))
    return new this({ ...json, replies })
  }

  /** Makes a reply of the class that this kind of comment holds. */
  static createReply(json: CommentFields): CommentReply {
    return CommentReply.fromJSON(json)
  }

  get isDiscussion(): boolean {
    return this.type === discussionType
  }

  get isSuggestion(): boolean {
    return this.type === suggestionType
  }

  getReply(index: number): CommentReply {
    const reply = this.replies[index]
    if (reply) return reply
    throw new Error(`Request #${index}, only ${this.replies.length} replies`)
  }

  /** Answering a resolved comment reopens it, whatever status is given. */
  reply(fields: CommentFields): this {
    const { open, reopened } = commentStatus
    return this.isResolved
      ? this.#withReply({ ...fields, status: reopened }, open)
      : this.#withReply(fields, this.status)
  }

  resolve(fields: ReplyFields): this {
    const { resolved } = commentStatus
    return this.isResolved
      ? this
      : this.#withReply({ ...fields, text: '', status: resolved }, resolved)
  }

  reopen(fields: ReplyFields): this {
    const { open, reopened } = commentStatus
    return this.isOpened ? this : this.#withReply({ ...fields, text: '', status: reopened }, open)
  }

  #withReply(fields: CommentFields, status: number): this {
    const reply = (this.constructor as typeof Comment).createReply(fields)
    return this.copy({ status, replies: [...this.replies, reply] })
  }

  /** Changes nothing but the replies. */
  putReplyBack(replyIndex: number, fields: CommentFields): this {
    const reply = (this.constructor as typeof Comment).createReply(fields)
    return this.copy({ replies: this.replies.toSpliced(replyIndex, 0, reply) })
  }

  removeReply({ replyIndex }: ReplyTarget): this {
    this.getReply(replyIndex)
    return this.copy({ replies: this.replies.toSpliced(replyIndex, 1) })
  }

  editReplyText({ replyIndex, text, lastModified }: ReplyTarget & TextEdit): this {
    const reply = this.getReply(replyIndex).editText({ text, lastModified })
    return this.copy({ replies: this.replies.toSpliced(replyIndex, 1, reply) })
  }

  override toObject(): CommentRecord {
    return { ...super.toJSON(), type: this.type, replies: this.replies }
  }

  override toJSON(): BaseCommentJson & CommentJson {
    return {
      ...super.toJSON(),
      type: this.type,
      replies: this.replies.map(reply => reply.toJSON()),
    }
  }
}
