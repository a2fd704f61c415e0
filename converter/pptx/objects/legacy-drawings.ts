import type { DrawingSource } from '../../drawing/drawing-source.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'

interface LegacyDrawing {
  readonly shapes: readonly XmlElement[]
  /** what these refer to */
  readonly source: DrawingSource
}

/** The parts of a page that have drawings of older programs, read one by one. */
export function* legacyDrawings(page: DrawingSource): Generator<LegacyDrawing> {
  for (const { type, target } of page.relationships.values()) {
    const drawing = type === 'vmlDrawing' ? page.package.readXml(target) : undefined
    if (!drawing) continue
    const relationships = page.package.relationshipsOf(target)
    yield { shapes: elements(drawing), source: { ...page, relationships } }
  }
}
