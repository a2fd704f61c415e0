import { parseCssLength } from '#common/css-units.ts'
import type { CanvasTextStyle } from '#common/text/measuring/text-ruler.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'

/** Draws the text of an element as wide as it was measured. `isInTitle` is for its whole line. */
export function fitLetters(
  element: Element,
  text: string,
  style: CanvasTextStyle,
  isInTitle?: boolean,
): void {
  const ruler = pageMeasures.getRuler()
  ruler?.setStyle(style)
  const spacing = ruler?.findSpacing(text, isInTitle)
  const drawn = firstDescendant(element)?.parentElement
  if (!drawn || !spacing) return
  drawn.style.letterSpacing = `${spacing.letters}px`
  drawn.style.wordSpacing = `${spacing.words}px`
  if (spacing.size) drawn.style.fontSize = `${spacing.size}em`
}

/** Adds px between the letters or words of an element, also in texts that have a spacing of their own. */
export function spaceOut(element: HTMLElement, kind: 'letter' | 'word', px: number): void {
  const name = `${kind}-spacing`
  for (const part of [element, ...element.querySelectorAll<HTMLElement>(`[style*="${name}"]`)]) {
    const own = parseCssLength(part.style.getPropertyValue(name), 'px') || 0
    part.style.setProperty(name, `${own + px}px`)
  }
}
