/*
 * Builds the single command that sets whether a comment thread is open, with one curried function
 * behind both resolving and reopening.
 */
import { createCommentStatusCommand } from '../commands/comment-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'

interface CommentThread {
  /** the thread's id */
  readonly target: string
  readonly authorName?: string
}

type EditOfThread = (context: EditContext, author: number, thread: CommentThread) => Records

/**
 * The context goes unused, so no protection is asked about here.
 */
const setOpen =
  (isOpen: boolean): EditOfThread =>
  (_, author, { target, authorName }) => [
    createCommentStatusCommand(author, target, authorName, isOpen),
  ]

export const buildResolved = setOpen(false)
export const buildReopened = setOpen(true)
