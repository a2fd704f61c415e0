/** What stands for day, month and year in the formats of a language, with the English letter for it. */
const languages: readonly Readonly<Record<string, string>>[] = [
  /* Russian */ { д: 'd', м: 'm', г: 'y', ч: 'h', с: 's' },
  /* German */ { t: 'd', j: 'y' },
  /* French */ { j: 'd', a: 'y' },
  /* Italian */ { g: 'd', a: 'y' },
  /* Spanish and Portuguese */ { a: 'y' },
  /* Dutch */ { j: 'y' },
  /* Polish */ { r: 'y' },
]

/** A year of two digits only stands at the end: "jj/mm" is a French day and month, and no German year. */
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
