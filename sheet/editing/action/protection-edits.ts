/*
 * Builds the records that create, change or remove a protection rule, once the context has checked
 * them. Creating and changing share one check; removing has a stricter one and asks the person.
 */
import { ProtectionResult } from '../../model/control/protection/protection-result.ts'
import type { RuleJson, RuleProps } from '../../model/workbook/access.ts'
import { Message } from '../../model/workbook/message.ts'
import { createId } from '../../shared/create-id.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createCreateRuleCommand,
  createRemoveRuleCommand,
  createUpdateRuleCommand,
} from '../commands/workbook-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'

async function demandRule(context: EditContext, record: CommandRecord): Promise<Records> {
  await context.demandAllowed([await context.checkRule(record)])
  return [record]
}

/**
 * The id is made before the check, so the record that is checked is the very one that is returned.
 */
export const buildNewRule = (context: EditContext, rule: Omit<RuleJson, 'ruleId'>) =>
  demandRule(context, createCreateRuleCommand({ ...rule, ruleId: createId() }))

export const buildChangedRule = (context: EditContext, ruleId: string, props: Partial<RuleProps>) =>
  demandRule(context, createUpdateRuleCommand(ruleId, props))

/** Whoever is only warned may not take the warning away. */
export async function buildNoRule(context: EditContext, ruleId: string): Promise<Records> {
  const record = createRemoveRuleCommand(ruleId)
  // Any result but `NOTHING` refuses, and it does so before the question is asked.
  demand((await context.checkRule(record)) === ProtectionResult.NOTHING)
  await context.confirm(Message.PROTECTION_DELETE)
  return [record]
}
