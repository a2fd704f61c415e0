import type { Tokens } from 'marked'

/** The "language" of the block of code. The style sheet wraps long lines in it. */
const frontMatterLanguage = 'front-matter'

/** A line of data, such as `title: Report`, with remarks above it. */
const entry = String.raw`(?:#[^\n]*\n)*[\p{L}\p{N}_"'][^\n]*:(?=[ \t\n])`
const opening = new RegExp(String.raw`^(?:[ \t]*\n)*---[ \t]*\n(?=${entry})`, 'u')
/** The closing dashes, or an ordinary text below an empty line: then the dashes above are a line across the page. */
const ending = new RegExp(
  String.raw`\n(?:---[ \t]*(?:\n|$)|[ \t]*\n(?=[ \t]*\S)(?![ \t]+\S|---|${entry}))`,
  'gu',
)

/**
 * The data that many programs keep above a text, between two lines of dashes, as a block of code. By
 * the rules of Markdown alone it would be one huge heading.
 */
export function readFrontMatter(text: string): Tokens.Code | null {
  const start = opening.exec(text)?.[0]
  if (!start) return null
  ending.lastIndex = start.length
  const end = ending.exec(text)
  if (!end?.[0].startsWith('\n---')) return null
  return {
    type: 'code',
    raw: text.slice(0, ending.lastIndex),
    lang: frontMatterLanguage,
    text: text.slice(start.length, end.index),
  }
}
