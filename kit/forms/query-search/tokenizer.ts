export interface QueryToken {
  /** Without the quotes around it */
  readonly text: string
  readonly withQuote: boolean
  /** Of a block that was read back; typed text has none. */
  readonly value?: unknown
}

/** Without what a browser adds to an editable element: blanks that don't break, and line breaks */
export function toTextDecode(text: string): string {
  return text.replaceAll('\u00A0', ' ').replaceAll('\n', '')
}

/** A token without its quotes, and whether it had any. Hosts know the function by this name. */
export function shouldQuote(text: string): QueryToken {
  const withQuote = text.length > 2 && text.startsWith('"') && text.endsWith('"')
  return { text: withQuote ? text.slice(1, -1) : text, withQuote }
}

/**
 * Cuts a text into words and the runs of blanks between them, which are tokens, too. Blanks between
 * quotes or in a list belong to their word.
 */
export function parseTokens(text: string): QueryToken[] {
  const tokens: string[] = []
  const open: string[] = []
  let isBlankRun = false
  for (const character of text) {
    const top = open.at(-1)
    if (character === '"' && top === undefined) open.push('"')
    else if (character === '"' && top === '"') open.pop()
    else if (character === '[' && top !== '"') open.push('[')
    else if (character === ']' && top === '[') open.pop()

    const isBlank = character === ' ' && open.length === 0
    const current = tokens.length - 1
    if (current >= 0 && isBlank === isBlankRun) tokens[current] += character
    else tokens.push(character)
    isBlankRun = isBlank
  }
  return tokens.map(shouldQuote)
}
