/** In these languages i and ı are two letters, each with its own capital. */
const dotsCapitals = /^(?:tr|az)\b/i

/** A text in capitals, as people write them in this language ("tr-TR"). */
export function inCapitals(text: string, language = ''): string {
  return dotsCapitals.test(language) ? text.toLocaleUpperCase('tr') : text.toUpperCase()
}

/** By the number of the language, without that of its country */
const dottedLanguages: ReadonlyMap<number, string> = new Map([
  [0x1f, 'tr'],
  [0x2c, 'az'],
])

/** A language that older files know by its number, as far as capitals depend on it. */
export const languageOfNumber = (number: number): string =>
  dottedLanguages.get(number & 0x3ff) ?? 'en'
