import { maxBy } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import type { MarkJson } from '../../document-json.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import type { LetterWidths } from '../../fonts/letter-widths.ts'
import { lettersOf } from '../lines/letters-of.ts'
import type { LineFont, RunFormat } from './run-format.ts'

/** A line ends before the word that doesn't fit: it lacks half a word, on average. */
const lettersLost = 3

/** Letters in another font come in words: fewer for each line leave some lines without any. */
const lettersTogether = 8

/**
 * Letters that have the run's other font in an East Asian text, too, such as Latin and Arabic ones. Signs that both fonts
 * have, such as quotes, aren't among them.
 */
const letterOfOthers = /[\u0020-\u10ff\u1200-\u1fff]/g

/** What a paragraph's letters tell of its lines: about how many they fill, and how high these have to be. */
export class ParagraphLetters {
  /** px of all text that was measured */
  #width = 0
  /** px that all of it takes in one line at most: short texts need no more, and measuring them takes time */
  #mostWidth = 0
  #unmeasured: (readonly [text: string, letters: LetterWidths])[] = []
  /** those that its author set */
  #lineEnds = 0
  /** how many characters stand in each */
  readonly #fonts = new Map<LineFont, number>()
  /** px that texts stand above the line, or below it */
  readonly #raises = new Set<number>()
  #hasScripts = false

  add(text: string, format: RunFormat, marks: readonly MarkJson[]): void {
    const isEastAsian = eastAsianLetters.test(text)
    this.#unmeasured.push([text, lettersOf(format)[isEastAsian ? 'eastAsian' : 'latin']])
    // Hardly a letter is wider than its size.
    this.#mostWidth += text.length * pxFromPt(format.latin.size)
    const others = isEastAsian ? (text.match(letterOfOthers)?.length ?? 0) : text.length
    this.#countLetters(format.latin, others)
    this.#countLetters(format.eastAsian, text.length - others)
    this.#raises.add(format.raise)
    this.#hasScripts ||= marks.some(({ _ }) => _ === 'superscript' || _ === 'subscript')
  }

  /** A font in which nothing is written makes no line higher. */
  #countLetters(font: LineFont, count: number): void {
    if (count > 0) this.#fonts.set(font, (this.#fonts.get(font) ?? 0) + count)
  }

  /** Its author ended a line here. */
  endLine(): void {
    this.#lineEnds++
  }

  /** All of its text stands equally far above the line, or below it. */
  get isRaised(): boolean {
    return this.#raises.size === 1 && !this.#raises.has(0)
  }

  /** px that all of its text takes in one line */
  get width(): number {
    for (const [text, letters] of this.#unmeasured) this.#width += letters.ofText(text)
    this.#unmeasured = []
    return this.#width
  }

  /**
   * What all lines of `width` px get their height from: the highest font of a single line, else the one that most of the
   * text stands in, or a higher one as large that is in about every line. So a list of titles in two scripts has even lines.
   */
  lineFontIn(width: number): LineFont | undefined {
    const main = maxBy([...this.#fonts], ([, count]) => count)?.[0]
    if (!main) return undefined
    const higher = [...this.#fonts].filter(([font]) => font.lineHeight > main.lineHeight)
    // Most texts have one font: finding out how many lines they take costs time.
    if (higher.length === 0) return main
    const lines = this.linesIn(width)
    const least = lettersTogether * (lines - 1)
    const usual = higher.filter(
      ([font, count]) => lines === 1 || (font.size === main.size && count > least),
    )
    return maxBy(usual, ([font]) => font.lineHeight)?.[0] ?? main
  }

  /**
   * pt of the largest letters that fit into a line of `font`: letters of one script may be larger than those of another and
   * need lower lines.
   */
  largestIn({ size, lineHeight }: LineFont): number {
    let largest = size
    for (const other of this.#fonts.keys()) {
      if (other.lineHeight <= lineHeight) largest = Math.max(largest, other.size)
    }
    return largest
  }

  /** Of all that a line may hold, only its raised and lowered letters are drawn smaller than `font`. */
  hasOnlyScriptsBelow({ size }: LineFont): boolean {
    return this.#hasScripts && [...this.#fonts.keys()].every(font => font.size >= size)
  }

  /** How many lines of `width` px the text takes, without finding where each ends. */
  linesIn(width: number): number {
    let letters = 0
    for (const count of this.#fonts.values()) letters += count
    const least = this.#lineEnds + 1
    if (letters === 0 || this.#mostWidth <= width || this.width <= width) return least
    // In narrow columns words are short, or broken.
    const lost = Math.min((lettersLost * this.width) / letters, width / 3)
    return Math.max(least, Math.ceil(this.width / Math.max(width - lost, 1)))
  }
}
