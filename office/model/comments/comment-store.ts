import mitt, { type Emitter, type Handler } from 'mitt'
import { type CommentFields, commentStatus, type TextEdit } from './base-comment.ts'
import { Comment, type CommentJson, type ReplyFields, type ReplyTarget } from './comment.ts'

/**
 * Without inherited members, so that any id from a file is a plain key. Its order is that of the store:
 * ids that are whole numbers ascending, then the others as they were first added.
 */
export type CommentMap<C extends Comment = Comment> = Readonly<Record<string, C>>

/** Each id with the comment's JSON after the change; null for one that was deleted. */
export type CommentChanges = readonly (readonly [id: string, json: CommentJson | null])[]

export type CommentEvents = { readonly commentChanged: CommentChanges }

/** Names the comment that an operation is about. */
export interface CommentTarget {
  readonly target: string
}

/**
 * The comments of a document. A store never changes: an operation checks that its user may do this,
 * gives a new store and has the old one announce the change.
 */
export class CommentStore<C extends Comment = Comment> {
  readonly comments: CommentMap<C>
  /** shared with all copies */
  readonly events: Emitter<CommentEvents> = mitt<CommentEvents>()

  constructor(comments: CommentMap<C> = Object.create(null)) {
    this.comments = comments
  }

  /** A later comment takes the place of an earlier one with its id. */
  static fromJSON(list?: readonly CommentJson[] | null): CommentStore {
    return new this(this.readComments(list))
  }

  protected static readComments(list?: readonly CommentJson[] | null): CommentMap {
    const comments: Record<string, Comment> = Object.create(null)
    for (const json of list ?? []) comments[json.id] = this.createComment(json)
    return comments
  }

  /** Makes a comment of the class that this kind of store holds. */
  static createComment(json: CommentJson): Comment {
    return Comment.fromJSON(json)
  }

  on<E extends keyof CommentEvents>(event: E, handler: Handler<CommentEvents[E]>): void {
    this.events.on(event, handler)
  }

  off<E extends keyof CommentEvents>(event: E, handler?: Handler<CommentEvents[E]>): void {
    this.events.off(event, handler)
  }

  emit<E extends keyof CommentEvents>(event: E, value: CommentEvents[E]): void {
    this.events.emit(event, value)
  }

  getCommentById(id: string, required: true): C
  getCommentById(id: string, required?: boolean): C | undefined
  getCommentById(id: string, required = false): C | undefined {
    const comment = this.comments[id]
    if (!comment && required) throw new Error(`Comment id: "${id}" Not Found`)
    return comment
  }

  /** Apps know it by both names. */
  getBy(id: string, required: true): C
  getBy(id: string, required?: boolean): C | undefined
  getBy(id: string, required?: boolean): C | undefined {
    return this.getCommentById(id, required)
  }

  getComments(): CommentMap<C> {
    return this.comments
  }

  getAllCommentIds(): string[] {
    return Object.keys(this.comments)
  }

  getAllCommentValues(): C[] {
    return Object.values(this.comments)
  }

  getCommentCount(): number {
    return this.getAllCommentIds().length
  }

  /** A result of true ends the walk. */
  forEach(
    visit: (comment: C, id: string, comments: CommentMap<C>) => unknown,
    receiver?: unknown,
  ): void {
    const { comments } = this
    for (const [id, comment] of Object.entries(comments)) {
      if (visit.call(receiver, comment, id, comments) === true) return
    }
  }

  /** The store that an operation changes and gives. A workbook's store (`SheetCommentStore`) gives itself. */
  copy(): this {
    return this.with({ comments: Object.assign(Object.create(null), this.comments) })
  }

  /**
   * The same store with other values in some fields. It is made without the constructor, which may ask
   * for more; so subclasses can't have members that start with "#".
   */
  protected with(changes: object): this {
    return Object.assign(Object.create(Object.getPrototypeOf(this)), this, changes)
  }

