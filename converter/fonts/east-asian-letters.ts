/** Splitting a text at it gives other letters and East Asian ones in turns. */
export const eastAsianLetters =
  /([\u1100-\u11ff\u2e80-\ua4cf\uac00-\ud7ff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]+)/

/** Names and numbers of so many letters belong to the East Asian text around them. */
const longestName = 12

export interface Stretch {
  readonly text: string
  readonly isEastAsian: boolean
}

/** East Asian text and longer stretches of other letters. */
export function stretchesOf(text: string): readonly Stretch[] {
  if (!eastAsianLetters.test(text)) return [{ text, isEastAsian: false }]
  const stretches: Stretch[] = []
  for (const [index, part] of text.split(eastAsianLetters).entries()) {
    const isEastAsian = index % 2 === 1 || part.length <= longestName
    const last = stretches.at(-1)
    if (last?.isEastAsian === isEastAsian) {
      stretches[stretches.length - 1] = { text: last.text + part, isEastAsian }
    } else if (part) stretches.push({ text: part, isEastAsian })
  }
  return stretches
}
