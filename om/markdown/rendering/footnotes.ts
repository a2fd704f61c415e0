/** Footnotes stand as they are written: `[^1]: Smith, 2024`. */
const footnote = String.raw` {0,3}\[\^[^\]\s]+\]:`

/** The parser's rule for definitions of links (`[name]: address`), without footnotes, which look alike. */
export const withoutFootnotes = (rule: RegExp): RegExp =>
  new RegExp(`^(?!${footnote})${rule.source}`, rule.flags)

const lineBreak = new RegExp(String.raw`\n(?=${footnote})`, 'g')

/** Has footnotes that follow each other begin lines of their own. */
export const breakFootnotes = (html: string): string => html.replace(lineBreak, '$&<br>')
