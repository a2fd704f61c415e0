/**
 * Turns a named comparison into formula text. Each operand goes in brackets, so its own operators
 * can't bind to the sign: testing A1 against 1=2 with "equal" gives (A1)=(1=2), not A1=1=2.
 */
const signs: ReadonlyMap<string, string> = new Map([
  ['greaterThan', '>'],
  ['greaterThanOrEqual', '>='],
  ['lessThan', '<'],
  ['lessThanOrEqual', '<='],
  ['equal', '='],
  ['notEqual', '<>'],
])

/** Without a known operator the first operand is the whole test. */
export function buildOperatorRuleFormula(
  operator: string | undefined,
  tested: string,
  a: unknown,
  b?: unknown,
): string {
  if (operator === 'between') return `AND((${tested})>=(${a}),(${tested})<=(${b}))`
  if (operator === 'notBetween') return `OR((${tested})<(${a}),(${tested})>(${b}))`
  const sign = signs.get(operator ?? '')
  return sign ? `(${tested})${sign}(${a})` : String(a ?? '')
}
