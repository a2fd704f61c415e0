import type { ReplyJson } from '../../model/control/comments/comment-controller.ts'
import type { LinkEntries, RenameTexts } from '../../model/control/workbook/workbook-controller.ts'
import type { RuleJson, RuleProps } from '../../model/workbook/access.ts'
import type { SheetCommentJson } from '../../model/workbook/sheet-comment.ts'
import type { SheetTabJson, WorksheetContent } from '../../model/workbook/snapshot.ts'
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
import {
  createCreateDefineCommand,
  createCreateRuleCommand,
  createModifyDefineCommand,
  createRemoveDefineCommand,
  createRemoveExternalLinksCommand,
  createRemoveRuleCommand,
  createUpdateExternalLinksCommand,
  createUpdateRuleCommand,
} from '../commands/workbook-commands.ts'
import {
  createDeleteWorksheetCommand,
  createRenameWorksheetCommand,
  createReorderWorksheetCommand,
  createSetWorksheetColorCommand,
  createSetWorksheetHiddenCommand,
  createUndeleteWorksheetCommand,
} from '../commands/worksheet-commands.ts'
import { defineAction } from './define-action.ts'

type Scope = string | null | undefined

export const CreateDefinedNameAction = defineAction('CreateDefinedNameAction', {
  undo: (name: string, _value: string, scope: Scope) => createRemoveDefineCommand(name, scope),
  redo: (name, value, scope) => createCreateDefineCommand(name, value, scope),
})

export const RemoveDefinedNameAction = defineAction('RemoveDefinedNameAction', {
  undo: (name: string, value: string, scope: Scope) =>
    createCreateDefineCommand(name, value, scope),
  redo: (name, _value, scope) => createRemoveDefineCommand(name, scope),
})

interface NameChange {
  readonly name: readonly [old: string, now: string]
  readonly value: readonly [old: string, now: string]
  readonly scope?: Scope
}

export const ModifyDefinedNameAction = defineAction('ModifyDefinedNameAction', {
  undo: ({ name, value, scope }: NameChange) =>
    createModifyDefineCommand(name[1], { name: name[0], value: value[0] }, scope),
  redo: ({ name, value, scope }) =>
    createModifyDefineCommand(name[0], { name: name[1], value: value[1] }, scope),
  dump: ({ name, value, scope }) => [{ name, value }, scope],
})

export const CreateRuleAction = defineAction('CreateRuleAction', {
  undo: (rule: RuleJson) => createRemoveRuleCommand(rule.ruleId),
  redo: rule => createCreateRuleCommand(rule),
})

export const RemoveRuleAction = defineAction('RemoveRuleAction', {
  undo: (rule: RuleJson) => createCreateRuleCommand(rule),
  redo: rule => createRemoveRuleCommand(rule.ruleId),
})

export const UpdateRuleAction = defineAction('UpdateRuleAction', {
  undo: (ruleId: string, old: RuleProps, _now: Partial<RuleProps>) =>
    createUpdateRuleCommand(ruleId, old),
  redo: (ruleId, _old, now) => createUpdateRuleCommand(ruleId, now),
})

/** For what people can't undo. An undo that such an action has takes back a command that failed halfway. */
const notQueued = { pushToQueue: false }

function refuseUndo(): never {
  throw new Error('cant undo')
}

function refuseRedo(): never {
  throw new Error('cant redo')
}

/** What other workbooks say can't be taken back. */
export const UpdateExternalLinks = defineAction('UpdateExternalLinks', {
  traits: notQueued,
  undo: (_entry: LinkEntries) => refuseUndo(),
  redo: () => refuseRedo(),
  synced: entry => createUpdateExternalLinksCommand(entry),
})

export const RemoveExternalLinks = defineAction('RemoveExternalLinks', {
  traits: notQueued,
  undo: (_linkIds: readonly string[]) => refuseUndo(),
  redo: () => refuseRedo(),
  synced: linkIds => createRemoveExternalLinksCommand(linkIds),
})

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

type SavedSheet = [
  id: string,
  pos?: number | undefined,
  info?: SheetTabJson | undefined,
  content?: WorksheetContent | undefined,
]

export const DeleteWorksheetAction = defineAction<SavedSheet>('DeleteWorksheetAction', {
  traits: { needLockUI: true },
  undo: (...saved) => createUndeleteWorksheetCommand(...saved),
  redo: id => createDeleteWorksheetCommand(id),
})

export const UndeleteWorksheetAction = defineAction<SavedSheet>('UndeleteWorksheetAction', {
  traits: { needLockUI: true },
  undo: id => createDeleteWorksheetCommand(id),
  redo: (...saved) => createUndeleteWorksheetCommand(...saved),
})

export const SetWorksheetOrderAction = defineAction('SetWorksheetOrderAction', {
  undo: (old: readonly string[], _now: readonly string[]) => createReorderWorksheetCommand(old),
  redo: (_old, now) => createReorderWorksheetCommand(now),
})

const ofSheet = { needInstance: true, needLockUI: true }

type Renaming = [id: string, old: string, now: string, texts?: RenameTexts]

export const RenameWorksheetAction = defineAction<Renaming>('RenameWorksheetAction', {
  traits: ofSheet,
  undo: (id, old, _now, texts) => createRenameWorksheetCommand(id, old, texts?.waiting),
  redo: (id, _old, now, texts) => createRenameWorksheetCommand(id, now, texts?.restored),
})

export const SetWorksheetHiddenAction = defineAction('SetWorksheetHiddenAction', {
  traits: ofSheet,
  undo: (id: string, hidden: boolean) => createSetWorksheetHiddenCommand(id, !hidden),
  redo: (id, hidden) => createSetWorksheetHiddenCommand(id, hidden),
})

export const SetWorksheetColorAction = defineAction('SetWorksheetColorAction', {
  traits: ofSheet,
  undo: (id: string, old: string, _now: string) => createSetWorksheetColorCommand(id, old),
  redo: (id, _old, now) => createSetWorksheetColorCommand(id, now),
})

/**
 * Waits for the server's answer, and never enters the history. Nothing stores it, so it has only the name of its base
 * class.
 */
export const RPCAction = defineAction('Action', {
  undo: (_request: CommandRecord) => refuseUndo(),
  redo: () => refuseRedo(),
  synced: request => request,
  dump: () => {
    throw new Error('RPCAction should not dump')
  },
})
