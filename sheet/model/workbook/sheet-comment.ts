/*
 * Ties a comment to one cell of a sheet. The constructor takes the place from the record, and
 * `toObject` and `toJSON` both add it to what the base class gives, so neither form loses the
 * cell.
 */
import { Comment, type CommentJson, type CommentRecord } from '#office/model/comments/comment.ts'

/** Where a comment stands. */
interface CommentPlace {
  readonly sheetId: string
  readonly row: number
  readonly col: number
  /** What the cell showed when the comment was made. */
  readonly cellText?: string
}

export type SheetCommentJson = CommentJson & CommentPlace

/** A remark on a cell, with the answers to it. */
export class SheetComment extends Comment implements CommentPlace {
  readonly sheetId: string
  readonly row: number
  readonly col: number
  readonly cellText: string | undefined

  constructor(record: CommentRecord & CommentPlace) {
    super(record)
    this.sheetId = record.sheetId
    this.row = record.row
    this.col = record.col
    this.cellText = record.cellText
  }

  override toObject(): CommentRecord & CommentPlace {
    return { ...super.toObject(), ...this.#getPlace() }
  }

  override toJSON(): ReturnType<Comment['toJSON']> & CommentPlace {
    return { ...super.toJSON(), ...this.#getPlace() }
  }

  /**
   * Gives -1 where no reply has this id.
   */
  getReplyIndex(replyId: string): number {
    return this.replies.findIndex(reply => reply.id === replyId)
  }

  #getPlace(): CommentPlace {
    const { sheetId, row, col, cellText } = this
    // Only undefined leaves `cellText` out, as spreading `false` adds no key; an empty text is
    // kept.
    return { row, col, sheetId, ...(cellText !== undefined && { cellText }) }
  }
}
