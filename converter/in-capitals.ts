/** In these languages i and ı are two letters, each with its own capital. */
const dotsCapitals = /^(?:tr|az)\b/i

/** A text in capitals, as people write them in this language ("tr-TR"). */
export function inCapitals(text: string, language = ''): string {
  return dotsCapitals.test(language) ? text.toLocaleUpperCase('tr') : text.toUpperCase()
}
