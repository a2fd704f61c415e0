/** Letters of dates in formats, by what English ones have for them. */
const languages: readonly Readonly<Record<string, string>>[] = [
  { д: 'd', м: 'm', г: 'y', ч: 'h', с: 's' },
  // German, French, Italian, Spanish or Portuguese, Dutch, Polish
  { t: 'd', j: 'y' },
  { j: 'd', a: 'y' },
  { g: 'd', a: 'y' },
  { a: 'y' },
  { j: 'y' },
  { r: 'y' },
]

/** At most a year of two digits stands last, so that "jj/mm" is no German one. */
const englishDate = /^ *(?:(?:yyyy|d{1,4}|m{1,4}|hh?|ss?)(?:[ .,:/-]+|$))+(?:yy)?$/i

/**
 * Programs read the formats of TEXT in the language of whoever uses them, which no file names: "TT.MM.JJJJ" is
 * "dd.mm.yyyy". Other formats stay as they are.
 */
export function toEnglishDate(format: string): string {
  if (englishDate.test(format)) return format
  const letters = format.toLowerCase()
  const spelled = languages
    .map(language => letters.replace(/\p{L}/gu, letter => language[letter] ?? letter))
    .find(one => englishDate.test(one) && /[dm]/.test(one) && /[.,:/ -]/.test(one))
  return spelled ?? format
}
