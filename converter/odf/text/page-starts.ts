import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** Notes that a page began here when the file was saved. */
export const pageStart = makeElement('w:r', {}, [makeElement('w:lastRenderedPageBreak')])

/** Where the author saw pages begin between the blocks of a text: the next paragraph says so, as tables can't. */
export class PageStarts {
  /** The next paragraph has to note that a page begins there. */
  #isNext = false

  add(): void {
    this.#isNext = true
  }

  /** What the next paragraph has to say. A page that it begins `byBreak` needs a note of that, too. */
  take(byBreak: boolean): XmlElement[] {
    const isNoted = this.#isNext
    this.#isNext = false
    return [...(byBreak ? [pageStart] : []), ...(isNoted ? [pageStart] : [])]
  }
}
