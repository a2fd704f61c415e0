/*
 * Turns a linear gradient's angle back by the shape's own turn and mirroring, in a copy; fills
 * without `a:lin`, or in upright unmirrored places, are returned as they are.
 */
import { fullTurn } from '../../../drawing/box.ts'
import { angleFromDegrees, degreesFromAngle } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'

/** Colours run across the page in the same direction, however a shape is turned or mirrored. */
export function keepDirection(fill: XmlElement, { turn, flipH, flipV }: Place): XmlElement {
  const line = childElement(fill, 'a:lin')
  if (!line || !(turn || flipH || flipV)) return fill
  // The turn is undone before the mirroring: 90 degrees, turned by 90 with flipH, becomes 0, then
  // 180.
  let angle = degreesFromAngle(Number(line.attributes.ang)) - (turn * 180) / Math.PI
  if (flipH) angle = 180 - angle
  if (flipV) angle = -angle
  const ang = angleFromDegrees(fullTurn(angle))
  const own = makeElement('a:lin', { ...line.attributes, ang })
  return { ...fill, children: fill.children.map(child => (child === line ? own : child)) }
}
