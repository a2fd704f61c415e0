/** A font's name as a CSS string, whatever characters it holds. */
export function quoteFontName(name: string): string {
  const escaped = name.replace(/["\\]/g, '\\$&').replace(/[\n\r\f]/g, ' ')
  return `"${escaped}"`
}
