/** A quoted field whose next quotes have a backslash before them, and neither end the field nor are doubled. */
const escaped = /(?:^|[,;\t|\r\n])"[^"]*\\"(?! *(?:[,;\t|\r\n"]|$))/

/** Databases and scripts write quotes within fields as `\"`. Gives them doubled, as all others write them. */
export function doubleEscapedQuotes(text: string): string {
  if (!text.includes('\\"') || !escaped.test(text)) return text
  return text.replace(/\\[\\"]/g, found => (found === '\\"' ? '""' : found))
}
