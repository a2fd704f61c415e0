import { pxOf } from '#common/css-units.ts'
import { readCssFont } from '#common/fonts/css-font.ts'
import { smallCapitals } from '#common/text/engine-measures.ts'
import type { CanvasTextStyle } from '#common/text/measuring/canvas-text-style.ts'
import { countLetters } from '#common/text/measuring/count-letters.ts'
import { findSpacing, type TextSpacing } from '#common/text/measuring/text-spacing.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'

/** A text whose letters stand as far apart as it takes to be as wide as it was measured. */
export interface FittedText {
  readonly text: string
  readonly style: CanvasTextStyle
  readonly element: HTMLElement
  readonly spacing: TextSpacing
}

/** Draws the text of an element as wide as it was measured. `isInTitle` says whether its whole line is a title. */
export function fitLetters(
  element: Element,
  text: string,
  style: CanvasTextStyle,
  isInTitle?: boolean,
): FittedText | undefined {
  const ruler = pageMeasures.getRuler()
  ruler?.setStyle(style)
  const spacing = ruler && findSpacing(ruler, text, isInTitle)
  const drawn = firstDescendant(element)?.parentElement
  if (!drawn || !spacing) return undefined
  drawn.style.letterSpacing = `${spacing.letters}px`
  drawn.style.wordSpacing = `${spacing.words}px`
  if (spacing.size) drawn.style.fontSize = `${spacing.size}em`
  return { text, style, element: drawn, spacing }
}

/**
 * In small capitals, such as "ANNA" with a larger first A, the letters of each size are a text of their own, which `fitLetters`
 * has spaced by itself. Behind a single letter, all that it lacks in width would be one gap, or have it touch the next letter.
 * So texts that stand side by side share what they lack together.
 */
export function evenOutCapitals(texts: readonly FittedText[]): void {
  for (let first = 0; first < texts.length; ) {
    let end = first + 1
    while (end < texts.length && areInSmallCapitals(texts[end - 1]!, texts[end]!)) end++
    if (end > first + 1) shareSpacing(texts.slice(first, end))
    first = end
  }
}

/** Sizes are rounded, so the ratio of small capitals to the larger ones may differ a little from `smallCapitals`. */
const ratioTolerance = 0.06

function areInSmallCapitals(one: FittedText, next: FittedText): boolean {
  // Small letters aren't small capitals, and letters of scripts without capitals may be joined.
  if (/[\p{Ll}\p{Lo}]/u.test(one.text + next.text)) return false
  const [a, b] = [readCssFont(one.style.font), readCssFont(next.style.font)]
  const ratio = Math.min(a.px, b.px) / Math.max(a.px, b.px)
  const isSameFont = a.families === b.families && a.isBold === b.isBold && a.isItalic === b.isItalic
  return isSameFont && Math.abs(ratio - smallCapitals) < ratioTolerance
}

/** Gives each text its part of the px that all lack together, by the size of its letters. */
function shareSpacing(texts: readonly FittedText[]): void {
  let missing = 0
  /** the sizes of all letters together */
  let sizes = 0
  const sized = texts.map(({ text, style, element, spacing }) => {
    const letters = countLetters(text.replace(/[ \u00a0]/g, ''))
    const { px } = readCssFont(style.font)
    missing += letters * (spacing.letters - style.letterSpacing)
    sizes += letters * px
    return { element, style, spacing, px }
  })
  if (sizes === 0) return
  for (const { element, style, spacing, px } of sized) {
    const letters = style.letterSpacing + (missing * px) / sizes
    element.style.letterSpacing = `${letters}px`
    element.style.wordSpacing = `${spacing.words + spacing.letters - letters}px`
  }
}

/** Adds px between the letters or words of an element, also in texts that have a spacing of their own. */
export function spaceOut(element: HTMLElement, kind: 'letter' | 'word', px: number): void {
  const name = `${kind}-spacing`
  for (const part of [element, ...element.querySelectorAll<HTMLElement>(`[style*="${name}"]`)]) {
    const own = pxOf(part.style.getPropertyValue(name))
    part.style.setProperty(name, `${own + px}px`)
  }
}
