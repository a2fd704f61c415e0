/** Begins with the first blank: beginning with each takes too long where there are thousands. */
const lineEnd = /(?<![ \t])[ \t]*\r?\n/g

/** A text of several lines in one. */
export const joinLines = (text: string): string => text.replace(lineEnd, ' ')
