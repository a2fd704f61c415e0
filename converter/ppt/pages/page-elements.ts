/*
 * Turns stored shapes into elements and wraps them, with a background, as the content of a page. A
 * shape or background for which `attempt` gives nothing is left out, and the rest of the page
 * stands.
 */
import { fillElement } from '../../art/paint-elements.ts'
import type { GroupPlace } from '../../art/place-element.ts'
import type { Shape } from '../../art/shape.ts'
import { attempt } from '../../attempt.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { PageSource } from '../page-source.ts'
import { paintSource } from '../shapes/paint-source.ts'
import { shapeElement } from '../shapes/shape-element.ts'

/** The shapes that can be read, back to front. */
export function shapeElements(
  shapes: readonly Shape[],
  source: PageSource,
  group?: GroupPlace,
): XmlElement[] {
  const { budget } = source.deck
  return shapes.flatMap(shape => {
    // Asked again before each shape, as earlier ones may use up the budget; what was converted
    // until then stays.
    if (budget.isSpent) return []
    return attempt('A shape', () => shapeElement(shape, source, group)) ?? []
  })
}

/** `p:cSld`, which slides, layouts and masters have alike. */
export function contentElement(
  background: Shape | undefined,
  shapes: readonly XmlElement[],
  source: PageSource,
): XmlElement {
  const painted = background && source.deck.parents.complete(background)
  const fill = painted && attempt('A background', () => fillElement(painted, paintSource(source)))
  const ground = fill && makeElement('p:bg', {}, [makeElement('p:bgPr', {}, [fill])])
  // The format wants the background ahead of the shape tree.
  return makeElement('p:cSld', {}, [ground, makeElement('p:spTree', {}, shapes)])
}
