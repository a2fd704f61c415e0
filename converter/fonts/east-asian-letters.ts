/** Splitting a text at it gives other letters and East Asian ones in turns. */
export const eastAsianLetters =
  /([\u1100-\u11ff\u2e80-\ua4cf\uac00-\ud7ff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]+)/

export function isMostlyEastAsian(text: string): boolean {
  if (!eastAsianLetters.test(text)) return false
  const others = text.split(eastAsianLetters).filter((_, index) => index % 2 === 0)
  return others.join('').length * 2 < text.length
}
