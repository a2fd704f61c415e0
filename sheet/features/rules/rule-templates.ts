import { quoteFormulaString } from '../../syntax/string-literal.ts'

/** These compare with no text. */
export type BlankOperator = 'containsBlanks' | 'notContainsBlanks'

export type TextOperator =
  | BlankOperator
  | 'containsText'
  | 'notContainsText'
  | 'beginsWith'
  | 'endsWith'
  | 'exactText'
  | 'cellIs'

type TextTemplate = (cell: string, text: string) => string

const textTemplates: ReadonlyMap<string, TextTemplate> = new Map<TextOperator, TextTemplate>([
  ['containsBlanks', cell => `LEN(TRIM(${cell}))=0`],
  ['notContainsBlanks', cell => `LEN(TRIM(${cell}))>0`],
  ['containsText', (cell, text) => `NOT(ISERROR(SEARCH((${text}),(${cell}))))`],
  ['notContainsText', (cell, text) => `ISERROR(SEARCH((${text}),(${cell})))`],
  ['beginsWith', (cell, text) => `LEFT((${cell}),LEN(${text}))=(${text})`],
  ['endsWith', (cell, text) => `RIGHT((${cell}),LEN(${text}))=(${text})`],
  ['exactText', (cell, text) => `EXACT((${cell}), (${text}))`],
  // The text itself: what cells are compared with.
  ['cellIs', (_, text) => text],
])

export function isTextOperator(operator: unknown): operator is TextOperator {
  return typeof operator === 'string' && textTemplates.has(operator)
}

export function isBlankOperator(operator: unknown): operator is BlankOperator {
  return operator === 'containsBlanks' || operator === 'notContainsBlanks'
}

/**
 * The formula that tests a text, empty for an unknown type. `tested` is a cell or a text in quotes, and so is `operand`,
 * which may also be a mere number.
 */
export function buildTextRuleFormula(type: string, tested: string, operand: unknown): string {
  // A number is looked for by its digits.
  const text = typeof operand === 'number' ? quoteFormulaString(String(operand)) : operand
  return textTemplates.get(type)?.(tested, String(text ?? '')) ?? ''
}
