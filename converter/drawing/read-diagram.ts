import { childElement, childrenNamed, descendant, type XmlElement } from '../xml/xml-element.ts'
import { type DrawingSource, findPart } from './drawing-source.ts'
import { localChild } from './names.ts'

/** What a file stores of a diagram. */
export interface StoredDiagram {
  /** The shapes that it was last drawn with, for programs that can't lay it out. */
  readonly drawing?: { readonly tree: XmlElement; readonly source: DrawingSource }
  /** The texts of all its points, one below the other. */
  readonly texts?: XmlElement
}

export function readDiagram(ids: XmlElement, source: DrawingSource): StoredDiagram {
  if (source.isDiagram) return {}
  const dataPart = findPart(source, ids.attributes['r:dm'])
  const data = dataPart ? source.package.readXml(dataPart) : undefined
  const texts = data && collectPoints(data)
  const part = findDrawingPart(data, source)
  const tree = part ? localChild(source.package.readXml(part), 'spTree') : undefined
  if (!part || !tree) return { texts }
  const relationships = source.package.relationshipsOf(part)
  return { drawing: { tree, source: { ...source, relationships, isDiagram: true } }, texts }
}

function findDrawingPart(data: XmlElement | undefined, source: DrawingSource): string | undefined {
  for (const extension of childrenNamed(descendant(data, 'dgm:extLst'), 'a:ext')) {
    const part = findPart(source, localChild(extension, 'dataModelExt')?.attributes.relId)
    if (part) return part
  }
  const drawings = [...source.relationships].filter(([, { type }]) => type === 'diagramDrawing')
  return drawings.length === 1 ? findPart(source, drawings[0]![0]) : undefined
}

/** The paragraphs of all points as one text body. */
function collectPoints(data: XmlElement): XmlElement | undefined {
  const children = childrenNamed(childElement(data, 'dgm:ptLst'), 'dgm:pt')
    .flatMap(point => childrenNamed(childElement(point, 'dgm:t'), 'a:p'))
    .filter(paragraph => paragraph.children.length > 0)
  return children.length ? { name: 'a:txBody', attributes: {}, children } : undefined
}
