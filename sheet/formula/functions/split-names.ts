/** The names in a text that has white space between them */
export function splitNames(text: string): string[] {
  return text.trim().split(/\s+/)
}
