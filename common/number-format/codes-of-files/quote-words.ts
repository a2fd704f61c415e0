const parts = /"[^"]*"?|\\.|[_*].|\[[^\]]*\]|general|am\/pm|a\/p|(?<word>[a-z]+)/gis
const placeholder = /[0#?]/
/** No part of a date or a number begins with these, and the engine stops at them. */
const strange = /[CFI-LN-RT-XZn]/

/** Scripts write "0.0,K", "0 EUR" and "yyyy-mm-ddThh:mm:ss", with bare letters that mean nothing but themselves. */
export function quoteWords(code: string): string {
  if (!strange.test(code)) return code
  const hasNumber = placeholder.test(code.replace(parts, ''))
  return code.replace(parts, (part, word?: string) => {
    if (word === undefined || !strange.test(word)) return part
    const moment = word.replace(/^(d+)T(h+)$/i, '$1\\T$2').replace(/^(s+)Z$/i, '$1\\Z')
    // A word alone may be another language's "General".
    return moment === word && hasNumber ? `"${word}"` : moment
  })
}
