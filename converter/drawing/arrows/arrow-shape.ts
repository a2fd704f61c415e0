import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import type { AffordableFigure } from '../affordable-figure.ts'
import { isLineOutline, type Line } from '../figure.ts'
import { usualHead } from '../read-line.ts'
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

/** Like `toArrowShape`, but undefined where the heads are those that the engine gives its lines: triangles of the usual size. */
export const toSpecialArrow = (figure: AffordableFigure): AffordableFigure | undefined =>
  hasOwnHeads(figure.line) ? toArrowShape(figure) : undefined

function hasOwnHeads(line: Line | undefined): boolean {
  const ends = [
    [line?.start, line?.startSize],
    [line?.end, line?.endSize],
  ] as const
  return ends.some(([end, size]) => {
    if (!end || end === 'none') return false
    const isUsual = !size || (size.width === usualHead && size.length === usualHead)
    return end !== 'triangle' || !isUsual
  })
}
