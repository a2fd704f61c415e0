/*
 * Builds the records that concern the workbook as a whole. They have no `id` field: rules and
 * links are named by ids of their own, and a defined name by its text together with `scope`. Three
 * small tests at the end tell the records for rules apart.
 */
import type { LinkEntries } from '../../model/control/workbook/workbook-controller.ts'
import type { RuleJson, RuleProps } from '../../model/workbook/access.ts'
import type { CommandRecord } from './command-record.ts'

/* Names, protection and links to other workbooks. */

/** `scope` is a sheet's id; without one the whole workbook has the name. */
export function createCreateDefineCommand(
  name: string,
  value: string,
  scope?: string | null,
): CommandRecord {
  return { cmd: 'create_define', name, value, scope }
}

export function createRemoveDefineCommand(name: string, scope?: string | null): CommandRecord {
  return { cmd: 'remove_define', name, scope }
}

/**
 * `change` needs both of its parts, so a caller who alters just the value repeats the name there.
 */
export function createModifyDefineCommand(
  name: string,
  change: { readonly name: string; readonly value: string },
  scope?: string | null,
): CommandRecord {
  return { cmd: 'modify_define', name, scope, change }
}

export function createCreateRuleCommand(rule: RuleJson): CommandRecord {
  return { cmd: 'create_rule', rule }
}

/**
 * `props` need hold no more than the properties that change.
 */
export function createUpdateRuleCommand(ruleId: string, props: Partial<RuleProps>): CommandRecord {
  return { cmd: 'update_rule', ruleId, props }
}

export function createRemoveRuleCommand(ruleId: string): CommandRecord {
  return { cmd: 'remove_rule', ruleId }
}

/**
 * These tests compare `cmd` with the names written by the three functions above, so a name has to
 * be changed in both places. They return a plain boolean, which does not narrow the record's type.
 */
export const isCreateRuleCommand = ({ cmd }: CommandRecord): boolean => cmd === 'create_rule'
export const isUpdateRuleCommand = ({ cmd }: CommandRecord): boolean => cmd === 'update_rule'
export const isRemoveRuleCommand = ({ cmd }: CommandRecord): boolean => cmd === 'remove_rule'

/** Pairs of a link's id and what is new of it */
export function createUpdateExternalLinksCommand(entry: LinkEntries): CommandRecord {
  return { cmd: 'update_external_links', entry }
}

export function createRemoveExternalLinksCommand(linkIds: readonly string[]): CommandRecord {
  return { cmd: 'remove_external_links', linkIds }
}
