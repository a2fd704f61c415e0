import { BoundedCache } from '#common/bounded-cache.ts'
import { parseCssLength } from '#common/css-units.ts'
import { iterateGraphemes, plainLetters } from '#common/text/graphemes.ts'
import { type FontStyle, readCssFont, toCssFont } from '../../fonts/css-font.ts'
import { countLearned } from '../../fonts/letters-of-fonts.ts'
import { countScriptGaps, scriptGap } from '../characters/script-gaps.ts'
import { AuthorLetters, fontWithoutSize } from './author-letters.ts'
import {
  hasSeparateLetters,
  type LetterFit,
  withoutLigatures,
  withPointsApart,
} from './letter-fit.ts'
import { TextMetricsInfo } from './text-metrics-info.ts'

/** What a canvas is asked. */
export type TextContext = Pick<
  CanvasRenderingContext2D,
  'direction' | 'font' | 'fontKerning' | 'fontStretch' | 'measureText'
>

export interface TextStyle extends FontStyle {
  readonly direction?: CanvasDirection
  /** px, or a CSS length */
  readonly letterSpacing?: number | string
  /** "joined" when absent */
  readonly letterFit?: LetterFit
  /** words and numbers stand a little apart from the East Asian text around them */
  readonly hasScriptGaps?: boolean
}

/** What a canvas has to know to measure a text. */
export interface CanvasTextStyle {
  readonly direction: CanvasDirection
  readonly font: string
  readonly fontStretch: CanvasFontStretch
  /** px after every letter; not all canvases know it, so it is added to what they measure */
  readonly letterSpacing: number
  /** px between scripts, which no canvas knows */
  readonly scriptGap: number
  readonly letterFit: LetterFit
}

export function toCanvasTextStyle(style?: TextStyle | null): CanvasTextStyle {
  return {
    direction: style?.direction ?? 'ltr',
    font: toCssFont(style),
    fontStretch: (style?.fontStretch || 'normal') as CanvasFontStretch,
    letterSpacing: toPixels(style?.letterSpacing),
    scriptGap: style?.hasScriptGaps ? scriptGap * toPixels(style.fontSize) : 0,
    letterFit: style?.letterFit ?? 'joined',
  }
}

function toPixels(length: number | string | undefined): number {
  if (typeof length === 'number') return length
  return (length && parseCssLength(length, 'px')) || 0
}

/** Characters. Words come again and again, and longer texts hardly ever. `copyOf` needs it to be 24 at most. */
const longestKept = 24
/** The texts of some hundred pages */
const textsPerStyle = 8192
/** Slides have letters of many sizes, and come back to each. */
const keptStyles = 64

/** px that a text has between its letters, and more of them at its spaces */
export interface TextSpacing {
  readonly letters: number
  readonly words: number
  /** The share of the font's size at which capitals are drawn that would touch otherwise */
  readonly size?: number
}

