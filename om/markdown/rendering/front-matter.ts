import type { Tokens } from 'marked'

/**
 * The data that many programs keep above a text, between two lines of dashes, as a block of code. By
 * the rules of Markdown alone it would be one huge heading.
 */
export function readFrontMatter(text: string): Tokens.Code | null {
  const opening = /^---[ \t]*\n(?=[\w"'][^\n]*:[ \t\n])/.exec(text)?.[0]
  if (!opening) return null
  // An empty line first: these dashes rule off a text.
  const end = /\n(?:---[ \t]*(?:\n|$)|[ \t]*\n)/g
  end.lastIndex = opening.length
  const closing = end.exec(text)
  if (!closing?.[0].startsWith('\n---')) return null
  return {
    type: 'code',
    raw: text.slice(0, end.lastIndex),
    lang: 'yaml',
    text: text.slice(opening.length, closing.index),
  }
}
