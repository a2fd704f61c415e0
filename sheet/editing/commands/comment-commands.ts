import type { CommandRecord } from './command-record.ts'

/*
 * The local ones are what a person does here: id, time and state come when they run. The others carry
 * a whole comment, and apply it as it is.
 */

type Json = Readonly<Record<string, unknown>>

export function createCreateCommentCommand(author: number, config: Json): CommandRecord {
  return { cmd: 'create_comment_local', author, config }
}

export function createReplyCommentCommand(author: number, config: Json): CommandRecord {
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

/** Without a text, the thread or the reply goes. */
export function createEditCommentCommand(
  author: number,
  threadId: string,
  replyId: string,
  text: string | null,
): CommandRecord {
  return { cmd: 'edit_comment_local', author, threadId, replyId, text }
}

const withJson = (cmd: string) => (json: object) => ({ cmd, json })

export const createCreateJsonCommentCommand = withJson('create_comment')
export const createReplyJsonCommentCommand = withJson('reply_comment')
export const createOpenJsonCommentCommand = withJson('reopen_comment')
export const createResolveJsonCommentCommand = withJson('resolve_comment')
export const createEditJsonCommentCommand = withJson('edit_comment')

export function createPasteCommentCommand(jsonArray: readonly object[]): CommandRecord {
  return { cmd: 'paste_comment', jsonArray }
}

export function createClearCommentCommand(jsonArray: readonly object[]): CommandRecord {
  return { cmd: 'clear_comment', jsonArray }
}
