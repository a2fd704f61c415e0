import type { CommentEdit, ReplyJson } from '../../model/control/comments/comment-controller.ts'
import type { SheetCommentJson } from '../../model/workbook/sheet-comment.ts'
import type { CommandMap, CommandRecord } from './command-map.ts'

/*
 * Commands with "local" in their names are what a person does here: id, time and state come when they run. The
 * others carry a whole comment, and apply it as it is.
 */

export function createCreateCommentCommand(
  author: number,
  config: CommandMap['create_comment_local']['config'],
): CommandRecord {
  return { cmd: 'create_comment_local', author, config }
}

export function createReplyCommentCommand(
  author: number,
  config: CommandMap['reply_comment_local']['config'],
): CommandRecord {
  return { cmd: 'reply_comment_local', author, config }
}

export function createCommentStatusCommand(
  author: number,
  threadId: string,
  authorName: string | undefined,
  reopen: boolean,
): CommandRecord {
  const cmd = reopen ? 'reopen_comment_local' : 'resolve_comment_local'
  return { cmd, author, threadId, authorName }
}

/** Null in place of a text removes the thread or the reply. */
export function createEditCommentCommand(
  author: number,
  threadId: string,
  replyId: string,
  text: string | null,
): CommandRecord {
  return { cmd: 'edit_comment_local', author, threadId, replyId, text }
}

export function createCreateJsonCommentCommand(json: SheetCommentJson): CommandRecord {
  return { cmd: 'create_comment', json }
}

export function createReplyJsonCommentCommand(json: ReplyJson): CommandRecord {
  return { cmd: 'reply_comment', json }
}

export function createOpenJsonCommentCommand(json: ReplyJson): CommandRecord {
  return { cmd: 'reopen_comment', json }
}

export function createResolveJsonCommentCommand(json: ReplyJson): CommandRecord {
  return { cmd: 'resolve_comment', json }
}

export function createEditJsonCommentCommand(json: CommentEdit): CommandRecord {
  return { cmd: 'edit_comment', json }
}

export function createPasteCommentCommand(jsonArray: readonly SheetCommentJson[]): CommandRecord {
  return { cmd: 'paste_comment', jsonArray }
}

export function createClearCommentCommand(jsonArray: readonly SheetCommentJson[]): CommandRecord {
  return { cmd: 'clear_comment', jsonArray }
}
