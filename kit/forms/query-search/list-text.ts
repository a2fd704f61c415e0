/** Several values in one: [a, b]. A comma without a blank after it is part of an item. */
export const MULTIPLE_OPEN_BRACKET = '['
export const MULTIPLE_CLOSE_BRACKET = ']'
/** Misspelt, but hosts know it by this name. */
export const MULTIPLE_DELIMETER = ', '
export const MULTIPLE_BRACKET_PATTERN = /^\[(.*)\]$/s

/**
 * A delimiter is part of an item that begins with a quotation mark: ["Lovelace, Ada", Grace]. Until
 * its second mark is typed, that goes on to the end. Other marks are as any letter: [5", 7"].
 */
export function splitListText(text: string): readonly string[] {
  const list = MULTIPLE_BRACKET_PATTERN.exec(text)?.[1]
  if (list === undefined) return []
  const items: string[] = []
  const quoted = /"[^"]*(?:"(?=, |$)|$)/y
  for (let at = 0; at <= list.length; ) {
    quoted.lastIndex = at
    const end = list.indexOf(MULTIPLE_DELIMETER, at)
    const item = quoted.exec(list)?.[0] ?? list.slice(at, end < 0 ? undefined : end)
    items.push(item)
    at += item.length + MULTIPLE_DELIMETER.length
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
