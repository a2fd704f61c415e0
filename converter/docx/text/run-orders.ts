import { rightToLeftLetter } from '#common/text/characters/right-to-left-letters.ts'
import { hasHebrew } from '../../fonts/hebrew-font.ts'
import type { RunOrder } from '../../text-order.ts'
import type { RunFormat } from './run-format.ts'

/** Languages in which "10-20" are two numbers, of which the first stands at the right. */
const partingLanguages = /^(?:ar|fa)\b/i

/** Languages in Arabic letters that write numbers like others. */
const otherLanguages = /^(?:ckb|ku|pa|ps|sd|ug|ur)\b/i

/** How the runs of a text put their signs in order. */
export class RunOrders {
  readonly #language: string
  /** The last letters that ran to the left were Hebrew ones; undefined as long as there were none. */
  #isHebrew: boolean | undefined

  /** `language` is that of all text from right to left that names none. */
  constructor(language = '') {
    this.#language = language
  }

  of(text: string, { runsLeft, complexLanguage }: RunFormat): RunOrder {
    if (!runsLeft) return { runsLeft }
    if (rightToLeftLetter.test(text)) this.#isHebrew = hasHebrew(text)
    const partsNumbers = /[-+/]/.test(text) && this.#isArabic(complexLanguage)
    return { runsLeft, partsNumbers }
  }

  /**
   * Where the run names no language, the latest letters decide: Hebrew ones aren't Arabic, and all others are, unless the
   * document's language is another one in such letters. Before the first letters, the document's language alone counts.
   */
  #isArabic(language: string | undefined): boolean {
    if (language) return partingLanguages.test(language)
    if (this.#isHebrew === undefined) return partingLanguages.test(this.#language)
    return !this.#isHebrew && !otherLanguages.test(this.#language)
  }
}
