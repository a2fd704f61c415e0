import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { Properties } from '../properties.ts'
import type { Place } from './place.ts'
import { growFrame } from './text/grow-frame.ts'
import { textPlace } from './text/text-place.ts'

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
  const room = textPlace(place, outlineIn(place))
  const { width, height } = room
  if (width <= 0 || height <= 0) return place
  // Frames grow only where their file says so, other shapes unless it says no.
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
