import { svgCosts as costs } from '../painting/costs.ts'
import { type Box, shareOf, unitBox } from './box.ts'
import { idsIn, isLayer } from './element-styles.ts'
import { filterCallsCost, filterCost, regionOf } from './filter-cost.ts'
import { outlineOf } from './outline.ts'
import type { Painter } from './painter.ts'
import type { Surroundings } from './surroundings.ts'
import { childElements, type SvgElement } from './svg-element.ts'

/** Adds what is done to an element as a whole when it has been drawn. `box` is where that was. */
export function addEffects(
  element: SvgElement,
  place: Surroundings,
  box: Box | undefined,
  painter: Painter,
): void {
  const { attributes, style } = element
  if (attributes.size === 0 && style.size === 0) return
  const share = shareOf(box ?? unitBox)
  const layering = Math.max(1, place.layering)
  const ofStencil = { ...place, markers: [] }
  for (const id of idsIn(element, 'clip-path')) {
    const clip = painter.elementAt(id)
    if (clip) painter.add(clipCost(clip, ofStencil, painter))
  }
  for (const id of idsIn(element, 'mask')) {
    const mask = painter.elementAt(id)
    if (!mask) continue
    painter.add(costs.mask * regionOf(mask, 'maskUnits', share, place) * layering)
    painter.drawStored(mask, ofStencil)
  }
  if (isLayer(element)) painter.add(costs.layer * share * layering)
  const calls = `${attributes.get('filter')} ${style.get('filter')}`
  if (calls.includes('(')) painter.add(filterCallsCost(calls, share, place) * layering)
  for (const id of idsIn(element, 'filter')) {
    const filter = painter.elementAt(id)
    if (filter) painter.add(filterCost(filter, share, place) * layering)
  }
}

/** What it takes to cut by an outline, beside what it takes to draw that, which is added on the way. */
function clipCost(clip: SvgElement, place: Surroundings, painter: Painter): number {
  if (isFrame(clip)) return costs.shape
  // Browsers work out all of an outline, however small the part is that they cut by it.
  const clipped = painter.drawStored(clip, place)
  const isOfText = childElements(clip).some(({ name }) => name === 'text')
  const cost = isOfText ? costs.mask : costs.layer
  return cost * shareOf(clipped ?? unitBox) * Math.max(1, place.layering)
}

/** Whether it cuts to a rectangle, as most programs do with each element. That takes no time. */
function isFrame(clip: SvgElement): boolean {
  const [shape, ...others] = childElements(clip)
  if (!shape || others.length > 0 || idsIn(clip, 'clip-path').length > 0) return false
  if (shape.name === 'circle' || shape.name === 'ellipse') return false
  const corners = outlineOf(shape)?.pointCount ?? 0
  return corners > 0 && corners <= 5 && idsIn(shape, 'clip-path').length === 0
}
