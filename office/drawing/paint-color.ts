const paintColor = /^(?:#[\da-f]{3,8}|(?:rgb|hsl)a?\([\d\s.,%/-]+\)|[a-z]+)$/i

/**
 * Whether a text from a file is a colour and nothing more: `url(…)` would fetch what it names, and a
 * semicolon would add to the style that the colour is written into.
 */
export function isPaintColor(value: unknown): value is string {
  return typeof value === 'string' && paintColor.test(value)
}