/** px of a whole text: nobody sees less */
const leastMisfit = 0.1
/** How close capitals may stand, as a share of the font's size. Where that isn't enough, they are drawn smaller. */
const closest = -0.02
const leastSize = 0.85
/** About as wide as those of usual titles */
const usualCapitals = 'ETAOINSHRDLCUMG'
/** The share of its width that a space may lose, so that words stay apart */
const mostLost = 0.5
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
  /** The share of their size that titles in capitals are drawn at; undefined until there is one. */
  titleSize?: number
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
  readonly #context: TextContext
  readonly #knownByStyle = new BoundedCache<string, Known>(keptStyles)
  readonly #authorLetters = new Map<string, AuthorLetters | null>()
  #learned = countLearned()
  #known: Known
  #style: CanvasTextStyle
  /** what the context is set to: it follows only when there is something to measure */
  #contextStyle: CanvasTextStyle

  constructor(context: TextContext) {
    this.#context = context
    // Otherwise words are shaped one by one, and stand further from their spaces than on the page.
    context.fontKerning = 'normal'
    const { direction, font, fontStretch } = context
    this.#style = {
      direction,
      font,
      fontStretch,
      letterSpacing: 0,
      scriptGap: 0,
      letterFit: 'joined',
    }
    this.#contextStyle = this.#style
    this.#known = createKnown(this.#style)
  }

  get style(): CanvasTextStyle {
    return this.#style
  }

  setStyle(style: CanvasTextStyle): void {
    const hasLearned = this.#learned !== countLearned()
    if (hasLearned) this.#forget()
    if (hasLearned || !isSameStyle(style, this.#style)) this.#known = this.#findKnown(style)
    this.#style = style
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

  /**
   * The spacing with which a text is drawn as wide as it is measured, with spaces as wide as in its author's font. Undefined
   * where the spacing of its style is enough: mostly, only a font that stands in for another one needs more. `isInTitle` says
   * whether the whole line is a title (`isTitle`).
   */
  findSpacing(text: string, isInTitle = isTitle(text)): TextSpacing | undefined {
    const { style } = this.#known
    const author = this.#findAuthorLetters()
    if ((author || style.letterSpacing) && inOneStroke.test(text))
      return this.#shareAmongSpaces(text)
    if (!author) return undefined
    const misfit = this.measureMisfit(text)
    const ofSpace = this.measureMisfit(' ')
    const spaces = countSpaces(text)
    if (Math.abs(misfit) < leastMisfit && Math.abs(spaces * ofSpace) < leastMisfit) return undefined
    const letters = Math.max(1, countLetters(text) - spaces)
    const ofLetter = (misfit - spaces * ofSpace) / letters
    if (ellipses.test(text)) return this.#findSpacingAt(text, letters, this.#findEllipsisSize())
    const size = isInTitle ? this.#findTitleSize() : 1
    if (size < 1) return this.#findSpacingAt(text, letters, size)
    return { letters: style.letterSpacing + ofLetter, words: ofSpace - ofLetter }
  }

  /**
   * Fonts are fitted to small letters, so that capitals may be too wide. It is the same for all titles in one font: they
   * look alike, whatever letters they have.
   */
  #findTitleSize(): number {
    const known = this.#known
    if (known.titleSize === undefined) {
      const { letterSpacing } = known.style
      const width = this.measure(usualCapitals).width
      const missing =
        this.measureMisfit(usualCapitals) +
        usualCapitals.length * (Math.max(0, letterSpacing) - closest * known.px)
      known.titleSize = Math.min(1, Math.max(leastSize, 1 + missing / width))
    }
    return known.titleSize
  }

  /**
   * The share of their size at which "…" are drawn, to be as wide as in their author's font. Spacing between them instead
   * would break the even row of dots.
   */
  #findEllipsisSize(): number {
    const { letterSpacing } = this.#known.style
    const width = this.measure('…').width - letterSpacing
    return width / (width - this.measureMisfit('…'))
  }

  /** Like `findSpacing`, for letters that are drawn at this share of their size. */
  #findSpacingAt(text: string, letters: number, size: number): TextSpacing {
    const { style, px } = this.#known
    const own = this.#style
    const width = this.measure(text).width - this.#measureSpacing(text)
    const space = this.#ask(' ').width + this.measureMisfit(' ')
    // Some devices draw letters in whole px, so that smaller ones aren't in proportion.
    const font = style.font.replace(readCssFont(style.font).size, `${px * size}px`)
    this.setStyle({ ...style, font })
    const misfit = width * (1 - size) + this.measureMisfit(text)
    const ofSpace = space * (1 - size) + this.measureMisfit(' ')
    this.setStyle(own)
    const ofLetter = (misfit - countSpaces(text) * ofSpace) / letters
    return { letters: style.letterSpacing + ofLetter, words: ofSpace - ofLetter, size }
  }

  /** For words whose letters can't stand apart */
  #shareAmongSpaces(text: string): TextSpacing | undefined {
    const spaces = countSpaces(text)
    const px = this.#measureSpacing(text) + this.measureMisfit(text)
    if (spaces === 0 || Math.abs(px) < leastMisfit) return undefined
    return { letters: 0, words: Math.max(px / spaces, -mostLost * this.#ask(' ').width) }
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
    const spacing = style.letterSpacing && this.#measureSpacing(text)
    const gaps = style.scriptGap && style.scriptGap * countScriptGaps(text)
    // Browsers join no letters that stand further apart or closer than usual.
    const isJoined =
      style.letterFit === 'joined' && !style.letterSpacing && !this.#findAuthorLetters()
    const shown = withPointsApart(isJoined ? text : withoutLigatures(text))
    return new TextMetricsInfo(this.#ask(shown), spacing + gaps + this.measureMisfit(text))
  }

  /** px that the style's spacing adds to the whole text */
  #measureSpacing(text: string): number {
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

  #ask(text: string): TextMetrics {
    const context = this.#context
    const { style } = this.#known
    if (!isSameStyle(style, this.#contextStyle)) {
      context.direction = style.direction
      // Canvases ignore a font that isn't valid, and go on with the one before. So the usual font is set first.
      context.font = toCssFont()
      context.font = style.font
      context.fontStretch = style.fontStretch
    }
    this.#contextStyle = style
    return context.measureText(text)
  }

  /** Drops what was measured: a new file may bring the letter widths of fonts that were measured without them. */
  #forget(): void {
    this.#learned = countLearned()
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

const countSpaces = (text: string) => text.split(/[ \u00a0]/).length - 1

/**
 * Whether a line is a title in capitals. "A" and "XIV" are none: they stand beside other texts in tables and lists, and have to
 * be as large as these.
 */
export const isTitle = (line: string) =>
  capitals.test(line) && !/\p{Ll}/u.test(line) && !romanNumber.test(line)
const capitals = /\p{Lu}{3}/u
const romanNumber = /^[IVXLC\P{L}]*$/u

/** Dots that mark a blank in a form, typed as several "…" */
const ellipses = /^(?:…[ \u00a0]?){2,}$/

/** Letters of Arabic and other scripts that are written in one stroke: browsers keep them so, whatever the spacing. */
const inOneStroke = /[\u0620-\u07ff\u0840-\u08ff\u1800-\u18af\ufb50-\ufdff\ufe70-\ufefc]/
/** Nobody sees these, and browsers add no spacing to them. */
const unseen = /[\u00ad\u200b-\u200f\u2060\ufeff]/

export function countLetters(text: string): number {
  if (plainLetters.test(text) && !unseen.test(text)) return text.length
  let count = 0
  for (const { index } of iterateGraphemes(text)) if (!unseen.test(text[index]!)) count++
  return count
}

function isSameStyle(a: CanvasTextStyle, b: CanvasTextStyle): boolean {
  if (a === b) return true
  return (
    a.font === b.font &&
    a.direction === b.direction &&
    a.fontStretch === b.fontStretch &&
    a.letterSpacing === b.letterSpacing &&
    a.scriptGap === b.scriptGap &&
    a.letterFit === b.letterFit
  )
}
