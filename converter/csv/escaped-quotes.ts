/** The beginning of a field such as `"a \"b\" c"`, up to quotes that a backslash keeps from ending it. */
const escaped = /(?:^|[,;\t|\r\n])"[^"]*\\"(?! *(?:[,;\t|\r\n"]|$))/

/** Databases and scripts write quotes within fields as `\"`. Gives them doubled, as all others write them. */
export function doubleEscapedQuotes(text: string): string {
  if (!text.includes('\\"') || !escaped.test(text)) return text
  // `\\` is found, too, so that its second backslash isn't taken for that of quotes behind it.
  return text.replace(/\\[\\"]/g, found => (found === '\\"' ? '""' : found))
}
