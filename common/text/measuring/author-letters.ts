import { readCssFont } from '../../fonts/css-font.ts'
import { type LetterWidths, lettersOf, widthInFont } from '../../fonts/letters-of-fonts.ts'
import { hasSeparateLetters } from './letter-fit.ts'

/** Gives how wide a text is drawn, in terms of its font's size. */
type MeasureDrawn = (text: string) => number

/**
 * Letters that tell whether a font is drawn with its author's widths. If it is, they differ by rounding alone; if another font
 * stands in for it, some of them differ by more.
 */
const samples = ['aeinorst', 'mMW', 'ilj.']
/** for each letter, as a share of the font's size */
const leastMisfit = 0.002

/** The letters of an author's font that another one stands in for. Widths are in terms of the font's size. */
export class AuthorLetters {
  /** in 1/1000 of the font's size */
  readonly #own: LetterWidths

  private constructor(own: LetterWidths) {
    this.#own = own
  }

  /** Undefined for a font whose widths aren't known, or that is drawn with them. `font` is a CSS font value. */
  static find(font: string, measure: MeasureDrawn): AuthorLetters | undefined {
    const own = lettersOf(font)
    if (!own) return undefined
    const letters = new AuthorLetters(own)
    const isDrawn = samples.every(sample => {
      const misfit = letters.#widthOfAll(sample) - measure(sample)
      return Math.abs(misfit) < leastMisfit * sample.length
    })
    return isDrawn ? undefined : letters
  }

  /** Undefined for a character whose width isn't known. */
  widthOf(unit: number): number | undefined {
    const width = widthInFont(this.#own, unit)
    return width === undefined ? undefined : width / 1000
  }

  /**
   * How much wider a text is in the author's font than it is drawn: the sum over its letters. Those that join others, or
   * aren't known, add nothing. `known` keeps the result for single letters, by code unit.
   */
  misfitOf(text: string, measure: MeasureDrawn, known: Map<number, number>): number {
    let misfit = 0
    for (let at = 0; at < text.length; at++) {
      const unit = text.charCodeAt(at)
      let own = known.get(unit)
      if (own === undefined) {
        const width = hasSeparateLetters(text[at]!) ? this.widthOf(unit) : undefined
        own = width === undefined ? 0 : width - measure(text[at]!)
        known.set(unit, own)
      }
      misfit += own
    }
    return misfit
  }

  #widthOfAll(text: string): number {
    let width = 0
    for (let at = 0; at < text.length; at++) width += this.widthOf(text.charCodeAt(at)) ?? 0
    return width
  }
}

/** Equal for all sizes of one font */
export function fontWithoutSize(font: string): string {
  const { isBold, isItalic, families } = readCssFont(font)
  return `${isBold} ${isItalic} ${families}`
}
