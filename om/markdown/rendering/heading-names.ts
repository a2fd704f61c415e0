import type { Token, Tokens } from 'marked'

/** Many programs write the name for links, and other settings, behind a heading: `{#summary .unnumbered}` or `{-}` */
const settings = /\{(?:#([^\s{}]+)|\.[a-z]|-(?=\}))[^{}]*\}\s*$/i

/** The name that a file gives a heading, and the heading's words without it. */
export function readHeadingName({ tokens }: Tokens.Heading): {
  readonly name?: string | undefined
  readonly tokens: Token[]
} {
  const last = tokens.at(-1)
  const found = last?.type === 'text' && settings.exec(last.text)
  if (!found) return { tokens }
  const text = last.text.slice(0, found.index).trimEnd()
  return { name: found[1], tokens: [...tokens.slice(0, -1), { ...last, text }] }
}
