import { BoundedCache } from '#common/bounded-cache.ts'
import { pxFromPt } from '#common/css-units.ts'
import { cssFamilies } from '#common/fonts/css-families.ts'
import { measuringContext } from '#common/measuring-context.ts'
import { usualFont } from '#common/text/engine-measures.ts'

/** How wide a letter is, in terms of its font's size, where nothing can be measured. */
const usualLetter = 0.47

/** The code points up to here are those of most texts. */
const firstRare = 0x250

/** Letters of these scripts, from Hebrew to Sinhala, are joined or stand on each other: alone they are half as wide again. */
const firstShaped = 0x590
const endOfShaped = 0xe00
/** Words of such letters that are measured. Further ones are taken letter by letter, as measuring takes time. */
const mostWords = 1000

/** px. Letters of other sizes are wider or narrower in proportion. The browser has fonts of this size ready before there is a file. */
const measuredSize = pxFromPt(usualFont.size)

/** Files have the same few fonts in many sizes and colours. */
const knownFonts = new BoundedCache<string, LetterShares>(200)

/**
 * The px of single letters in one font. Words made of them are right but for a hair, and a long text is measured in no
 * time: whole words take a phone seconds.
 */
export class LetterWidths {
  readonly #shares: LetterShares
  readonly #px: number

  constructor(name: string, px: number, isBold: boolean) {
    const font = `${isBold ? 'bold ' : ''}${usualFont.size}pt ${cssFamilies(name)}`
    let shares = knownFonts.get(font)
    if (!shares) {
      shares = new LetterShares(font)
      knownFonts.set(font, shares)
    }
    this.#shares = shares
    this.#px = px
  }

  of(code: number): number {
    return this.#shares.of(code) * this.#px
  }

  /** px of a text in one line */
  ofText(text: string): number {
    let width = 0
    for (let at = 0; at < text.length; at++) {
      const code = text.codePointAt(at)!
      if (isShaped(code)) {
        const from = at
        while (isShaped(text.charCodeAt(at + 1))) at++
        width += this.#shares.ofWord(text.slice(from, at + 1))
        continue
      }
      if (code > 0xffff) at++
      width += this.#shares.of(code)
    }
    return width * this.#px
  }
}

const isShaped = (code: number): boolean => code >= firstShaped && code < endOfShaped

/** How wide letters are in terms of their font's size. */
class LetterShares {
  readonly #font: string
  /** by code point; negative until somebody asks */
  readonly #frequent = new Float32Array(firstRare).fill(-1)
  readonly #rare = new Map<number, number>()
  readonly #words = new Map<string, number>()

  constructor(font: string) {
    this.#font = font
  }

  of(code: number): number {
    const known = code < firstRare ? this.#frequent[code] : this.#rare.get(code)
    if (known !== undefined && known >= 0) return known
    const width = this.#measure(String.fromCodePoint(code))
    if (code < firstRare) this.#frequent[code] = width
    else this.#rare.set(code, width)
    return width
  }

  /** Of a word whose letters have other shapes alone */
  ofWord(word: string): number {
    let width = this.#words.get(word)
    if (width === undefined) {
      if (this.#words.size >= mostWords) {
        return [...word].reduce((sum, letter) => sum + this.of(letter.codePointAt(0)!), 0)
      }
      width = this.#measure(word)
      this.#words.set(word, width)
    }
    return width
  }

  #measure(text: string): number {
    const context = measuringContext()
    if (!context) return usualLetter * Array.from(text).length
    context.font = this.#font
    return context.measureText(text).width / measuredSize
  }
}
