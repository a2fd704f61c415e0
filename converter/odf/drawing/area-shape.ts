import { angleFromDegrees, shareUnit } from '../../drawing/units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import { presetGeometry } from './geometry/preset-geometry.ts'
import { readShapeGeometry } from './geometry/shape-geometry.ts'
import { makeShape } from './make-shape.ts'
import { withNumberUpright } from './number-upright.ts'
import { type Place, readPlace } from './place.ts'
import type { ShapeSource, WrittenShape } from './shape-source.ts'
import { readShapeStyle } from './shape-style.ts'

/** Writes a shape that is given by its box: a rectangle, an ellipse or one of the many named shapes. */
export function writeArea(element: XmlElement, source: ShapeSource): WrittenShape {
  const geometry = childElement(element, 'draw:enhanced-geometry')
  const upright = withNumberUpright(element, readPlace(element))
  const isMirrored = (axis: string) => geometry?.attributes[`draw:mirror-${axis}`] === 'true'
  const [isAcross, isDown] = [isMirrored('horizontal'), isMirrored('vertical')]
  const place: Place = {
    ...upright,
    // OpenDocument turns a shape first and mirrors it then, modern files the other way round.
    turn: isAcross === isDown ? upright.turn : -upright.turn,
    flipH: isAcross !== Boolean(upright.flipH),
    flipV: isDown !== Boolean(upright.flipV),
  }
  const style = readShapeStyle(element, source.styles, source.ground)
  const outlineIn = (seen: Place) => readAreaOutline(element, geometry, seen)
  const parts = { place, outlineIn, style, source, content: element }
  return { element: makeShape(element, parts), place }
}

function readAreaOutline(
  element: XmlElement,
  geometry: XmlElement | undefined,
  place: Place,
): XmlElement {
  const { name, attributes } = element
  if (name === 'draw:custom-shape') return readShapeGeometry(geometry, place)
  if (name === 'draw:rect' || name === 'draw:caption') {
    const radius = readEmu(attributes['draw:corner-radius'] ?? attributes['svg:rx'])
    return radius ? roundGeometry(radius, place) : presetGeometry('rect')
  }
  const part = ellipseParts.get(attributes['draw:kind'] ?? '')
  if (!part) return presetGeometry('ellipse')
  // Modern files count angles clockwise, as they are seen. OpenDocument counts the other way round, on the circle that is
  // stretched to the ellipse.
  const angle = (side: string) => {
    const turn = ((Number(attributes[`draw:${side}-angle`]) || 0) * Math.PI) / 180
    const seen = Math.atan2(place.height * Math.sin(turn), place.width * Math.cos(turn))
    return angleFromDegrees((360 - (seen * 180) / Math.PI) % 360)
  }
  return presetGeometry(part, { adj1: angle('end'), adj2: angle('start') })
}

const ellipseParts: ReadonlyMap<string, string> = new Map([
  ['section', 'pie'],
  ['cut', 'chord'],
  ['arc', 'arc'],
])

/** A rectangle whose corners have this radius, in EMU. */
export function roundGeometry(radius: number, { width, height }: Place): XmlElement {
  const share = radius / (Math.min(width, height) || 1)
  return presetGeometry('roundRect', { adj: Math.min(0.5, share) * shareUnit })
}
