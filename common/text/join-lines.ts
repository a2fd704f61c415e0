/**
 * The end of a line, with the blanks before it. A match begins only with the first of them: if each were tried, a row of
 * thousands would take very long.
 */
const lineEnd = /(?<![ \t])[ \t]*\r?\n/g

/** A text of several lines in one. */
export const joinLines = (text: string): string => text.replace(lineEnd, ' ')
