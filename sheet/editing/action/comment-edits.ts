import { createCommentStatusCommand } from '../commands/comment-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'

interface CommentThread {
  /** Its id */
  readonly target: string
  readonly authorName?: string
}

type EditOfThread = (context: EditContext, author: number, thread: CommentThread) => Records

export const buildResolved: EditOfThread = (_, author, { target, authorName }) => [
  createCommentStatusCommand(author, target, authorName, false),
]

export const buildReopened: EditOfThread = (_, author, { target, authorName }) => [
  createCommentStatusCommand(author, target, authorName, true),
]
