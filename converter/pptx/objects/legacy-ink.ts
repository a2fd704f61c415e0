import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { Figure } from '../../drawing/figure.ts'
import { readVmlFigures } from '../../drawing/vml/read-vml-figures.ts'
import { childElement } from '../../xml/xml-element.ts'
import { legacyDrawings } from './legacy-drawings.ts'

/** What people wrote on a page by hand, where an older file keeps that in a part of its own, which nothing names. */
export function readLegacyInk(page: DrawingSource): Figure[] {
  return [...legacyDrawings(page)].flatMap(({ shapes, source }) =>
    shapes
      .filter(shape => childElement(shape, 'o:ink') !== undefined)
      .flatMap(shape => readVmlFigures(shape, source, new Map())),
  )
}
