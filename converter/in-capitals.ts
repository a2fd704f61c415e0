/** In these languages i and ı are two letters, each with its own capital. */
const dotsCapitals = /^(?:tr|az)\b/i

/**
 * A text in capitals, as people write them in this language ("tr-TR"). Office programs keep letters that have no single
 * capital, as ß in "STRAßE".
 */
export function inCapitals(text: string, language = ''): string {
  const write = (part: string) =>
    dotsCapitals.test(language) ? part.toLocaleUpperCase('tr') : part.toUpperCase()
  const capitals = write(text)
  if (capitals.length === text.length) return capitals
  return Array.from(text, letter => {
    const capital = write(letter)
    return capital.length === letter.length ? capital : letter
  }).join('')
}

/** The same for small letters. Files may name a language that there isn't, such as "none". */
export function inSmallLetters(text: string, language = ''): string {
  return dotsCapitals.test(language) ? text.toLocaleLowerCase('tr') : text.toLowerCase()
}

/** Older files have one number for a language and its country. These bits of it are the language. */
export const languageBits = 0x3ff

/** by the number of the language alone */
const dottedLanguages: ReadonlyMap<number, string> = new Map([
  [0x1f, 'tr'],
  [0x2c, 'az'],
])

/** A language that older files know by its number, as far as capitals depend on it. */
export const languageOfNumber = (number: number): string =>
  dottedLanguages.get(number & languageBits) ?? 'en'
