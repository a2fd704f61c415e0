import type { XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'
import type { ViewBox } from './outline-path.ts'

/**
 * The box of an outline that keeps the proportions of its parts, as the heads of long arrows do: along the longer side
 * of its place (`draw:path-stretchpoint-x`, `-y`) it gets so much more room as the parts aren't to fill.
 */
export function stretchBox(
  box: ViewBox,
  place: Place,
  attributes: XmlElement['attributes'],
): ViewBox {
  const stretches = (side: 'x' | 'y') => Number(attributes[`draw:path-stretchpoint-${side}`]) > 0
  const [across, down] = [place.width / box.width, place.height / box.height]
  if (!(across > 0 && down > 0 && Number.isFinite(across / down))) return box
  if (across > down && stretches('x')) {
    return { ...box, width: Math.round((box.width * across) / down) }
  }
  if (down > across && stretches('y')) {
    return { ...box, height: Math.round((box.height * down) / across) }
  }
  return box
}

/** A coordinate that names the right or lower end of the written box as a number means that of the stretched one. */
export function moveToEnd(value: number, isAcross: boolean, box: ViewBox, stretched: ViewBox) {
  const [from, side] = isAcross ? (['left', 'width'] as const) : (['top', 'height'] as const)
  return value === box[from] + box[side] ? stretched[from] + stretched[side] : value
}
