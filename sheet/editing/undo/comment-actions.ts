import type { ReplyJson } from '../../model/control/comments/comment-controller.ts'
import type { SheetCommentJson } from '../../model/workbook/sheet-comment.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createClearCommentCommand,
  createCreateJsonCommentCommand,
  createEditCommentCommand,
  createEditJsonCommentCommand,
  createOpenJsonCommentCommand,
  createPasteCommentCommand,
  createReplyJsonCommentCommand,
  createResolveJsonCommentCommand,
} from '../commands/comment-commands.ts'
import { defineAction } from './define-action.ts'
import { notQueued, refuseUndo } from './final-actions.ts'

export const CreateCommentAction = defineAction('CreateCommentAction', {
  traits: notQueued,
  // Named by its own id, and not by that of a reply, the comment itself goes.
  undo: ({ author, id }: SheetCommentJson) =>
    createEditCommentCommand(Number(author), id, id, null),
  redo: json => createCreateJsonCommentCommand(json),
})

export const ReplyCommentAction = defineAction('ReplyCommentAction', {
  traits: notQueued,
  undo: ({ author, id = '', target }: ReplyJson) =>
    createEditCommentCommand(author, target, id, null),
  redo: json => createReplyJsonCommentCommand(json),
})

const finalComment = <Json>(name: string, redo: (json: Json) => CommandRecord) =>
  defineAction(name, { traits: notQueued, undo: (_json: Json) => refuseUndo(), redo })

export const ReopenCommentAction = finalComment('ReopenCommentAction', createOpenJsonCommentCommand)
export const ResolveCommentAction = finalComment(
  'ResolveCommentAction',
  createResolveJsonCommentCommand,
)
export const EditCommentAction = finalComment('EditCommentAction', createEditJsonCommentCommand)

export const PasteCommentAction = defineAction('PasteCommentAction', {
  undo: (comments: readonly SheetCommentJson[]) => createClearCommentCommand(comments),
  redo: comments => createPasteCommentCommand(comments),
})

export const ClearCommentAction = defineAction('ClearCommentAction', {
  undo: (comments: readonly SheetCommentJson[]) => createPasteCommentCommand(comments),
  redo: comments => createClearCommentCommand(comments),
})
