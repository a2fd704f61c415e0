/*
 * Reads the fill and frame line of a whole diagram from its data part and turns them into at most
 * one rectangle as large as the given box.
 */
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { type DrawingSource, findPart } from '../drawing-source.ts'
import type { Box, Figure, ShapeFigure } from '../figure.ts'
import { findFill, readFill } from '../read-fill.ts'
import { readLine } from '../read-line.ts'
import { KnownOfPage } from './known-of-page.ts'

/**
 * Holds only fill and line, without the box, so that a look found once fits frames of any size.
 */
const grounds = new KnownOfPage<Pick<ShapeFigure, 'fill' | 'line'>>('r:dm')

/** The background and frame of a whole diagram, which aren't among the shapes that are stored with it. */
export function readDiagramGround(ids: XmlElement, source: DrawingSource, box: Box): Figure[] {
  if (source.isDiagram) return []
  const { fill, line } = grounds.find(ids, source, () => {
    const part = findPart(source, ids.attributes['r:dm'])
    const data = part ? source.package.readXml(part) : undefined
    // Relationship ids count only within their own part, so a picture fill must be looked up among
    // those of the data part, not the page's.
    const own = part ? { ...source, relationships: source.package.relationshipsOf(part) } : source
    return {
      fill: readFill(findFill(childElement(data, 'dgm:bg')), own),
      line: readLine(childElement(childElement(data, 'dgm:whole'), 'a:ln'), own),
    }
  })
  // Either one is enough: a diagram with a line but no fill still gets its rectangle.
  return fill || line ? [{ kind: 'shape', box, outline: { type: 'rect' }, fill, line }] : []
}
