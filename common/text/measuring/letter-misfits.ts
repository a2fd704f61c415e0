import { readCssFont } from '../../fonts/css-font.ts'
import { type LetterWidths, lettersOf, widthInFont } from '../../fonts/letters-of-fonts.ts'
import { hasSeparateLetters } from './letter-fit.ts'

/** of a font's size: fonts that are made as wide as others round their widths */
const leastMisfit = 0.002

/** How much wider letters are in their author's font than in the one that this device draws them in. */
export class LetterMisfits {
  /** Undefined for a font of which single letters aren't known. */
  readonly #own: LetterWidths | undefined
  readonly #px: number
  readonly #draw: (letter: string) => number
  /** px by code unit */
  readonly #known = new Map<number, number>()

  /** `draw` gives the px that a letter takes as it is drawn. */
  constructor(font: string, draw: (letter: string) => number) {
    this.#own = lettersOf(font)
    this.#px = readCssFont(font).px
    this.#draw = draw
  }

  /** px altogether: 0 where letters join, as these can't stand apart */
  ofText(text: string): number {
    if (!this.#own || !hasSeparateLetters(text)) return 0
    let misfit = 0
    for (let at = 0; at < text.length; at++) misfit += this.of(text.charCodeAt(at))
    return misfit
  }

  of(unit: number): number {
    if (!this.#own) return 0
    let misfit = this.#known.get(unit)
    if (misfit === undefined) {
      misfit = this.#measure(this.#own, unit)
      this.#known.set(unit, misfit)
    }
    return misfit
  }

  #measure(own: LetterWidths, unit: number): number {
    const width = widthInFont(own, unit)
    if (width === undefined) return 0
    const misfit = (width / 1000) * this.#px - this.#draw(String.fromCharCode(unit))
    return Math.abs(misfit) < leastMisfit * this.#px ? 0 : misfit
  }
}
