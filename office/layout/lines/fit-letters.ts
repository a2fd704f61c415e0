import type { CanvasTextStyle } from '#common/text/measuring/text-ruler.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'

/** Draws the text of an element as wide as it was measured. */
export function fitLetters(element: Element, text: string, style: CanvasTextStyle): void {
  const ruler = pageMeasures.getRuler()
  ruler?.setStyle(style)
  const spacing = ruler?.findSpacing(text)
  const drawn = firstDescendant(element)?.parentElement
  if (drawn && spacing !== undefined) drawn.style.letterSpacing = `${spacing}px`
}
