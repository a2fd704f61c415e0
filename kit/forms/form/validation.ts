import type { RuleItem } from 'async-validator'
import { isList } from '#common/is-list.ts'
import { validationFailed } from './async-validator-error.ts'

/** A rule of the validator, and when it runs. */
export interface FormRule extends RuleItem {
  /**
   * Names of events, of which one text may hold several. A rule without any runs for its form item's
   * default one.
   */
  readonly trigger?: string | readonly string[]
}

export type FormRules = FormRule | readonly FormRule[]

export type ValidateStatus = '' | 'validating' | 'success' | 'error' | 'warning'

export function listOfRules(rules: FormRules | null | undefined): readonly FormRule[] {
  if (!rules) return []
  return isList(rules) ? rules : [rules]
}

/** Whether a rule runs for a trigger. No trigger, or an empty one, asks for every rule. */
export function runsFor(
  rule: FormRule,
  trigger: string | null | undefined,
  defaultTrigger: string,
): boolean {
  const own = rule.trigger ?? defaultTrigger
  const names = typeof own === 'string' ? [own] : own
  return !trigger || names.some(name => name.includes(trigger))
}

/** Fails with the error of the first rule that the value breaks. */
export async function checkRules(
  name: string,
  value: unknown,
  rules: readonly FormRule[],
  blankMessage: string,
): Promise<void> {
  // Many form items, such as that of a password dialog, never have a rule.
  const { default: Schema } = await import('async-validator')
  const schema = new Schema({ [name]: rules.map(({ trigger: _, ...rule }) => rule) })
  schema.messages({ required: blankMessage, whitespace: blankMessage })
  await schema.validate({ [name]: value }, { firstFields: true, suppressWarning: true })
}

/** The message of a failed validation; nothing for any other error. */
export function messageOf(error: unknown): string | undefined {
  // The validator doesn't hand out the class of its errors.
  if (!(error instanceof Error) || !error.message.includes(validationFailed)) {
    return undefined
  }
  const errors: unknown = Reflect.get(error, 'errors')
  const first: unknown = Array.isArray(errors) ? errors[0] : undefined
  if (typeof first !== 'object' || first === null) return undefined
  return String(Reflect.get(first, 'message') ?? '')
}
