import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { AffordableFigure } from '../affordable-figure.ts'
import { isLineOutline } from '../figure.ts'
import { arrowOutline } from './arrow-outline.ts'

/** A line with heads as a shape that consists of them; undefined for anything else. */
export function toArrowShape(figure: AffordableFigure): AffordableFigure | undefined {
  const { outline, box, line, fill } = figure
  if (!line || (line.start === 'none' && line.end === 'none')) return undefined
  const definition = isLineOutline(outline) || !fill ? arrowOutline(outline, box, line) : undefined
  if (!definition) return undefined
  const { color, opacity } = line
  return { ...figure, fill: { color, opacity }, outline: { type: customGeometryType, definition } }
}
