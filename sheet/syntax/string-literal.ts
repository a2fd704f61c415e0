const quotedString = /^"(?:[^"]|"")*"$/

/** The literal that stands for a text, in double quotes. */
export function quoteFormulaString(text: string): string {
  return `"${text.replaceAll('"', '""')}"`
}

/** The text that a literal in double quotes stands for. */
export function extractString(literal: string): string {
  return literal.slice(1, -1).replaceAll('""', '"')
}

/** Whether the whole text is one literal in double quotes, inner quotes being doubled. */
export function isQuotedString(text: string): boolean {
  return quotedString.test(text)
}

export function isUnquotedText(value: unknown): value is string {
  return typeof value === 'string' && value !== '' && !isQuotedString(value)
}
