import { BoundedCache } from '#common/bounded-cache.ts'
import { readCssFont } from '../../fonts/css-font.ts'
import { countLetterChanges } from '../../fonts/letters-of-fonts.ts'
import { countScriptGaps } from '../characters/script-gaps.ts'
import { AuthorLetters, fontWithoutSize } from './author-letters.ts'
import { type CanvasTextStyle, isSameStyle } from './canvas-text-style.ts'
import { countLetters, unseen } from './count-letters.ts'
import { hasSeparateLetters, inOneStroke, withoutLigatures, withPointsApart } from './letter-fit.ts'
import { StyledContext, type TextContext } from './styled-context.ts'
import { type CanvasMetrics, TextMetricsInfo } from './text-metrics-info.ts'

/** Characters. Words come again and again, and longer texts hardly ever. `copyOf` needs it to be 24 at most. */
const longestKept = 24
/** The texts of some hundred pages */
const textsPerStyle = 8192
/** Slides have letters of many sizes, and come back to each. */
const keptStyles = 64

/**
 * How much closer joined letters (`inOneStroke`) are measured, as a share of the font's size. Browsers don't set them
 * closer, but the spaces between words can make up for as much.
 */
const mostCloser = 0.02

/** What was measured in one style */
interface Known {
  readonly style: CanvasTextStyle
  readonly texts: BoundedCache<string, TextMetricsInfo>
  /** by the two code units */
  readonly kernings: Map<number, number>
  /** px by code unit, of letters that stand apart */
  readonly letters: Map<number, number>
  /** of the font's size */
  readonly px: number
  /** Null where the font is drawn as its author's; undefined until something is measured. */
  author?: AuthorLetters | null
  /** by code unit, as `AuthorLetters` keeps them */
  readonly misfits: Map<number, number>
  /** How high letters of this font are; undefined until one is measured. */
  font?: TextMetricsInfo
}

function createKnown(style: CanvasTextStyle): Known {
  return {
    style,
    texts: new BoundedCache(textsPerStyle),
    kernings: new Map(),
    letters: new Map(),
    misfits: new Map(),
    px: readCssFont(style.font).px,
  }
}

