import { noFill } from '../../drawing/color/no-paint.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from './drawing-parts.ts'
import { presetGeometry } from './geometry/preset-geometry.ts'
import { type Place, transformElement } from './place.ts'
import { makeNames } from './shape-names.ts'

/** What holds a chart or table (`content`) in the place of its frame. */
export function makeGraphicFrame(
  frame: XmlElement,
  place: Place,
  content: XmlElement,
  parts: DrawingParts,
): XmlElement {
  return makeElement('p:graphicFrame', {}, [
    makeNames('p:nvGraphicFramePr', frame, parts),
    transformElement(place, 'p:xfrm'),
    makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [content])]),
  ])
}

/** A box in the place of a frame, of which nothing is seen but its text. */
export function makeTextFrame(
  frame: XmlElement,
  place: Place,
  text: readonly XmlElement[],
  parts: DrawingParts,
): XmlElement {
  return makeElement('p:sp', {}, [
    makeNames('p:nvSpPr', frame, parts),
    makeElement('p:spPr', {}, [transformElement(place), presetGeometry('rect'), noFill]),
    ...text,
  ])
}
