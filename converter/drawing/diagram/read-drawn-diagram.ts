import { localChild } from '../../xml/local-name.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { type DrawingSource, findPart } from '../drawing-source.ts'
import { readPart, readStyle } from './diagram-parts.ts'
import { KnownOfPage } from './known-of-page.ts'
import { withReadableWords } from './readable-words.ts'

const drawingParts = new KnownOfPage<string | undefined>('r:dm')

/** The shapes that a diagram was last drawn with, for programs that can't lay it out. */
export function readDrawnDiagram(
  ids: XmlElement,
  source: DrawingSource,
): { readonly tree: XmlElement; readonly source: DrawingSource } | undefined {
  if (source.isDiagram) return undefined
  const part = drawingParts.find(ids, source, () => {
    return findDrawingPart(readPart(ids, 'r:dm', source), source)
  })
  const tree = part ? localChild(source.package.readXml(part), 'spTree') : undefined
  if (!part || !tree) return undefined
  const relationships = source.package.relationshipsOf(part)
  const shown = withReadableWords(tree, source, () => ({
    data: readPart(ids, 'r:dm', source),
    style: readStyle(ids, source),
  }))
  return { tree: shown, source: { ...source, relationships, isDiagram: true } }
}

function findDrawingPart(data: XmlElement | undefined, source: DrawingSource): string | undefined {
  for (const extension of childrenNamed(childElement(data, 'dgm:extLst'), 'a:ext')) {
    const part = findPart(source, localChild(extension, 'dataModelExt')?.attributes.relId)
    if (part) return part
  }
  // Some diagrams don't name their drawing. On a page with only one, it is that.
  const drawings = [...source.relationships].filter(([, { type }]) => type === 'diagramDrawing')
  return drawings.length === 1 ? findPart(source, drawings[0]![0]) : undefined
}
