/** The text with its first letter, and whatever accents it carries, in upper case. */
export function capitalize(value: unknown): string {
  const text = String(value ?? '')
  const first = /^.\p{M}*/su.exec(text)?.[0] ?? ''
  return first.toUpperCase() + text.slice(first.length)
}
