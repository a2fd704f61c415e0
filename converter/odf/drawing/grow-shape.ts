import { uprightBox } from '../../drawing/box.ts'
import { readOutline } from '../../drawing/geometry/read-outline.ts'
import { textInsets } from '../../drawing/text-area.ts'
import { emuPerPx, pxFromEmu } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { Properties } from '../odf-styles.ts'
import type { Place } from './place.ts'
import { growFrame } from './text/grow-frame.ts'

/**
 * A shape is high enough for its text, unless its file says that it doesn't grow. How much of it is free for text its
 * outline tells. `body` is `p:txBody`.
 */
export function growShape(
  place: Place,
  body: XmlElement,
  properties: Properties,
  outlineIn: (place: Place) => XmlElement,
): Place {
  if (properties.get('draw:auto-grow-height') === 'false' || !hasWords(body)) return place
  const box = uprightBox(pxFromEmu(place.width), pxFromEmu(place.height))
  const insets = textInsets(box, readOutline(makeElement('p:spPr', {}, [outlineIn(place)]), box))
  const width = place.width - (insets.left + insets.right) * emuPerPx
  const height = place.height - (insets.top + insets.bottom) * emuPerPx
  if (width <= 0 || height <= 0) return place
  const room = { ...place, width, height }
  const grown = growFrame(room, body, new Map(properties).set('draw:auto-grow-height', 'true'))
  const scale = place.height / height
  return {
    ...place,
    y: place.y + (grown.y - room.y) * scale,
    height: place.height + (grown.height - height) * scale,
  }
}

const hasWords = (body: XmlElement): boolean =>
  childrenNamed(body, 'a:p').some(
    paragraph => childElement(paragraph, 'a:r') ?? childElement(paragraph, 'a:fld'),
  )
