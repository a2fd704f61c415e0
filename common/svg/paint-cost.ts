import { combined } from '../matrix.ts'
import { svgCosts as costs } from '../painting/costs.ts'
import { readMatrix } from './box.ts'
import { type Painter, TooMuch } from './painter.ts'
import { maximalDepth } from './parse-svg.ts'
import { type Surroundings, unknownMatrix } from './surroundings.ts'
import type { SvgElement } from './svg-element.ts'

/** Adds what it takes to paint a share of the whole drawing with the colour, gradients or patterns that hold there. */
export function addPaint(share: number, place: Surroundings, painter: Painter): void {
  painter.add(costs.color * share)
  for (const id of [place.fill, place.stroke]) {
    if (id === undefined) continue
    painter.add(costs.shade * share)
    for (const paint of paintsFrom(id, painter)) {
      if (paint.name === 'pattern') addPattern(paint, share, place, painter)
      else painter.add(paint.children.length * costs.gradientStop * share)
    }
  }
}

/** A gradient or pattern may take over from another one what it lacks, and so may that one. */
function paintsFrom(id: string, painter: Painter): ReadonlySet<SvgElement> {
  const paints = new Set<SvgElement>()
  let paint = painter.elementAt(id)
  while (paint && !paints.has(paint)) {
    paints.add(paint)
    if (paints.size > maximalDepth) throw new TooMuch()
    paint = painter.elementAt(paint.attributes.get('href'))
  }
  return paints
}

/** A pattern becomes a picture first. */
function addPattern(
  pattern: SvgElement,
  share: number,
  place: Surroundings,
  painter: Painter,
): void {
  painter.add(costs.shade * share)
  const own = readMatrix(pattern.attributes.get('patternTransform') ?? '') ?? unknownMatrix
  const matrix = combined(place.matrix, own)
  painter.drawStored(pattern, {
    ...place,
    matrix,
    fill: undefined,
    stroke: undefined,
    markers: [],
  })
}
