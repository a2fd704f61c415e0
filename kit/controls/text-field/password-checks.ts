export interface PasswordRule {
  readonly text: string
  /** Without it the rule never counts as met. */
  readonly check?: (password: string | number) => unknown
}

export interface PasswordStrength {
  /** "weak", "medium" and "strong" have a look of their own. */
  readonly strength: string
  readonly strengthText: string
}

export type StrengthChecker = (
  password: string | number,
) => PasswordStrength | Promise<PasswordStrength>

/** Whether each rule is met. A check that fails leaves its rule as it was. */
export async function checkPasswordRules(
  rules: readonly PasswordRule[],
  password: string | number,
  before: readonly boolean[],
): Promise<boolean[]> {
  const results = await Promise.allSettled(rules.map(async rule => rule.check?.(password)))
  return results.map((result, i) =>
    result.status === 'fulfilled' ? Boolean(result.value) : (before[i] ?? false),
  )
}
