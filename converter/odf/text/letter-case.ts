import { inCapitals, inSmallLetters } from '../../in-capitals.ts'
import type { Properties } from '../properties.ts'

const startsOfWords = /(?<![\p{L}\p{M}\p{N}'’])\p{L}/gu
const endsInWord = /[\p{L}\p{M}\p{N}'’]$/u

/**
 * A paragraph may show its letters small, or begin its words with capitals. Modern files only know capitals throughout, so
 * the letters themselves change.
 */
export class LetterCase {
  /** whether the last text ended within a word: one may go on in the next text */
  #isInWord = false

  /** The text that goes on from here. */
  show(text: string, look: Properties): string {
    const isInWord = this.#isInWord
    if (text !== '') this.#isInWord = endsInWord.test(text)
    const language = look.get('fo:language')
    switch (look.get('fo:text-transform')) {
      case 'lowercase':
        return inSmallLetters(text, language)
      case 'capitalize':
        return text.replace(startsOfWords, (letter, at) =>
          at === 0 && isInWord ? letter : inCapitals(letter, language),
        )
      default:
        return text
    }
  }
}
