/*
 * Pairs changes to defined names, protection rules and external links with the commands that
 * reverse and repeat them. The `undo` and `redo` of an action take the same recorded arguments, so
 * each ignores what only the other needs. Both just build a command and change nothing themselves.
 * The last three actions stay out of the queue: they refuse undo and redo, and yield a command
 * through `synced` alone.
 */
import type { LinkEntries } from '../../model/control/workbook/workbook-controller.ts'
import type { RuleJson, RuleProps } from '../../model/workbook/access.ts'
import type { CommandRecord } from '../commands/command-record.ts'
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
import { defineAction } from './define-action.ts'
import { notQueued, refuseRedo, refuseUndo } from './final-actions.ts'

type Scope = string | null | undefined

export const CreateDefinedNameAction = defineAction('CreateDefinedNameAction', {
  // The value isn't needed to remove a name, but it is recorded because `redo` has to create the
  // name again.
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
  // After the change the name goes by its new text, so undo must look it up by that. With name
  // ['Tax', 'Duty'], undo addresses 'Duty' and sets 'Tax', while redo addresses 'Tax' and sets
  // 'Duty'.
  undo: ({ name, value, scope }: NameChange) =>
    createModifyDefineCommand(name[1], { name: name[0], value: value[0] }, scope),
  redo: ({ name, value, scope }) =>
    createModifyDefineCommand(name[0], { name: name[1], value: value[1] }, scope),
  // The scope leaves the object and becomes a second entry of its own.
  dump: ({ name, value, scope }) => [{ name, value }, scope],
})

export const CreateRuleAction = defineAction('CreateRuleAction', {
  undo: (rule: RuleJson) => createRemoveRuleCommand(rule.ruleId),
  redo: rule => createCreateRuleCommand(rule),
})

export const RemoveRuleAction = defineAction('RemoveRuleAction', {
  // Takes the whole rule, since its id alone couldn't bring it back.
  undo: (rule: RuleJson) => createCreateRuleCommand(rule),
  redo: rule => createRemoveRuleCommand(rule.ruleId),
})

export const UpdateRuleAction = defineAction('UpdateRuleAction', {
  // `old` holds the full properties and `_now` perhaps a few, so undo restores also those that the
  // change didn't touch.
  undo: (ruleId: string, old: RuleProps, _now: Partial<RuleProps>) =>
    createUpdateRuleCommand(ruleId, old),
  redo: (ruleId, _old, now) => createUpdateRuleCommand(ruleId, now),
})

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
