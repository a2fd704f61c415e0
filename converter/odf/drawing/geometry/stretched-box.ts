import type { XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'
import type { ViewBox } from './outline-path.ts'

/**
 * Some outlines aren't distorted in a long shape (`draw:path-stretchpoint-x`, `-y`): only their middle gets longer, as
 * the shaft of an arrow does, and the head stays as it is. For these the box grows along the longer side, until it has
 * the proportions of the shape's place.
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

/** Moves a coordinate at the right or lower end of the written box to that end of the stretched one. */
export function moveToEnd(
  value: number,
  axis: 'x' | 'y',
  { written, stretched }: { readonly written: ViewBox; readonly stretched: ViewBox },
): number {
  const [from, side] = axis === 'x' ? (['left', 'width'] as const) : (['top', 'height'] as const)
  return value === written[from] + written[side] ? stretched[from] + stretched[side] : value
}
