/** From the left. Signs from the right are put in order one by one. */
const word = /^[^\s\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]*$/
const letter = /[\p{L}\p{N}]/u

/**
 * What stretches of a page read as where the signs that are drawn don't tell, as in `हिन्दी`, which has signs for parts
 * of letters and for several at once.
 */
export class ActualTexts {
  /** of all stretches around the next sign; undefined for those that are read as they are drawn */
  readonly #around: (string | undefined)[] = []
  #isRead = false

  begin(text: string | undefined): void {
    this.#around.push(text || undefined)
    this.#isRead = false
  }

  end(): void {
    this.#around.pop()
  }

  /** Some programs draw a space for what isn't seen, such as the place where a word may be parted. */
  isSpace(): boolean {
    const text = this.#around.at(-1)
    return text === undefined || /\s/.test(text)
  }

  /** The first sign of a stretch stands for all of its text. */
  read(sign: string): string {
    const text = this.#around.at(-1)
    if (text === undefined || !word.test(text) || !letter.test(text)) return sign
    if (this.#isRead) return ''
    this.#isRead = true
    return text
  }
}
