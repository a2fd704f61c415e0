import { emuFromPx } from '../../../drawing/units.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import type { Properties } from '../../properties.ts'
import type { Place } from '../place.ts'
import { readWritten, roomIn, setWritten } from './written-text.ts'

/** Lines are whole px high, so that texts as high as their frame may seem a little higher. */
const tolerance = 0.03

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
  // Nobody sees how high a frame is that has neither a line nor a filling.
  const isSeen = ['draw:stroke', 'draw:fill'].some(
    name => (properties.get(name) ?? 'none') !== 'none',
  )
  if (!isSeen || place.turn || properties.get('draw:auto-grow-height') !== 'true') return place
  const settings = childElement(body, 'a:bodyPr')?.attributes
  const room = roomIn(body, place)
  if (!room || settings?.vert || Number(settings?.numCol ?? 1) > 1) return place
  const width = settings?.wrap === 'none' ? Number.POSITIVE_INFINITY : room.width
  const missing = setWritten(readWritten(body), width).height - room.height
  if (missing <= tolerance * room.height) return place
  const growth = emuFromPx(missing)
  const above = shareAbove.get(properties.get('draw:textarea-vertical-align')) ?? 0
  return { ...place, y: place.y - growth * above, height: place.height + growth }
}
