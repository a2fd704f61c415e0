import { iterateGraphemes, plainLetters } from '#common/text/graphemes.ts'

/** Nobody sees these, and browsers add no spacing to them. */
export const unseen = /[\u00ad\u200b-\u200f\u2060\ufeff]/

export function countLetters(text: string): number {
  if (plainLetters.test(text) && !unseen.test(text)) return text.length
  let count = 0
  for (const { index } of iterateGraphemes(text)) if (!unseen.test(text[index]!)) count++
  return count
}
