// biome-ignore-all lint/complexity/noThisInStatic: a subclass makes stores of its own kind

import { commentStatus } from '#office/model/comments/base-comment.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import { type CommentMap, CommentStore } from '#office/model/comments/comment-store.ts'
import { SheetComment, type SheetCommentJson } from './sheet-comment.ts'

/** The comments of all sheets. Unlike a document's store it changes itself, for a workbook keeps it. */
export class SheetCommentStore extends CommentStore<SheetComment> {
  /** A damaged comment is left out: it is no reason not to show the workbook. */
  static override fromJSON(list?: readonly SheetCommentJson[] | null): SheetCommentStore {
    const readable = (list ?? []).filter(json => typeof json?.status === 'number')
    return new this(this.readComments(readable) as CommentMap<SheetComment>)
  }

  static override createComment(json: CommentJson): SheetComment {
    return SheetComment.fromJSON(json) as SheetComment
  }

  override copy(): this {
    return this
  }

  filterBySheet(sheetId: string, openOnly = false): SheetComment[] {
    return this.getAllCommentValues().filter(
      comment =>
        comment.sheetId === sheetId && (!openOnly || comment.status === commentStatus.open),
    )
  }

  getStateJSON(): { comments: CommentJson[] } {
    return { comments: this.toJSON() }
  }
}
