import { type RunOrder, rightToLeftLetter } from '../../text-order.ts'
import type { RunFormat } from './run-format.ts'

const hebrewLetter = /[\u0590-\u05ff\ufb1d-\ufb4f]/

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
    if (rightToLeftLetter.test(text)) this.#isHebrew = hebrewLetter.test(text)
    const partsNumbers = /[-+/]/.test(text) && this.#isArabic(complexLanguage)
    return { runsLeft, partsNumbers }
  }

  /**
   * Where the run names no language, the latest letters decide: Hebrew ones aren't Arabic, and all others are, unless the
   * document's language is another one in such letters. Before the first letters, the document's language alone counts.
   */
  #isArabic(language: string | undefined): boolean {
    if (language) return /^(?:ar|fa)\b/i.test(language)
    if (this.#isHebrew === undefined) return /^(?:ar|fa)\b/i.test(this.#language)
    return !this.#isHebrew && !otherLanguages.test(this.#language)
  }
}
