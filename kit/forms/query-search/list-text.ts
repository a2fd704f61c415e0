/** Several values in one: [a, b]. A comma without a blank after it is part of an item. */
export const MULTIPLE_OPEN_BRACKET = '['
export const MULTIPLE_CLOSE_BRACKET = ']'
/** Misspelt, but hosts know it by this name. */
export const MULTIPLE_DELIMETER = ', '
export const MULTIPLE_BRACKET_PATTERN = /^\[(.*)\]$/s

/** A delimiter between quotes is part of its item: ["Lovelace, Ada", Grace]. */
export function splitListText(text: string): readonly string[] {
  const items: string[] = []
  let isQuoted = false
  for (const part of MULTIPLE_BRACKET_PATTERN.exec(text)?.[1]?.split(MULTIPLE_DELIMETER) ?? []) {
    if (isQuoted) items.push(items.pop() + MULTIPLE_DELIMETER + part)
    else items.push(part)
    const quotes = part.split('"').length - 1
    if (quotes % 2 === 1) isQuoted = !isQuoted
  }
  return items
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
