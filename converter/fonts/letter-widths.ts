import { cssFont, measuringContext } from '#common/measuring-context.ts'

/** How wide a letter is, in terms of its font's size, where nothing can be measured. */
const usualLetter = 0.47

/** The code points up to here are those of most texts. */
const firstRare = 0x250

/**
 * The px of single letters in one font. Words made of them are right but for a hair, and a long text is measured in no
 * time: whole words take a phone seconds.
 */
export class LetterWidths {
  readonly #font: string
  readonly #px: number
  /** by code point; 0 until somebody asks */
  readonly #frequent = new Float32Array(firstRare)
  readonly #rare = new Map<number, number>()

  constructor(name: string, px: number, isBold: boolean) {
    this.#font = `${isBold ? 'bold ' : ''}${cssFont(px, name)}`
    this.#px = px
  }

  of(code: number): number {
    const known = code < firstRare ? this.#frequent[code] : this.#rare.get(code)
    if (known) return known
    const width = this.#measure(code)
    if (code < firstRare) this.#frequent[code] = width
    else this.#rare.set(code, width)
    return width
  }

  /** px of a text in one line */
  ofText(text: string): number {
    let width = 0
    for (let at = 0; at < text.length; at++) {
      const code = text.codePointAt(at)!
      if (code > 0xffff) at++
      width += this.of(code)
    }
    return width
  }

  #measure(code: number): number {
    const context = measuringContext()
    if (!context) return usualLetter * this.#px
    context.font = this.#font
    return context.measureText(String.fromCodePoint(code)).width
  }
}
