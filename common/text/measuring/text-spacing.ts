import { readCssFont } from '../../fonts/css-font.ts'
import { countLetters } from './count-letters.ts'
import { inOneStroke } from './letter-fit.ts'
import type { TextRuler } from './text-ruler.ts'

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

/** Dots that mark a blank in a form, typed as several "…" */
const ellipses = /^(?:…[ \u00a0]?){2,}$/

/**
 * The spacing with which a text in the ruler's style is drawn as wide as it is measured, with spaces as wide as in its author's
 * font. Undefined where the spacing of its style is enough: mostly, only a font that stands in for another one needs more.
 * `isInTitle` says whether the whole line is a title (`isTitle`).
 */
export function findSpacing(
  ruler: TextRuler,
  text: string,
  isInTitle = isTitle(text),
): TextSpacing | undefined {
  const { isStandIn } = ruler
  const { letterSpacing } = ruler.style
  if ((isStandIn || letterSpacing) && inOneStroke.test(text)) return shareAmongSpaces(ruler, text)
  if (!isStandIn) return undefined
  const misfit = ruler.measureMisfit(text)
  const ofSpace = ruler.measureMisfit(' ')
  const spaces = countSpaces(text)
  if (Math.abs(misfit) < leastMisfit && Math.abs(spaces * ofSpace) < leastMisfit) return undefined
  const letters = Math.max(1, countLetters(text) - spaces)
  if (ellipses.test(text)) return findSpacingAt(ruler, text, letters, findEllipsisSize(ruler))
  const size = isInTitle ? findTitleSize(ruler) : 1
  if (size < 1) return findSpacingAt(ruler, text, letters, size)
  const ofLetter = (misfit - spaces * ofSpace) / letters
  return { letters: letterSpacing + ofLetter, words: ofSpace - ofLetter }
}

/**
 * Whether a line is a title in Latin capitals. "A" and "XIV" are none: they stand beside other texts in tables and lists, and
 * have to be as large as these. Titles in Cyrillic or Greek keep their size, too: how wide these capitals are in their author's
 * font is mostly unknown, and where it is known, there is room for them.
 */
export const isTitle = (line: string) =>
  capitals.test(line) && !/\p{Ll}/u.test(line) && !romanNumber.test(line) && !otherWord.test(line)
const capitals = /\p{Lu}{3}/u
/** A single letter is a sign, such as Ω. */
const otherWord = /(?:(?!\p{Script=Latin})\p{Lu}){2}/u
const romanNumber = /^[IVXLC\P{L}]*$/u

/** For words whose letters can't stand apart */
function shareAmongSpaces(ruler: TextRuler, text: string): TextSpacing | undefined {
  const spaces = countSpaces(text)
  const px = ruler.measureSpacing(text) + ruler.measureMisfit(text)
  if (spaces === 0 || Math.abs(px) < leastMisfit) return undefined
  return { letters: 0, words: Math.max(px / spaces, -mostLost * ruler.spaceWidth) }
}

/**
 * Fonts are fitted to small letters, so that capitals may be too wide. The share of their size at which they are drawn is the
 * same for all titles in one font: they look alike, whatever letters they have.
 */
function findTitleSize(ruler: TextRuler): number {
  const width = ruler.measure(usualCapitals).width
  const missing =
    ruler.measureMisfit(usualCapitals) +
    usualCapitals.length * (Math.max(0, ruler.style.letterSpacing) - closest * ruler.fontSize)
  return Math.min(1, Math.max(leastSize, 1 + missing / width))
}

/**
 * The share of their size at which "…" are drawn, to be as wide as in their author's font. Spacing between them instead
 * would break the even row of dots.
 */
function findEllipsisSize(ruler: TextRuler): number {
  const width = ruler.measure('…').width - ruler.style.letterSpacing
  return width / (width - ruler.measureMisfit('…'))
}

/** Like `findSpacing`, for letters that are drawn at this share of their size. */
function findSpacingAt(ruler: TextRuler, text: string, letters: number, size: number): TextSpacing {
  const { style, fontSize } = ruler
  const width = ruler.measure(text).width - ruler.measureSpacing(text)
  const space = ruler.spaceWidth + ruler.measureMisfit(' ')
  // Some devices draw letters in whole px, so that smaller ones aren't in proportion.
  const font = style.font.replace(readCssFont(style.font).size, `${fontSize * size}px`)
  ruler.setStyle({ ...style, font })
  const misfit = width * (1 - size) + ruler.measureMisfit(text)
  const ofSpace = space * (1 - size) + ruler.measureMisfit(' ')
  ruler.setStyle(style)
  const ofLetter = (misfit - countSpaces(text) * ofSpace) / letters
  return { letters: style.letterSpacing + ofLetter, words: ofSpace - ofLetter, size }
}

/** Those that `word-spacing` widens, and browsers stretch in justified lines. */
export const countSpaces = (text: string): number => text.split(/[ \u00a0]/).length - 1
