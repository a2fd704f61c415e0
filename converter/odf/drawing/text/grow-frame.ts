import type { XmlElement } from '../../../xml/xml-element.ts'
import type { Properties } from '../../odf-styles.ts'
import type { Place } from '../place.ts'
import { textHeight } from './shrink-text.ts'

/** Lines are so many sizes of their text high: in the usual fonts, and in those that need more room. */
const [lowLine, highLine] = [1.15, 1.22]
/** Texts that are as high as their frame may seem a little higher here. */
const tolerance = 1.03

/** How much of its growth a frame takes from above: its text stays where it is. */
const shareAbove: ReadonlyMap<string | undefined, number> = new Map([
  ['middle', 0.5],
  ['bottom', 1],
])

/**
 * A frame that grows with its text was saved as high as its author's fonts made it: others may need more.
 * `body` is `p:txBody`.
 */
export function growFrame(place: Place, body: XmlElement, properties: Properties): Place {
  const isSeen = ['draw:stroke', 'draw:fill'].some(
    name => (properties.get(name) ?? 'none') !== 'none',
  )
  if (!isSeen || place.turn || properties.get('draw:auto-grow-height') !== 'true') return place
  if (textHeight(body, place, lowLine) <= place.height * tolerance) return place
  const height = textHeight(body, place, highLine)
  const above = shareAbove.get(properties.get('draw:textarea-vertical-align')) ?? 0
  return { ...place, y: place.y - (height - place.height) * above, height }
}