  setComment(comment: C): this {
    const changed = this.copy()
    const comments: Record<string, C> = changed.comments
    comments[comment.id] = comment
    this.emit('commentChanged', [[comment.id, comment.toJSON()]])
    return changed
  }

  deleteComment(id: string): this {
    const changed = this.copy()
    const comments: Record<string, C> = changed.comments
    delete comments[id]
    this.emit('commentChanged', [[id, null]])
    return changed
  }

  /** `restored`: a removed comment comes back, which may be resolved. */
  createComment(operator: number, json: CommentJson & { readonly restored?: boolean }): this {
    if (this.getCommentById(json.id)) {
      throw new Error(`Comment id "${json.id}" already exists in store`)
    }
    if (operator !== json.author) throw new Error('Can only create comment by yourself')
    const comment = (this.constructor as typeof CommentStore).createComment(json) as C
    if (comment.isDiscussion && !comment.isOpened && !json.restored) {
      throw new Error('Can only create open status discussion.')
    }
    return this.setComment(comment)
  }

  removeComment(operator: number, { target }: CommentTarget): this {
    if (!this.getCommentById(target, true).isAuthor(operator)) {
      throw new Error('Can only remove comment created by self')
    }
    return this.deleteComment(target)
  }

  /** With `replyIndex`, a removed reply comes back to its place. */
  reply(
    _operator: number,
    { target, replyIndex, ...fields }: CommentTarget & CommentFields & Partial<ReplyTarget>,
  ): this {
    const comment = this.getCommentById(target, true)
    return this.setComment(
      replyIndex === undefined ? comment.reply(fields) : comment.putReplyBack(replyIndex, fields),
    )
  }

  removeReply(operator: number, { target, replyIndex }: CommentTarget & ReplyTarget): this {
    const comment = this.getCommentById(target, true)
    const reply = comment.getReply(replyIndex)
    if (!reply.isAuthor(operator)) {
      throw new Error(
        `No permission to remove reply in reply \`${reply.id}\` of comment \`${target}\` by uid ${operator}.`,
      )
    }
    return this.setComment(comment.removeReply({ replyIndex }))
  }

  resolve(_operator: number, { target, ...fields }: CommentTarget & ReplyFields): this {
    return this.setComment(this.getCommentById(target, true).resolve(fields))
  }

  reopen(_operator: number, { target, ...fields }: CommentTarget & ReplyFields): this {
    return this.setComment(this.getCommentById(target, true).reopen(fields))
  }

  editCommentText(operator: number, { target, ...edit }: CommentTarget & TextEdit): this {
    const comment = this.getCommentById(target, true)
    if (!comment.isOpened) {
      throw new Error(`Unable to edit comment text in a resolved comment \`${target}\`.`)
    }
    if (!comment.isAuthor(operator)) {
      throw new Error(
        `No permission to edit comment text in comment \`${target}\` by uid ${operator}.`,
      )
    }
    return this.setComment(comment.editText(edit))
  }

  editReplyText(
    operator: number,
    { target, ...edit }: CommentTarget & ReplyTarget & TextEdit,
  ): this {
    const comment = this.getCommentById(target, true)
    if (!comment.isOpened) {
      throw new Error(`Unable to edit reply text in a resolved comment \`${target}\`.`)
    }
    const reply = comment.getReply(edit.replyIndex)
    const place = `reply \`${reply.id}\` of comment \`${target}\``
    const isMarker = reply.status === commentStatus.reopened && !reply.text
    if (reply.isResolved || isMarker) {
      throw new Error(`Unable to edit reply text in a resolved/reopened ${place}.`)
    }
    if (!reply.isAuthor(operator)) {
      throw new Error(`No permission to edit reply text in ${place} by uid ${operator}.`)
    }
    return this.setComment(comment.editReplyText(edit))
  }

  toJSON(): CommentJson[] {
    return this.getAllCommentValues().map(comment => comment.toJSON())
  }
}
