/** Several values in one: [a, b]. A comma without a blank after it is part of an item. */
export const MULTIPLE_OPEN_BRACKET = '['
export const MULTIPLE_CLOSE_BRACKET = ']'
export const MULTIPLE_DELIMETER = ', '
export const MULTIPLE_BRACKET_PATTERN = /^\[(.*)\]$/s

export function splitListText(text: string): readonly string[] {
  return MULTIPLE_BRACKET_PATTERN.exec(text)?.[1]?.split(MULTIPLE_DELIMETER) ?? []
}

export function joinListText(items: readonly string[], withBrackets = true): string {
  const joined = items.join(MULTIPLE_DELIMETER)
  return withBrackets ? MULTIPLE_OPEN_BRACKET + joined + MULTIPLE_CLOSE_BRACKET : joined
}

/** Without quotes, these characters would end an item. */
export function needToQuoteIt(text: string): boolean {
  return /[ [\]]/.test(text)
}

export function quoteIfNeeded(text: string): string {
  return needToQuoteIt(text) ? `"${text}"` : text
}

export function trimQuote(text: string): string {
  return text.replace(/^"/, '').replace(/"$/, '')
}
