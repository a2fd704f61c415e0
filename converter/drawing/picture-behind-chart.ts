import { childElement } from '../xml/xml-element.ts'
import type { ChartPart } from './chart/chart-part.ts'
import { type Box, type Figure, isPicture } from './figure.ts'
import { findFill, readFill } from './read-fill.ts'

/** The engine's charts have colours behind them, but no pictures: a shape shows such a picture. */
export function readPictureBehindChart({ space, source }: ChartPart, box: Box): Figure[] {
  const fill = readFill(findFill(childElement(space, 'c:spPr')), source)
  return isPicture(fill) ? [{ kind: 'shape', box, outline: { type: 'rect' }, fill }] : []
}