/** Canvases know no line heights. Without them, a font has its widths once for all. */
const lineHeight = /^([^"']*) \/ [^ ]+/

/** Measures texts on a canvas context that nobody else changes, and remembers short ones. */
export class TextRuler {
  readonly #context: StyledContext
  readonly #knownByStyle = new BoundedCache<string, Known>(keptStyles)
  readonly #authorLetters = new Map<string, AuthorLetters | null>()
  #changes = countLetterChanges()
  #known: Known
  #style: CanvasTextStyle

  constructor(context: TextContext) {
    this.#context = new StyledContext(context)
    this.#style = this.#context.style
    this.#known = createKnown(this.#style)
  }

  get style(): CanvasTextStyle {
    return this.#style
  }

  setStyle(style: CanvasTextStyle): void {
    const areOthers = this.#changes !== countLetterChanges()
    if (areOthers) this.#forget()
    if (areOthers || !isSameStyle(style, this.#style)) this.#known = this.#findKnown(style)
    this.#style = style
  }

  /** px of the style's font */
  get fontSize(): number {
    return this.#known.px
  }

  /** Whether texts are drawn in another font than their author's, whose letters have other widths. */
  get isStandIn(): boolean {
    return this.#findAuthorLetters() !== null
  }

  /** px of a space as it is drawn, without any spacing */
  get spaceWidth(): number {
    return this.#ask(' ').width
  }

  measure(text: string): TextMetricsInfo {
    if (this.#style.letterFit === 'apart' && text && hasSeparateLetters(text)) {
      return this.#measureLetters(text)
    }
    if (text.length > longestKept) return this.#measureNew(text)
    const { texts } = this.#known
    let metrics = texts.get(text)
    if (!metrics) {
      metrics = this.#measureNew(text)
      texts.set(copyOf(text), metrics)
    }
    return metrics
  }

  /** How much wider two code units are together than each alone: mostly nothing, or less. */
  measureKerning(before: number, after: number): number {
    const { kernings } = this.#known
    const key = before * 0x10000 + after
    let kerning = kernings.get(key)
    if (kerning === undefined) {
      const widthOf = (...units: number[]) => this.measure(String.fromCharCode(...units)).width
      kerning = widthOf(before, after) - widthOf(before) - widthOf(after)
      kernings.set(key, kerning)
    }
    return kerning
  }

  /** No browser's canvas can be told to keep letters apart, but each alone is as wide as on the page. */
  #measureLetters(text: string): TextMetricsInfo {
    const { letters, px, style } = this.#known
    const author = this.#findAuthorLetters()
    let width = 0
    for (let at = 0; at < text.length; at++) {
      const unit = text.charCodeAt(at)
      let letter = letters.get(unit)
      if (letter === undefined) {
        const own = author?.widthOf(unit)
        const spacing = unseen.test(text[at]!) ? 0 : style.letterSpacing
        letter = (own === undefined ? this.#ask(text[at]!).width : own * px) + spacing
        letters.set(unit, letter)
      }
      width += letter
    }
    this.#known.font ??= new TextMetricsInfo(this.#ask(text[0]!))
    const { font } = this.#known
    return new TextMetricsInfo(font, width - font.width)
  }

  #measureNew(text: string): TextMetricsInfo {
    const { style } = this.#known
    const spacing = style.letterSpacing && this.measureSpacing(text)
    const gaps = style.scriptGap && style.scriptGap * countScriptGaps(text)
    // Browsers join no letters that stand further apart or closer than usual.
    const isJoined =
      style.letterFit === 'joined' && !style.letterSpacing && !this.#findAuthorLetters()
    const shown = withPointsApart(isJoined ? text : withoutLigatures(text))
    return new TextMetricsInfo(this.#ask(shown), spacing + gaps + this.measureMisfit(text))
  }

  /** px that the style's spacing adds to the whole text */
  measureSpacing(text: string): number {
    const { style, px } = this.#known
    const least = inOneStroke.test(text) ? -mostCloser * px : Number.NEGATIVE_INFINITY
    return Math.max(style.letterSpacing, least) * countLetters(text)
  }

  /** px that a text is wider in its author's font */
  measureMisfit(text: string): number {
    const author = this.#findAuthorLetters()
    const { misfits, px } = this.#known
    return author ? author.misfitOf(text, this.#measureDrawn, misfits) * px : 0
  }

  #findAuthorLetters(): AuthorLetters | null {
    const known = this.#known
    if (known.author === undefined) {
      const font = fontWithoutSize(known.style.font)
      let letters = this.#authorLetters.get(font)
      if (letters === undefined) {
        letters = AuthorLetters.find(known.style.font, this.#measureDrawn) ?? null
        this.#authorLetters.set(font, letters)
      }
      known.author = letters
    }
    return known.author
  }

  /** in terms of the font's size */
  readonly #measureDrawn = (text: string): number => this.#ask(text).width / this.#known.px

  #ask(text: string): CanvasMetrics {
    return this.#context.measure(text, this.#known.style)
  }

  /** Drops what was measured: a new file may bring the letter widths of fonts that were measured without them. */
  #forget(): void {
    this.#changes = countLetterChanges()
    this.#knownByStyle.clear()
    this.#authorLetters.clear()
  }

  #findKnown(style: CanvasTextStyle): Known {
    const { direction, fontStretch, letterSpacing, scriptGap, letterFit } = style
    const font = style.font.replace(lineHeight, '$1')
    const key = `${direction} ${fontStretch} ${letterSpacing} ${scriptGap} ${letterFit} ${font}`
    let known = this.#knownByStyle.get(key)
    if (!known) {
      known = createKnown({ ...style, font })
      this.#knownByStyle.set(key, known)
    }
    return known
  }
}

/**
 * A text of its own, for the cache. JavaScript engines keep the whole paragraph in memory for a text that was cut from it,
 * unless that has at most 12 characters, as each half here.
 */
const copyOf = (text: string) => text.slice(0, longestKept / 2) + text.slice(longestKept / 2)
