import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { Figure } from '../../drawing/figure.ts'
import { readVmlFigures } from '../../drawing/vml/read-vml-figures.ts'
import { childElement, elements } from '../../xml/xml-element.ts'

/** What people wrote on a page by hand, where an older file keeps that in a part of its own, which nothing names. */
export function readLegacyInk(source: DrawingSource): Figure[] {
  const drawings = [...source.relationships.values()].filter(({ type }) => type === 'vmlDrawing')
  return drawings.flatMap(({ target }) => {
    const drawing = source.package.readXml(target)
    const strokes = drawing
      ? elements(drawing).filter(shape => childElement(shape, 'o:ink') !== undefined)
      : []
    const relationships = source.package.relationshipsOf(target)
    return strokes.flatMap(shape => readVmlFigures(shape, { ...source, relationships }, new Map()))
  })
}
